/*
 * Tests the live chat line between players: login, presence, and which messages the server passes
 * on. Each test opens Chatter connections against one test server, changes friendships, duels or
 * invitations through ordinary calls, and then compares what each side has heard. Heard gives what
 * came since it was last asked, so the order of these checks matters. Time moves only when a test
 * skips it, which lets the tests stand just before and just on a time limit.
 */
#include "tests/server/social/social_test.h"

using chat::FriendEvent;
using chat::Key;
using chat::Message;
using chat::Op;

namespace chat {
// GoogleTest finds this by the argument's namespace, so it has to stand in chat; a failed
// comparison then shows the message as text.
void PrintTo(const Message& message, std::ostream* out) { *out << Write(message); }
}  // namespace chat

namespace {
class ChatLine : public SocialTest {
protected:
    const chat::Body challenge{FriendEvent::Challenge, {{Key::ArenaId, "arena_1"}}};

    static Message Changed(const TestPlayer& player, int status) {
        return {.op = Op::Changed, .statuses = {{player.id, status}}};
    }
    // Reads the first message heard after subscribing, so the chatter must have nothing unread, or
    // the status is looked up in the wrong message.
    static int Watch(Chatter& chatter, const TestPlayer& player) {
        chatter.Say({.op = Op::Subscribe, .ids = {player.id}});
        return chatter.Heard().at(0).statuses.at(player.id);
    }
    // Fills in more keys than a type needs, with a false name and avatar, so one body serves for
    // the eight types and shows what the server drops or replaces.
    static chat::Body BodyOf(int type, const TestPlayer& from, const TestPlayer& to) {
        return {FriendEvent(type),
                {{Key::RoomName, "room"},
                 {Key::ArenaId, "arena_1"},
                 {Key::PlayerA, to.id},
                 {Key::PlayerB, from.id},
                 {Key::Name, "Forged"},
                 {Key::Avatar, "forged"}}};
    }
    // Which types get through now, on new connections. Each is sent twice.
    std::string Passing(TestPlayer& from, TestPlayer& to) {
        // Ten seconds free the sender from the limit of 20 messages that an earlier round counted
        // towards; a round itself sends 16.
        Pass(10);
        Chatter sender(server, from), recipient(server, to);
        for (int type = 1; type <= 8; ++type)
            for (int i = 0; i < 2; ++i) sender.Send(to.id, BodyOf(type, from, to));
        // One digit for each message that arrived: "5" means that only one of the two copies of
        // type 5 passed, "11" that both copies of type 1 did.
        std::string passed;
        auto heard = recipient.Heard();
        for (const Message& message : heard) passed += ToText(int(message.body.type));
        // A delivered message also comes back to its sender, and a lost one doesn't, so both ends
        // must have heard the same.
        EXPECT_EQ(sender.Heard(), heard);
        return passed;
    }
    void Pass(int seconds) {
        // Goes second by second, so that the server gets a step at each one and not a single step
        // after a long jump.
        for (int i = 0; i < seconds; ++i) server.Skip(1), server.Step();
    }
};

TEST_F(ChatLine, OnlyAPlayersOwnTokenLogsHimIn) {
    Befriend(server, ada, bob);
    Chatter adas(server, ada), bobs(server, bob);
    for (const std::string& token : {eve.Call(direct::GetRoomToken{}).Token, ada.ticket, std::string()}) {
        Chatter intruder(server);
        // Sent before any login, so bob must not hear it.
        intruder.Send(bob.id, challenge);
        intruder.Say({.op = Op::Login, .id = ada.id, .token = token, .version = "0.1.0"});
        EXPECT_THAT(intruder.Heard(), ElementsAre(Message{.op = Op::Refused}));
        EXPECT_TRUE(intruder.IsClosed());
    }
    EXPECT_THAT(bobs.Heard(), IsEmpty());
    // The refused logins in ada's name must not have pushed her real connection out.
    EXPECT_EQ(Watch(bobs, ada), chat::online);
}

TEST_F(ChatLine, FriendsSeeEachOtherComeAndGoAndAStrangerNever) {
    Befriend(server, ada, bob);
    Chatter adas(server, ada), eves(server, eve);
    adas.Say({.op = Op::Subscribe});
    EXPECT_THAT(adas.Heard(), ElementsAre(Message{.op = Op::Subscribed}));
    EXPECT_EQ(Watch(adas, bob), 0);
    EXPECT_EQ(Watch(eves, bob), 0);
    // Ada is connected, yet a stranger reads 0, the same as for bob, who is absent.
    EXPECT_EQ(Watch(eves, ada), 0);
    // The temporary lives for this one statement: bob comes (2), goes away (3) and is cut off (0).
    Chatter(server, bob).Say({.op = Op::SetStatus, .status = chat::away});
    EXPECT_THAT(adas.Heard(), ElementsAre(Changed(bob, 2), Changed(bob, 3), Changed(bob, 0)));

    Chatter bobs(server, bob);
    // A connection is closed after 40 silent seconds. At 39 ada and eve speak and start afresh,
    // while bob stays silent and is closed one second later.
    Pass(39);
    for (Chatter* awake : {&adas, &eves}) awake->Say({.op = Op::SetStatus, .status = chat::online});
    EXPECT_THAT(adas.Heard(), ElementsAre(Changed(bob, 2)));
    Pass(1);
    EXPECT_THAT(adas.Heard(), ElementsAre(Changed(bob, 0)));
    EXPECT_TRUE(bobs.IsClosed());
    EXPECT_THAT(eves.Heard(), IsEmpty());
}

TEST_F(ChatLine, PresenceBeginsAndEndsWithTheFriendship) {
    Chatter adas(server, ada), bobs(server, bob);
    // Both subscribe while still strangers; the subscription is kept and comes alive when they
    // become friends.
    Watch(adas, bob);
    Watch(bobs, ada);
    Befriend(server, ada, bob);
    bob.Call(cloud::DeleteFriend{ada.id});
    // Comes after the friendship's end, so ada doesn't hear of it now, but the status is kept: she
    // gets the 3 as soon as they are friends again through their persons.
    bobs.Say({.op = Op::SetStatus, .status = chat::away});
    EXPECT_THAT(adas.Heard(), ElementsAre(Changed(bob, 2), Changed(bob, 0)));
    EXPECT_THAT(bobs.Heard(), ElementsAre(Changed(ada, 2), Changed(ada, 0)));

    std::string adasId = Connect(ada, "Ada"), bobsId = Connect(bob, "Bob");
    ada.Call(direct::EnterPersonId{bobsId});
    bob.Call(direct::EnterPersonId{adasId});
    EXPECT_THAT(adas.Heard(), ElementsAre(Changed(bob, 3)));
}

TEST_F(ChatLine, ANewerConnectionReplacesTheOlderAndOnlyEqualVersionsMeet) {
    Befriend(server, ada, bob);
    Chatter adas(server, ada), older(server, bob);
    Watch(adas, bob);
    Chatter newer(server, bob);
    EXPECT_THAT(older.Heard(), ElementsAre(Message{.op = Op::Replaced}));
    EXPECT_TRUE(older.IsClosed());
    // Bob stayed online through the change of connection, so his friend is told nothing.
    EXPECT_THAT(adas.Heard(), IsEmpty());

    Chatter updated(server, bob, "another");
    EXPECT_EQ(Watch(updated, ada), 0);
    adas.Send(bob.id, challenge);
    // Ada hears that bob is gone, because his new version differs from hers; her challenge isn't
    // echoed, so it was lost.
    EXPECT_THAT(adas.Heard(), ElementsAre(Changed(bob, 0)));
    EXPECT_THAT(updated.Heard(), IsEmpty());
}

TEST_F(ChatLine, EachTypePassesOnlyWhenTheBooksBearItOut) {
    // The duel stands in bob's record, which is what allows ada to invite him; by itself it lets
    // no message through.
    StartDuel(server, bob, ada.id);
    EXPECT_EQ(Passing(ada, bob), "");
    Invite(ada, bob.id);
    EXPECT_EQ(Passing(eve, bob) + Passing(eve, ada), "");
    EXPECT_EQ(Passing(ada, bob), "5");
    Invite(ada, bob.id);
    EXPECT_EQ(Passing(ada, bob), "") << "it is the same invitation";
    EXPECT_EQ(Passing(bob, ada), "7") << "before its function";
    bob.Call(cloud::DeleteFriendInvitation{ada.id});
    // The 7 was already spent on this invitation, so deleting the invitation doesn't allow a
    // second one.
    EXPECT_EQ(Passing(bob, ada), "");

    StartDuel(server, bob, ada.id);
    Invite(ada, bob.id);
    bob.Call(cloud::DeleteFriendInvitation{ada.id});
    EXPECT_EQ(Passing(ada, bob), "");
    EXPECT_EQ(Passing(bob, ada), "7") << "after its function";

    Befriend(server, ada, bob);
    // Friends may repeat types 1 to 4. Type 6 passes once, and only from bob, who accepted.
    EXPECT_EQ(Passing(ada, bob), "11223344");
    EXPECT_EQ(Passing(bob, ada), "112233446");
    ada.Call(cloud::DeleteFriend{bob.id});
    EXPECT_EQ(Passing(bob, ada), "");
    // Only the one who ended the friendship may say so, and once.
    EXPECT_EQ(Passing(ada, bob), "8");
}

TEST_F(ChatLine, NobodyCanSpeakInAnothersName) {
    ada.Call(direct::UpdateDisplayName{"Ada"});
    // She must own the avatar, or others would be shown the default one.
    server.WithAccount(ada.id, [](Account& account) { account.AddItem("wolvane", 1); });
    ada.Call(direct::UpdateUserData{"SelectedAvatar", "wolvane"});
    Chatter adas(server, ada), bobs(server, bob);
    StartDuel(server, bob, ada.id);
    Invite(ada, bob.id);
    adas.Send(bob.id, BodyOf(5, ada, bob));
    EXPECT_EQ(bobs.Heard().at(0).body,
              (chat::Body{FriendEvent::FriendInvite, {{Key::Name, "Ada"}, {Key::Avatar, "wolvane"}}}));

    bob.Call(cloud::AcceptFriend{ada.id});
    // These two name eve as PlayerB and then as PlayerA, where the real sender and recipient
    // belong.
    adas.Send(bob.id, BodyOf(3, eve, bob));
    adas.Send(bob.id, BodyOf(3, ada, eve));
    adas.Say({.op = Op::Delivered, .from = eve.id, .to = bob.id, .body = challenge});
    // Of the four this one arrives, with ada as its sender in place of eve and without the extra
    // key 6.
    adas.SayText(Concat(R"({"op":"Send","from":")", eve.id, R"(","to":")", bob.id,
                        R"(","body":{"0":1,"2":"arena_1","6":"x"}})"));
    EXPECT_THAT(bobs.Heard(),
                ElementsAre(Message{.op = Op::Delivered, .from = ada.id, .to = bob.id, .body = challenge}));
}

