/*
 * Tests friendships from invitation to end, with the persons of the social network and the
 * challenges between friends. The tests act through the players' own calls and read the outcome
 * from combined info and friends lists, mostly on both sides, since a change has to show for both.
 * WithAccount reaches into the database where ordinary calls would not do. In the invitation and
 * friend calls 0 stands for success and 1 for a plain refusal, while 2 and 3 tell whose list is
 * full.
 */
#include "profile/user_profile.h"
#include "server/storage/database.h"
#include "tests/server/social/social_test.h"

namespace {
class Friendship : public SocialTest {
protected:
    static std::vector<ShortUserInfo> Sent(TestPlayer& player) {
        return RecordOf<std::vector<ShortUserInfo>>(InfoOf(player), "FriendInvitesSent");
    }
    static std::vector<ShortUserInfo> Received(TestPlayer& player) {
        return RecordOf<std::vector<ShortUserInfo>>(InfoOf(player), "FriendInvitesReceived");
    }
    // Joins the challenger's id and the arena into one string, so that a test compares both at
    // once.
    static Ids Challenges(TestPlayer& player) {
        Ids all;
        for (const Challenge& each : RecordOf<std::vector<Challenge>>(InfoOf(player), "Challenges"))
            all.push_back(each.PlayerId + each.ArenaId);
        return all;
    }
};

TEST_F(Friendship, BeginsWithADuelAndAnInvitationAndEndsOnBothSides) {
    ada.Call(direct::UpdateDisplayName{"Ada"});
    ada.Call(direct::UpdateUserData{"SelectedAvatar", "wolvane"});  // which she doesn't have
    // Two records, one for each player, because an invitation needs the duel in the record of the
    // one invited.
    StartDuel(server, ada, bob.id);
    StartDuel(server, bob, ada.id);
    EXPECT_EQ(Invite(ada, bob.id), 0);
    // Asking again succeeds but adds no second entry, as the size of bob's list shows.
    EXPECT_EQ(Invite(ada, bob.id), 0);
    EXPECT_EQ(Invite(bob, ada.id), 0);
    ASSERT_EQ(Received(bob).size(), 1u);
    // The avatar she picked without owning it is shown to others as the default, felisko.
    EXPECT_EQ(ToJson(Received(bob)[0]), ToJson(ShortUserInfo{ada.id, "Ada", "felisko"}));
    EXPECT_EQ(Sent(ada).at(0).DisplayName, UserProfile::GetDefaultName(bob.id));

    EXPECT_EQ(bob.Call(cloud::AcceptFriend{ada.id}).Status, 0);
    // With false, friends who are so only through their persons are left out; this friendship must
    // show without them.
    EXPECT_THAT(FriendsOf(ada, false), ElementsAre(bob.id));
    EXPECT_THAT(FriendsOf(bob), ElementsAre(ada.id));
    // Accepting clears the invitations in both directions, also the one bob sent to ada.
    for (TestPlayer* player : {&ada, &bob}) EXPECT_EQ(Sent(*player).size() + Received(*player).size(), 0u);
    EXPECT_EQ(Invite(ada, bob.id), 1);

    // An open challenge, to see that it goes when the friendship does.
    ChallengeTo(ada, bob.id);
    EXPECT_EQ(bob.Call(cloud::DeleteFriend{ada.id}).Status, 0);
    EXPECT_THAT(FriendsOf(ada), IsEmpty());
    EXPECT_THAT(FriendsOf(bob), IsEmpty());
    EXPECT_THAT(Challenges(bob), IsEmpty());
}

TEST_F(Friendship, AStrangerCanDoNothingToAPlayer) {
    std::string adasPerson = Connect(ada, "Ada Lovelace");
    Befriend(server, ada, bob);
    // Gives eve something to delete: this challenge is part of the snapshot below, so its loss
    // would show.
    ChallengeTo(bob, ada.id);
    // With a token reported, a push to ada could go out, so finding none at the end means
    // something.
    ada.Call(cloud::UpdateNotificationsData{"token", "English", 0});
    std::string before = ToJson(InfoOf(ada));

    // Only eve's record gets this duel, and it doesn't entitle her to invite ada.
    StartDuel(server, eve, ada.id);  // her own word
    for (const std::string& id : {ada.id, eve.id, std::string("BOT"), std::string()}) {
        SCOPED_TRACE(id);
        EXPECT_EQ(Invite(eve, id), 1);
        EXPECT_EQ(eve.Call(cloud::AcceptFriend{id}).Status, 1);
        EXPECT_EQ(eve.Call(cloud::DeleteFriendInvitation{id}).Status, 1);
        EXPECT_EQ(eve.Call(cloud::DeleteFriend{id}).Status, 1);
        EXPECT_EQ(ChallengeTo(eve, id), 1);
        // The status isn't looked at here; the comparison with the snapshot shows whether anything
        // was deleted.
        eve.Call(cloud::DeleteChallenge{id});
    }
    // Person id, name and account id can be known to others, and none of them may serve as the
    // key.
    for (const std::string& guess : {adasPerson, std::string("Ada Lovelace"), ada.id})
        EXPECT_EQ(eve.ErrorOf(direct::LoginWithSocialToken{guess}), ErrorCode::InvalidSocialToken);
    EXPECT_NE(Connect(eve, "Ada Lovelace"), adasPerson);
    // One-sided, as ada never enters eve's id, so no friendship follows.
    eve.Call(direct::EnterPersonId{adasPerson});

    EXPECT_THAT(FriendsOf(eve), IsEmpty());
    EXPECT_THAT(FriendsOf(ada), ElementsAre(bob.id));
    EXPECT_EQ(ToJson(InfoOf(ada)), before);
    EXPECT_THAT(ada.pushes, IsEmpty());
}

TEST_F(Friendship, AnInviterCannotAcceptAndAfterANoHeNeedsANewDuel) {
    StartDuel(server, bob, ada.id);
    Invite(ada, bob.id);
    // The invitation runs from ada to bob, so only he can accept it.
    EXPECT_EQ(ada.Call(cloud::AcceptFriend{bob.id}).Status, 1);
    EXPECT_EQ(bob.Call(cloud::DeleteFriendInvitation{ada.id}).Status, 0);
    EXPECT_EQ(Sent(ada).size() + Received(bob).size(), 0u);
    // The old duel no longer counts after the refusal; a fresh one in bob's record opens the way
    // again.
    EXPECT_EQ(Invite(ada, bob.id), 1);
    StartDuel(server, bob, ada.id);
    EXPECT_EQ(Invite(ada, bob.id), 0);
}

TEST_F(Friendship, OnlyTheLastHundredOpponentsAndInvitationsCount) {
    StartDuel(server, ada, eve.id);
    StartDuel(server, ada, bob.id);
    Invite(bob, ada.id);
    std::string newest;
    for (int i = 1; i <= 100; ++i) {
        // Ada now has 101 opponents on record: eve, bob and 99 others. Eve, the oldest, has
        // dropped out of the last hundred, and bob is just inside.
        if (i == 100) {
            EXPECT_EQ(Invite(eve, ada.id), 1);
            // Asking again doesn't renew the invitation's place: it is still the oldest and is the
            // one pushed out by the hundredth newcomer.
            EXPECT_EQ(Invite(bob, ada.id), 0);
        }
        TestPlayer other(server);
        StartDuel(server, ada, newest = other.id);
        Invite(other, ada.id);
    }
    ASSERT_EQ(Received(ada).size(), 100u);
    EXPECT_EQ(Received(ada).back().Id, newest);
    // The dropped invitation disappears from the sender's side too.
    EXPECT_THAT(Sent(bob), IsEmpty());
}

TEST_F(Friendship, NeitherSideGetsMoreThan500FriendsAndBothReadWhoseListIsFull) {
    TestPlayer fay(server);
    // Both invitations are made while ada's list still has room, so that the limit is met on
    // accepting.
    StartDuel(server, ada, eve.id);
    StartDuel(server, fay, ada.id);
    EXPECT_EQ(Invite(eve, ada.id), 0);
    EXPECT_EQ(Invite(ada, fay.id), 0);
    server.WithAccount(ada.id, [](Account& account) {
        // Rows 1000 to 1498 make 499 friends, and bob below is the 500th, who still gets in.
        for (int row = 1000; row < 1499; ++row) {
            account.Db().Run("INSERT INTO accounts (row, id, created_at) VALUES (?, ?, 0)", row, ToText(row));
            // A friendship is two rows, one for each direction.
            account.Db().Run("INSERT INTO friends VALUES (?1, ?2), (?2, ?1)", account.Row(), row);
        }
    });
    Befriend(server, ada, bob);
    constexpr int own = 2, other = 3;
    // The code depends on who asks: ada, whose list is full, reads 2, and fay, who has room, reads
    // 3 about the same list.
    EXPECT_EQ(ada.Call(cloud::AcceptFriend{eve.id}).Status, own);
    EXPECT_EQ(fay.Call(cloud::AcceptFriend{ada.id}).Status, other);
    EXPECT_EQ(Received(ada).size() + Received(fay).size(), 2u) << "a refusal changes nothing";
    EXPECT_EQ(FriendsOf(ada).size(), 500u);

    TestPlayer gus(server);
    // Without a duel in ada's record the answer is the plain 1, so it doesn't give away that her
    // list is full.
    EXPECT_EQ(Invite(gus, ada.id), 1) << "a stranger learns nothing";
    StartDuel(server, ada, gus.id);
    StartDuel(server, gus, ada.id);
    EXPECT_EQ(Invite(ada, gus.id), own);
    EXPECT_EQ(Invite(gus, ada.id), other);
}

TEST_F(Friendship, FriendsSeeTheLatestLoginAndThePlayerTheOneBefore) {
    Befriend(server, ada, bob);
    EXPECT_FALSE(bob.Call(direct::GetFriendsList{}).Friends.at(0).Last_Login);
    // Last_Login counts whole minutes, and the server's clock milliseconds.
    int first = int(server.Now() / 60'000);
    ada.Call(cloud::PostLoginUserUpdate{"", "0.1.0"});
    server.Skip(3600);
    ada.Call(cloud::PostLoginUserUpdate{"", "0.1.0"});
    // After two logins an hour apart the player still reads the first, while her friend below gets
    // the second, first + 60.
    EXPECT_EQ(InfoOf(ada).Statistics["Last_Login"], first);

    std::string person = Connect(ada, "Ada Lovelace");
    ada.Call(direct::LinkGamesService{"not for others"});
    server.WithAccount(ada.id, [](Account& account) {
        account.SetStatistic("SoftCurrencyWon", 700);
        account.SetStatistic("RankingPoints", 30);
    });
    // Compares the raw text, so that an added field, such as the linked games service, would fail
    // the test.
    EXPECT_EQ(
        bob.Try(direct::GetFriendsList{}).result,
        Concat(
            R"({"Friends":[{"PlayFabId":")", ada.id, R"(","DisplayName":"","Person":{"Id":")", person,
            R"(","Name":"Ada Lovelace"},"AvatarId":"felisko","SoftCurrencyWon":700,"RankingPoints":30,"Last_Login":)",
            first + 60, "}]}"));
}

