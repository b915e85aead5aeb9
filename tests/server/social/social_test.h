/*
 * Gives a social test one server with three players and wrappers that cut a call's answer down to
 * a status, a list of friend ids or a person's id, so that tests compare plain values.
 */
#pragma once
#include "protocol/functions/social.h"
#include "testing/chatter.h"
#include "testing/record_of.h"
#include "tests/server/server_test.h"

using testing::ElementsAre;
using testing::IsEmpty;

// Three new players on a server whose clock stands until it is skipped.
class SocialTest : public testing::Test {
protected:
    using Ids = std::vector<std::string>;

    TestServer server;
    // Members are built in the order they are declared, so the server has to stay above the
    // players built from it.
    TestPlayer ada{server}, bob{server}, eve{server};

    // The inviter's id and both names are false, so a test can tell whether the server kept to
    // what it knows.
    static int Invite(TestPlayer& player, const std::string& id) {
        return player
            .Call(cloud::InviteFriend{{.Id = "X", .DisplayName = "Forged"},
                                      {.Id = id, .DisplayName = "Forged"}})
            .Status;
    }
    static int ChallengeTo(TestPlayer& player, const std::string& id, const std::string& arena = "arena_1") {
        return player.Call(cloud::StartChallenge{id, arena, "Forged", "eu", "0.1.0"}).Status;
    }
    static Ids FriendsOf(TestPlayer& player, bool withSocial = true) {
        Ids ids;
        for (const ListedFriend& each : player.Call(direct::GetFriendsList{withSocial}).Friends)
            ids.push_back(each.PlayFabId);
        return ids;
    }
    static std::string Connect(TestPlayer& player, const std::string& name) {  // answers the person's id
        auto person = player.Call(direct::CreatePerson{name});
        player.Call(direct::LinkSocialToken{person.Key});
        return person.Id;
    }
};
