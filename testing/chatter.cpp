#include "testing/chatter.h"
#include <boost/json.hpp>
#include "base/file.h"

// From its file, for not every test runs a game.
std::string GamesReleaseVersion() {
    const auto file = boost::json::parse(ReadFile(BesideProgram("content/templates/BuildInfo.json")));
    return boost::json::value_to<std::string>(file.at("BuildInfo").at("ReleaseVersion"));
}
