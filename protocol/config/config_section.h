#pragma once
#include <boost/describe/class.hpp>
#include <string>

// Most sections of the configuration begin with the versions the backend gave them.
struct ConfigSection {
    std::string AppVersion;
    int ConfigVersion = 0;

    BOOST_DESCRIBE_CLASS(ConfigSection, (), (AppVersion, ConfigVersion), (), ())
};
