/*
 * Defines the shapes of the calls made around the login: the check of versions, the fetching of
 * sections by key, and small reports about the player and his device. Each struct pairs the
 * arguments with a Response, and the described lists are what generic code sees of both. The
 * sections and their versions travel as JSON inside strings.
 */
#pragma once
#include <map>
#include <vector>
#include "protocol/functions/function.h"

// Around the login.
namespace cloud {

struct PostLoginUserUpdate {
    static constexpr const char* name = "PostLoginUserUpdate";
    std::string GroupName;
    std::string AppVersionNew;

    using Response = StatusResponse;
    BOOST_DESCRIBE_CLASS(PostLoginUserUpdate, (), (GroupName, AppVersionNew), (), ())
};

struct CheckForInitDataElementVersions {
    static constexpr const char* name = "CheckForInitDataElementVersions";

    struct Response {
        int Status = 0;            // -1: this version of the game is too old
        // It is a string to the outer answer, so it has to be parsed a second time.
        std::string JsonResponse;  // the versions of the sections
        std::string AppVersion;

        BOOST_DESCRIBE_CLASS(Response, (), (Status, JsonResponse, AppVersion), (), ())
    };
    BOOST_DESCRIBE_CLASS(CheckForInitDataElementVersions, (), (), (), ())
};

struct GetInitData {
    static constexpr const char* name = "GetInitData";
    std::vector<std::string> KeysToRequest;

    struct Response {
        int Status = 0;
        // Each value is parsed separately, so the sections can differ in form. The map orders them
        // by key, not by the order of KeysToRequest.
        std::map<std::string, std::string> Result;  // the JSON text of each section

        BOOST_DESCRIBE_CLASS(Response, (), (Status, Result), (), ())
    };
    BOOST_DESCRIBE_CLASS(GetInitData, (), (KeysToRequest), (), ())
};

struct SetTester {
    static constexpr const char* name = "SetTester";

    using Response = StatusResponse;
    BOOST_DESCRIBE_CLASS(SetTester, (), (), (), ())
};

struct UpdateNotificationsData {
    static constexpr const char* name = "UpdateNotificationsData";
    std::string PushToken;
    std::string Language;
    // In seconds, so one hour is 3600.
    int TimeZoneOffsetInSeconds = 0;

    using Response = StatusResponse;
    BOOST_DESCRIBE_CLASS(UpdateNotificationsData, (), (PushToken, Language, TimeZoneOffsetInSeconds), (), ())
};

}  // namespace cloud
