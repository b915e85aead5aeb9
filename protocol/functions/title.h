#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <vector>
#include "base/date_time.h"
#include "protocol/functions/function.h"

// What is the same for all players: the time, the news and the remote values.

struct TitleNewsItem {
    std::string Title;
    DateTime Timestamp;
    std::string Body;  // JSON
    BOOST_DESCRIBE_CLASS(TitleNewsItem, (), (Title, Timestamp, Body), (), ())
};

namespace direct {

struct GetTime {
    static constexpr const char* name = "GetTime";
    BOOST_DESCRIBE_CLASS(GetTime, (), (), (), ())

    struct Response {
        int64_t Time = 0;  // Unix milliseconds
        BOOST_DESCRIBE_CLASS(Response, (), (Time), (), ())
    };
};

struct GetTitleNews {
    static constexpr const char* name = "GetTitleNews";
    int Count = 0;
    BOOST_DESCRIBE_CLASS(GetTitleNews, (), (Count), (), ())

    struct Response {
        std::vector<TitleNewsItem> News;  // newest first
        BOOST_DESCRIBE_CLASS(Response, (), (News), (), ())
    };
};

// Needs no session.
struct GetRemoteConfig {
    static constexpr const char* name = "GetRemoteConfig";
    BOOST_DESCRIBE_CLASS(GetRemoteConfig, (), (), (), ())

    struct Response {
        std::map<std::string, std::string> Values;
        BOOST_DESCRIBE_CLASS(Response, (), (Values), (), ())
    };
};

}  // namespace direct