TEST_F(Friendship, ANewPersonReplacesTheUnlinkedOneOfHisMaker) {
    // A line break in a name is refused, while the spaces around "Third" are merely trimmed.
    EXPECT_EQ(ada.ErrorOf(direct::CreatePerson{"A\n"}), ErrorCode::InvalidArguments);
    auto linkedByBob = ada.Call(direct::CreatePerson{"First"});
    bob.Call(direct::LinkSocialToken{linkedByBob.Key});
    auto replaced = ada.Call(direct::CreatePerson{"Second"});
    // Replaces "Second", which nobody linked. "First" stays, though ada made it too, because bob
    // has linked it.
    auto kept = ada.Call(direct::CreatePerson{" Third "});
    EXPECT_EQ(kept.Name, "Third");
    EXPECT_EQ(ada.ErrorOf(direct::LinkSocialToken{replaced.Key}), ErrorCode::InvalidSocialToken);
    ada.Call(direct::LinkSocialToken{kept.Key});
    EXPECT_EQ(ada.ErrorOf(direct::CreatePerson{"Fourth"}), ErrorCode::AccountHasPerson);
    // The key opens the account it is linked to, whoever made the person and whoever logs in with
    // it.
    EXPECT_EQ(eve.Call(direct::LoginWithSocialToken{linkedByBob.Key}).PlayFabId, bob.id);
    server.WithAccount(ada.id, [&](Account& account) {
        // The plain key must be found neither inside a stored answer nor in the column meant for
        // its hash.
        EXPECT_FALSE(
            account.Db().Number("SELECT 1 FROM answers WHERE instr(answer, ?1) UNION "
                                "SELECT 1 FROM persons WHERE key_hash = ?1",
                                kept.Key));
    });
}

