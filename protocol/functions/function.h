#pragma once
#include <boost/describe/class.hpp>
#include <string>

// A cloud function is one struct that game and server both read: its `name`, its arguments as members, and
// its `Response`. A `Status` of 0 is success; a refusal changes nothing, and is 2 unless said otherwise.
namespace cloud {

struct StatusResponse {
    int Status = 0;

    BOOST_DESCRIBE_CLASS(StatusResponse, (), (Status), (), ())
};

struct EmptyResponse {
    BOOST_DESCRIBE_CLASS(EmptyResponse, (), (), (), ())
};

}  // namespace cloud
