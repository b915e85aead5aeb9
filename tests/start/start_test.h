/*
 * Gives the start tests a common base on top of GameTest: the captions they look for, the current
 * player's id and a view of the analytics file. Records() picks the entries of one kind and
 * Names() reduces them to their names. Both read the file afresh at each call, so a test can
 * compare the counts before and after a step.
 */
#pragma once
#include <gmock/gmock.h>
#include <boost/json/parse.hpp>
#include <boost/json/serialize.hpp>
#include <boost/json/value.hpp>
#include <fstream>
#include "platform/analytics_file.h"
#include "profile/user_profile.h"
#include "testing/game_test.h"

using testing::Contains;
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::StartsWith;

class StartTest : public GameTest {
protected:
    static constexpr const char *guestButton = "Play as guest", *lostConnection = "No connection",
                                *tryAgain = "Try again";

    static std::string PlayerId() { return Ref(UserProfile::Current())->PlayFabId; }

    // What the analytics have written of one kind, in order.
    static std::vector<boost::json::object> Records(std::string_view kind) {
        // A file that is not there yields an empty list. A line that does not parse or has no
        // "kind" throws, which fails the test.
        std::vector<boost::json::object> records;
        std::ifstream file(AnalyticsFile::Path());
        for (std::string line; std::getline(file, line);)
            if (auto record = boost::json::parse(line).as_object(); record.at("kind").as_string() == kind)
                records.push_back(record);
        return records;
    }
    static std::vector<std::string> Names(std::string_view kind = "event") {
        std::vector<std::string> names;
        for (const auto& record : Records(kind)) names.emplace_back(record.at("name").as_string());
        return names;
    }
};