TEST_F(Friendship, PersonsWhoEnterEachOthersIdAreFriendsOnTheSocialNetwork) {
    EXPECT_EQ(ada.ErrorOf(direct::EnterPersonId{"0123abcd"}), ErrorCode::InvalidArguments)
        << "she is no person";
    std::string adas = Connect(ada, "Ada"), bobs = Connect(bob, "Bob");
    ada.Call(direct::EnterPersonId{adas});
    // A real id and an unknown one get the same answer, so entering ids doesn't reveal which
    // exist.
    EXPECT_EQ(ada.Try(direct::EnterPersonId{bobs}).result, ada.Try(direct::EnterPersonId{"ffffffff"}).result);
    EXPECT_THAT(FriendsOf(ada), IsEmpty());

    // Upper case and a leading space: the id must still be recognized as ada's.
    std::ranges::transform(adas, adas.begin(), [](char digit) { return char(std::toupper(digit)); });
    bob.Call(direct::EnterPersonId{" " + adas});
    EXPECT_THAT(FriendsOf(ada), ElementsAre(bob.id));
    EXPECT_THAT(FriendsOf(bob), ElementsAre(ada.id));
    EXPECT_THAT(FriendsOf(bob, false), IsEmpty());
    EXPECT_EQ(ChallengeTo(ada, bob.id), 0);

    // The three ids ada entered above and these 497 make 500. One more new id is refused, but one
    // she has already entered is still accepted.
    for (int i = 3; i < 500; ++i) ada.Call(direct::EnterPersonId{ToText(10'000'000 + i)});
    EXPECT_EQ(ada.ErrorOf(direct::EnterPersonId{"0000000a"}), ErrorCode::InvalidArguments);
    EXPECT_FALSE(ada.ErrorOf(direct::EnterPersonId{bobs}));
}