TEST_F(ChatLine, WhatIsMalformedTooLongTooMuchOrForTheAbsentIsLost) {
    Befriend(server, ada, bob);
    Chatter adas(server, ada);
    // Bob isn't connected yet; the message is not kept for him.
    adas.Send(bob.id, challenge);
    Pass(10);
    Chatter bobs(server, bob);
    // Among these are a type given as text, a missing arena, an arena given as a number, and types
    // outside 1 to 8. 260 would turn into 4 if it were cut to one byte.
    for (const char* body : {"", "[]", "{}", R"({"0":"1","2":"a"})", R"({"0":1})", R"({"0":1,"2":7})",
                             R"({"0":0})", R"({"0":9})", R"({"0":260})"})
        adas.SayText(Concat(R"({"op":"Send","to":")", bob.id, R"(","body":)", body, "}"));
    adas.Send(bob.id, {FriendEvent::Challenge, {{Key::ArenaId, std::string(1000, 'x')}}});
    EXPECT_THAT(adas.Heard(), IsEmpty());
    EXPECT_THAT(bobs.Heard(), IsEmpty());

    // The first 20 pass, "0" to "19", so the malformed ones before them didn't use up the limit.
    for (int i = 0; i < 25; ++i) adas.Send(bob.id, {FriendEvent::Challenge, {{Key::ArenaId, ToText(i)}}});
    Pass(9);
    adas.Send(bob.id, challenge);
    // The limit belongs to the player and not to the connection, so a new line brings no new
    // allowance.
    Chatter(server, ada).Send(bob.id, challenge);  // nor on a line that replaces hers
    Chatter again(server, ada);
    again.Send(bob.id, challenge);  // or comes after its end
    auto heard = bobs.Heard();
    ASSERT_EQ(heard.size(), 20u);
    EXPECT_EQ(heard.back().body.texts[Key::ArenaId], "19");
    // Now ten seconds have gone by since the 20 were sent, and she may speak again.
    Pass(1);
    again.Send(bob.id, challenge);
    EXPECT_EQ(bobs.Heard().size(), 1u);
}
}  // namespace