TEST_F(Friendship, TwoHaveOneChallengeUntilItIsDeletedPlayedOrADayOld) {
    Befriend(server, ada, bob);
    for (const char* arena : {"arena_tutorial", "nowhere"}) EXPECT_EQ(ChallengeTo(ada, bob.id, arena), 1);
    ChallengeTo(ada, bob.id);
    // A newer challenge takes the place of the older, in whichever direction it goes: bob's below
    // removes ada's.
    ChallengeTo(ada, bob.id, "arena_2");
    EXPECT_THAT(Challenges(bob), ElementsAre(ada.id + "arena_2"));
    ChallengeTo(bob, ada.id);
    EXPECT_THAT(Challenges(bob), IsEmpty());

    // Either of the two can end a challenge by deleting it or by starting a duel with the other.
    // The last way is age: day - 1 and 2 more seconds are one second over a day.
    std::function<void()> ends[] = {[&] { ada.Call(cloud::DeleteChallenge{bob.id}); },
                                    [&] { bob.Call(cloud::DeleteChallenge{ada.id}); },
                                    [&] { StartDuel(server, ada, bob.id); },
                                    [&] { StartDuel(server, bob, ada.id); }, [&] { server.Skip(2); }};
    for (const auto& end : ends) {
        ChallengeTo(bob, ada.id);
        server.Skip(day - 1);
        EXPECT_THAT(Challenges(ada), ElementsAre(bob.id + "arena_1"));
        end();
        EXPECT_THAT(Challenges(ada), IsEmpty());
    }
}

TEST_F(Friendship, AChallengeIsPushedByAccountOnceAMinute) {
    Befriend(server, ada, bob);
    // Makes a call first and then takes the pushes out, so that the next reading holds only newer
    // ones.
    auto pushesOf = [&](TestPlayer& player) {
        InfoOf(player);
        return std::exchange(player.pushes, {});
    };
    ChallengeTo(ada, bob.id);
    EXPECT_THAT(pushesOf(bob), IsEmpty()) << "he has reported no token";

    // Both accounts report the same token, yet the push must reach only bob, for whom it is meant.
    for (TestPlayer* player : {&bob, &eve})
        player->Call(cloud::UpdateNotificationsData{"the same", "English", 3600});
    EXPECT_EQ(RecordOf<NotificationsData>(InfoOf(bob), "NotificationsData").TimeZoneOffsetInSeconds, 3600);
    // Follows at once and is pushed, so the challenge that couldn't be pushed didn't use up the
    // minute.
    ChallengeTo(ada, bob.id);
    std::string data = Concat(R"({"notificationId":"ChallengeReceived","FromId":")", ada.id,
                              R"(","ArenaId":"arena_1","Version":"0.1.0"})");
    EXPECT_THAT(pushesOf(bob), ElementsAre(testing::Pair("Notification", data)));
    EXPECT_THAT(pushesOf(eve), IsEmpty());

    server.Skip(59);
    // Deleting and challenging anew doesn't get round the minute, which still has one second to
    // run.
    ada.Call(cloud::DeleteChallenge{bob.id});
    ChallengeTo(ada, bob.id);
    EXPECT_THAT(pushesOf(bob), IsEmpty());
    server.Skip(1);
    // Sixty seconds after the last push that went out; the silent challenge at 59 didn't start the
    // minute again.
    ChallengeTo(ada, bob.id);
    EXPECT_EQ(pushesOf(bob).size(), 1u);
}
}  // namespace
