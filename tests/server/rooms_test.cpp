/*
 * Plays out meetings of two players in a room service and checks who may enter, what each hears,
 * and when seats, rooms and connections end. A RoomVisitor stands for one connection: Say puts a
 * request in, and answers and events wait until Take or Heard fetches them, which also empties the
 * queue. Time moves by hall.Pass, in milliseconds. The fixture logs in ada, bob and eve at one
 * hall, and Meet seats the first two in the room "duel". Since old messages would spoil the next
 * check, the tests empty a visitor's queue before they compare.
 */
#include <gmock/gmock.h>
#include <list>
#include "testing/room_visitor.h"

using namespace rooms;
using enum Operation;

namespace {
// A seat is kept for 100 ms after its connection is lost, and an empty room for 60 s. C1 is
// offered to the lobby's filters though it has no value here.
const RoomOptions usual{.playerTtl = 100,
                        .emptyRoomTtl = 60'000,
                        .properties = {{"C0", "A"}, {"C3", 2}},
                        .lobbyProperties = {"C0", "C1", "C3"}};
const Request search{.op = JoinRandom, .filter = R"(C0 = "A")"};
// Large enough that a few of them reach the limits on waiting messages, and two of them the limit
// on a room's properties.
const Request bigEvent{.op = RaiseEvent, .code = 1, .content = std::string(60'000, 'x')};

// What has come: "227 32760" is an answer, "event 255 of 2" an event.
std::string Heard(RoomVisitor& visitor) {
    std::string all;
    for (const Message& message : visitor.Take())
        all += Concat(all.empty() ? "" : ", ",
                      message.op ? Concat(int(*message.op), " ", int(message.returnCode))
                                 : Concat("event ", int(*message.event), " of ", message.actor));
    return all;
}

// Drops what came before, so the first message afterwards is the answer. Without any message at(0)
// throws and the test fails.
Message Ask(RoomVisitor& visitor, const Request& request) {
    visitor.Take();
    visitor.Say(request);
    return visitor.Take().at(0);
}

class Rooms : public testing::Test {
protected:
    RoomHall hall;
    // A list, because ada, bob and eve are references into it and adding visitors must not move
    // them. It stands after the hall and before the references, whose initialisers use both.
    std::list<RoomVisitor> visitors;
    Request adasLogin = hall.NewLogin(), bobsLogin = hall.NewLogin();
    RoomVisitor &ada = Connect(adasLogin), &bob = Connect(bobsLogin), &eve = Connect(hall.NewLogin());

    RoomVisitor& Connect(const Request& login) {
        RoomVisitor& visitor = visitors.emplace_back(hall);
        EXPECT_EQ(Ask(visitor, login).returnCode, ReturnCode::Ok);
        return visitor;
    }

    // ada becomes actor 1 and bob actor 2. Both queues are empty afterwards, his by Ask and hers
    // by Take.
    void Meet(const RoomOptions& options = usual) {
        ada.Say({.op = Create, .name = "duel", .options = options});
        Ask(bob, {.op = Join, .name = "duel"});
        ada.Take();
    }

    static ReturnCode JoinDuel(RoomVisitor& visitor) {
        return Ask(visitor, {.op = Join, .name = "duel"}).returnCode;
    }
};
}  // namespace

TEST(RoomFilter, ReadsOnlyItsOwnForm) {
    // These are C0 to C5 in order. An AND within quotes does not divide the filter.
    Columns columns{"A AND B", None{}, "5", -3, uint8_t(1), 7};
    for (const char* passed :
         {R"(C0 = "A AND B")", "C3 = -3", "C3 >= -3 AND C3 <= -3", R"(C2 >= "4" AND C5 <= 8)"})
        EXPECT_TRUE(Filter::Parse(passed).value().Accepts(columns)) << passed;
    // A column without a value matches nothing, not even an empty text. Types must agree as well:
    // the text "5" is not the number 5, and a byte of 1 is not the integer 1.
    for (const char* failed :
         {R"(C0 = "A")", R"(C1 = "")", "C1 <= 0", "C2 = 5", "C4 = 1", "C3 >= -2", "C3 = -3 AND C5 <= 6"})
        EXPECT_FALSE(Filter::Parse(failed).value().Accepts(columns)) << failed;
    // These yield no filter at all, unlike those above, which are read and then do not match. C6
    // is beyond the six columns, and 99999999999 does not fit into 32 bits.
    for (const char* refused : {"", "C6 = 1", "C0 < 1", "C0 = 1 OR C1 = 1", "C0 = 1 AND ", R"(C0 = "A)",
                                "C0 = 1.5", "C0 = 99999999999", "C0 = 1; DROP TABLE accounts", "tier = 1"})
        EXPECT_FALSE(Filter::Parse(refused)) << refused;
}

TEST_F(Rooms, AnythingButAGoodLoginClosesTheConnection) {
    Request othersToken = adasLogin, noToken = adasLogin;
    othersToken.token = bobsLogin.token;
    noToken.token = "";
    for (const std::string& text : {Write(othersToken), Write(noToken), Write(search), std::string("[]"),
                                    std::string(R"({"op":300})")}) {
        RoomVisitor stranger(hall);
        stranger.SayText(text);
        EXPECT_TRUE(stranger.isClosed) << text;
        // Only a text that is a login by its operation, 230, is told why; the others are closed
        // without a word.
        EXPECT_EQ(Heard(stranger), text.starts_with(R"({"op":230)") ? "230 32767" : "");
    }
}

TEST_F(Rooms, TwoWhoSearchAtOnceMeet) {
    for (RoomVisitor* visitor : {&ada, &bob})
        EXPECT_EQ(Ask(*visitor, search).returnCode, ReturnCode::NoRandomMatchFound);
    ada.Say({.op = Create, .name = "hers", .options = usual, .player = {{"name", "Ada"}}});
    // Both searches failed before either room existed. Creating a second room that fits would
    // leave both waiting, so bob is seated in hers instead: his answer carries her room's name and
    // his number 2.
    bob.Say({.op = Create, .name = "his", .options = usual, .player = {{"name", "Bob"}}});

    EXPECT_EQ(Heard(ada), "227 0, event 255 of 1, event 255 of 2");
    std::vector<Message> his = bob.Take();
    ASSERT_EQ(his.size(), 2u);
    EXPECT_EQ(his[0].name, "hers");
    EXPECT_EQ(his[0].actor, 2);
    EXPECT_EQ(his[0].room, usual.properties);
    EXPECT_EQ(his[0].players.at(0).properties, (Properties{{"name", "Ada"}}));
    EXPECT_EQ(his[0].players.at(1).properties, (Properties{{"name", "Bob"}}));
    EXPECT_EQ(his[1].event, playerJoined);
}

TEST_F(Rooms, ASearchFindsTheOldestRoomThatWaitsForHim) {
    // Each room opened below has one reason to be passed over, apart from the last two. The names
    // of those two sort against their age, so an order by name would show.
    auto open = [&](const char* name, const Request& login) -> RoomVisitor& {
        RoomVisitor& host = Connect(login);
        host.Say({.op = Create, .name = name, .options = usual});
        return host;
    };
    Request otherVersion = hall.NewLogin();
    otherVersion.appVersion = "1.01";
    Meet();
    // ada now waits alone in the oldest room, but for bob to return, so his search is not led
    // there.
    bob.Say({.op = Leave});
    open("other version", otherVersion);
    open("hidden", hall.NewLogin()).Say({.op = SetProperties, .hide = true});
    open("closed", hall.NewLogin()).Say({.op = SetProperties, .close = true});
    open("changed", hall.NewLogin()).Say({.op = SetProperties, .room = {{"C0", "B"}}});
    open("empty", hall.NewLogin()).Say({.op = Leave});
    open("cut", hall.NewLogin()).Cut();
    open("his own", bobsLogin);
    open("z, older", hall.NewLogin());
    open("a, newer", hall.NewLogin());

    // A list is less strict than a search: it leaves out hidden rooms and those of another
    // version, yet contains his own.
    EXPECT_THAT(Ask(eve, {.op = ListRooms}).names,
                testing::AllOf(testing::Contains("his own"),
                               testing::Each(testing::Not(testing::AnyOf("hidden", "other version")))));
    // Each search that succeeds also takes the seat, so the next one gets the newer room and the
    // third finds none.
    EXPECT_EQ(Ask(bob, search).name, "z, older");
    EXPECT_EQ(Ask(Connect(bobsLogin), search).name, "a, newer");
    EXPECT_EQ(Ask(Connect(bobsLogin), search).returnCode, ReturnCode::NoRandomMatchFound);
}

TEST_F(Rooms, AThirdPlayerNeitherEntersNorSendsIntoARoomOfTwo) {
    RoomOptions greedy = usual;
    // The wish for four seats has no effect; the third player is refused all the same.
    greedy.maxPlayers = 4;
    Meet(greedy);
    EXPECT_EQ(JoinDuel(eve), ReturnCode::RoomFull);
    for (Operation op : {Create, RaiseEvent, SetProperties, SetIfAbsent, Leave})
        EXPECT_NE(Ask(eve, {.op = op, .name = "duel", .options = usual, .room = {{"result", 1}}, .code = 2})
                      .returnCode,
                  ReturnCode::Ok);
    EXPECT_EQ(Heard(ada) + Heard(bob), "");

    bob.Say({.op = Leave});
    EXPECT_EQ(Heard(ada), "event 254 of 2");
    // The seat that bob has left stays his: the room is no longer full, but a stranger is not
    // admitted.
    EXPECT_EQ(JoinDuel(eve), ReturnCode::NotAdmitted);

    ada.Say({.op = SetProperties, .room = {{"result", 2}}, .close = true});
    // Both are refused, but one who has played here still learns the result from the room's
    // properties.
    Message toMember = Ask(bob, {.op = Join, .name = "duel"}),
            toStranger = Ask(eve, {.op = Join, .name = "duel"});
    EXPECT_EQ(toMember.returnCode, ReturnCode::RoomClosed);
    EXPECT_EQ(toMember.room["result"], rooms::Value(2));
    EXPECT_EQ(toStranger.returnCode, ReturnCode::RoomClosed);
    EXPECT_TRUE(toStranger.room.empty());
}

TEST_F(Rooms, EventsAndChangesReachOnlyTheOtherInTheirOrder) {
    Meet();
    // One value of each kind, chosen to suffer from careless writing: a float next to 45, a text
    // with a quote and a line break, and bytes with a zero among them, which is why their length
    // is given.
    std::vector<rooms::Value> values{
        None{}, true, uint8_t(2), -5, std::nextafter(45.f, 90.f), "ż\"\n", Custom{4, {"\0\xff", 2}}};
    for (const rooms::Value& value : values) {
        ada.Say({.op = RaiseEvent, .code = 2, .content = value});
        ada.Say({.op = SetProperties, .player = {{"mine", value}}, .room = {{"ours", value}}});
    }
    std::vector<Message> his = bob.Take();
    ASSERT_EQ(his.size(), 2 * values.size());
    // Every value was sent twice, so message 2i is the event and 2i + 1 the change of properties;
    // any other order would fail.
    for (size_t i = 0; i < values.size(); ++i) {
        EXPECT_EQ(his[2 * i].content, values[i]);
        EXPECT_EQ(his[2 * i + 1].room, (Properties{{"ours", values[i]}}));
        EXPECT_EQ(his[2 * i + 1].player, (Properties{{"mine", values[i]}}));
    }

    ada.Say({.op = SetProperties, .hide = true});
    for (uint8_t code : {253, 254, 255}) ada.Say({.op = RaiseEvent, .code = code});
    // The service keeps the codes 253 to 255 for its own events. Here 253 is the number of the
    // operation and -2 the refusal. Nothing else is in her queue, so the requests that succeeded
    // were not answered.
    EXPECT_EQ(Heard(ada), "253 -2, 253 -2, 253 -2");
    EXPECT_EQ(Heard(bob), "");
}

TEST_F(Rooms, TheFirstWriteIfAbsentStands) {
    Meet();
    // The answer carries the value that stands: 1 for her own write, and again 1 for bob, who
    // tried 2. His try changes nothing, so she hears no event.
    EXPECT_EQ(Ask(ada, {.op = SetIfAbsent, .room = {{"result0", 1}}}).room["result0"], rooms::Value(1));
    EXPECT_EQ(Heard(bob), "event 253 of 1");
    EXPECT_EQ(Ask(bob, {.op = SetIfAbsent, .room = {{"result0", 2}}}).room["result0"], rooms::Value(1));
    EXPECT_EQ(Heard(ada), "");
}

TEST_F(Rooms, AReturnerReplacesHisOldSessionAndFindsTheProperties) {
    Meet();
    // None removes a property, so C3 is gone when she returns.
    ada.Say({.op = SetProperties, .room = {{"game", 7}, {"C3", None{}}}});
    bob.Take();
    RoomVisitor& again = Connect(adasLogin);
    Message entered = Ask(again, {.op = Join, .name = "duel"});
    EXPECT_EQ(entered.room, (Properties{{"C0", "A"}, {"game", 7}}));
    // Her old seat ends at once, without its 100 ms, and she comes back under the new number 3.
    EXPECT_EQ(Heard(bob), "event 254 of 1, event 255 of 3");
    EXPECT_TRUE(ada.isClosed);

    // The old connection can no longer speak for her, and its loss announces no second departure
    // even after the seat's time has passed.
    ada.Say({.op = RaiseEvent, .code = 2});
    ada.Cut();
    hall.Pass(200);
    again.Say({.op = RaiseEvent, .code = 5});
    EXPECT_EQ(Heard(bob), "event 5 of 3");
}

TEST_F(Rooms, SeatsAndEmptyRoomsLastNoLongerThanTheServiceAllows) {
    // The largest possible times are asked for, but 100 ms for a seat and 60 s for an empty room
    // are the most that is given.
    Meet({.playerTtl = INT32_MAX, .emptyRoomTtl = INT32_MAX});
    bob.Cut();
    hall.Pass(99);
    ada.Say({.op = RaiseEvent, .code = 2});
    EXPECT_EQ(Heard(ada), "");
    hall.Pass(1);
    EXPECT_EQ(Heard(ada), "event 254 of 2");

    eve.Say({.op = Create, .name = "alone", .options = RoomOptions{.emptyRoomTtl = INT32_MAX}});
    eve.Say({.op = Leave});
    hall.Pass(59'900);
    RoomVisitor& again = Connect(bobsLogin);
    EXPECT_EQ(Ask(again, {.op = Join, .name = "alone"}).returnCode, ReturnCode::Ok);
    // Leaving again starts the room's time anew. The 59.9 s before do not count, so the room lasts
    // until a full 60 s have passed.
    again.Say({.op = Leave});
    hall.Pass(60'000);
    EXPECT_EQ(Ask(Connect(adasLogin), {.op = Join, .name = "alone"}).returnCode, ReturnCode::RoomUnknown);
}

TEST_F(Rooms, WhoeverHasBeenAwayForTooLongFindsOnlyOneWhoAwaitsHim) {
    Meet();
    bob.Cut();
    // ada speaks every second and so keeps her line. bob may return after 50 s because she is
    // still there.
    for (int seconds = 0; seconds < 50; ++seconds) hall.Pass(1000), ada.Say({}), ada.Take();
    RoomVisitor& late = Connect(bobsLogin);
    EXPECT_EQ(JoinDuel(late), ReturnCode::Ok);
    late.Cut();
    hall.Pass(20'000);
    ada.Say({.op = Leave});
    // With the 20 s before, bob has been away for 44.9 s and still gets in though nobody awaits
    // him. After the next 45 s he does not, although an empty room may last for 60 s.
    hall.Pass(24'900);
    RoomVisitor& back = Connect(bobsLogin);
    EXPECT_EQ(JoinDuel(back), ReturnCode::Ok);
    back.Cut();
    hall.Pass(45'000);
    EXPECT_EQ(JoinDuel(Connect(bobsLogin)), ReturnCode::RoomUnknown);
    EXPECT_EQ(JoinDuel(Connect(adasLogin)), ReturnCode::RoomUnknown) << "she has been away for longer";
}

TEST_F(Rooms, ALineIsKeptAliveAndDroppedAfterTenSilentSeconds) {
    Meet();
    for (int second = 1; second <= 10; ++second) {
        EXPECT_FALSE(bob.isClosed);
        hall.Pass(1000);
        // What waits is exactly one empty message a second. Heard does not show it, as it is
        // neither an answer nor an event.
        EXPECT_EQ(ada.Unsent(), Write(Message{}).size());
        ada.Say({});
        EXPECT_EQ(Heard(ada) + Heard(bob), "");
    }
    EXPECT_TRUE(bob.isClosed);
    // bob's line was dropped after ten seconds, and his seat lasts for another 100 ms before she
    // is told.
    hall.Pass(100);
    EXPECT_EQ(Heard(ada), "event 254 of 2");

    // A jump of an hour between two ticks must not be taken for an hour of silence.
    hall.now += 3'600'000;  // the clock is set
    hall.service.Tick();
    EXPECT_FALSE(ada.isClosed);
}

TEST_F(Rooms, AfterALongSleepOfTheServerOnlyTwoWhoHaveSleptAsWellGoOn) {
    Meet();
    // A gap of 29 s is still borne and bob may return to her. After one of 30 s both lines stay,
    // but the game rests on the two alone: once one is lost, the other is closed and the room as
    // well.
    hall.server.Skip(29);
    hall.Pass(1000);
    bob.Cut();
    RoomVisitor& back = Connect(bobsLogin);
    EXPECT_EQ(JoinDuel(back), ReturnCode::Ok) << "so long ada has waited for him";
    hall.server.Skip(30);
    hall.Pass(1000);
    EXPECT_FALSE(ada.isClosed || back.isClosed);
    back.Cut();
    EXPECT_TRUE(ada.isClosed);
    EXPECT_EQ(JoinDuel(Connect(bobsLogin)), ReturnCode::RoomClosed);
}

TEST_F(Rooms, KeepAlivesOfACrowdAreSpreadOverTheSecond) {
    while (visitors.size() < 100) visitors.emplace_back(hall);
    for (int tick = 0; tick < 40; ++tick) {
        hall.Pass(50);
        // There are 20 ticks in a second, so 100 visitors make 5 a tick on average; all at once
        // would be 100. Taking everything after each tick keeps the ticks apart.
        EXPECT_LE(std::ranges::count_if(visitors, &RoomVisitor::Unsent), 10);
        for (RoomVisitor& visitor : visitors) visitor.Take();
    }
}

TEST_F(Rooms, AFloodHoldsItsSenderBackAndThrowsNobodyOut) {
    Meet();
    for (int round = 0; round < 3; ++round) {
        size_t sent = 0;
        // isRead turns false when the service stops reading from her. With less than 200,000
        // waiting, at most three events of 60,000 can have been let through.
        for (; ada.isRead && sent < 10; ++sent) ada.Say(bigEvent);
        EXPECT_LT(bob.Unsent(), 200'000u);
        EXPECT_TRUE(bob.isRead);
        for (int second = 0; second < 9; ++second) {
            hall.Pass(1000);
            bob.Say({});
            ada.Take();
        }
        EXPECT_EQ(bob.Take().size(), sent);
        // She is read again as soon as bob has taken his messages, without another tick. The time
        // for which she was held must not count as her silence.
        EXPECT_TRUE(ada.isRead);
        hall.Pass(2000);  // 11 s since she was heard
        bob.Take();
    }
    EXPECT_FALSE(ada.isClosed || bob.isClosed);
}

TEST_F(Rooms, OneWhoNeverReadsIsHeldAndThenDropped) {
    Meet();
    ada.Say({.op = SetProperties, .room = {{"game", bigEvent.content}}});
    // Each answer repeats the 60,000 characters that stand, so 100 of them would make 6,000,000.
    // He must be held before 1,200,000, that is, before the twentieth.
    for (int i = 0; i < 100 && bob.isRead; ++i) bob.Say({.op = SetIfAbsent, .room = {{"game", 1}}});
    EXPECT_LT(bob.Unsent(), 1'200'000u);
    // bob's queue is full already, so a single event is enough to hold her back.
    ada.Say(bigEvent);
    EXPECT_FALSE(ada.isRead);

    hall.Pass(5000);
    ada.Take();
    // Together 10.1 s: ten until bob is dropped and 100 ms for his seat. ada was held by him and
    // must survive this time.
    hall.Pass(5100);
    EXPECT_TRUE(bob.isClosed);
    EXPECT_EQ(Heard(ada), "event 254 of 2");
    EXPECT_TRUE(ada.isRead && !ada.isClosed);
}

TEST_F(Rooms, ARequestBeyondTheRoomsSizeChangesNothing) {
    Meet();
    ada.Say({.op = SetProperties, .room = {{"a", bigEvent.content}}});
    EXPECT_EQ(Heard(bob), "event 253 of 1");
    // One request changes a player and the room. The second 60,000 go beyond the room's limit, so
    // neither part may take effect and bob hears nothing.
    EXPECT_EQ(Ask(ada, {.op = SetProperties, .player = {{"ready", 1}}, .room = {{"e", bigEvent.content}}})
                  .returnCode,
              ReturnCode::LimitReached);
    EXPECT_EQ(Heard(bob), "");
    // Entering anew shows the state that the service itself holds, not only what it has announced.
    Message entered = Ask(Connect(bobsLogin), {.op = Join, .name = "duel"});
    EXPECT_FALSE(entered.room.contains("e") || entered.players.at(0).properties.contains("ready"));
}

TEST_F(Rooms, APlayersManySearchesLeaveFewRoomsAndKeepHisDuel) {
    Meet();
    ada.Say({.op = Leave});
    bob.Say({.op = Leave});
    for (int i = 0; i < 50; ++i) {
        ASSERT_EQ(Ask(ada, {.op = Create, .name = ToText(i), .options = usual}).returnCode, ReturnCode::Ok);
        ada.Say({.op = Leave});
    }
    // The eight include the duel, the oldest of all. It stays because two have played in it, while
    // her older empty rooms give way to newer ones.
    EXPECT_EQ(hall.service.lobby.RoomCount(), 8u);
    EXPECT_EQ(JoinDuel(bob), ReturnCode::Ok);
}

TEST_F(Rooms, ARoomInWhichOnlyOthersSitIsNoLongerItsMakers) {
    for (int i = 0; i < 20; ++i) {
        ASSERT_EQ(Ask(ada, {.op = Create, .name = ToText(i), .options = usual}).returnCode, ReturnCode::Ok)
            << i;
        // With a stranger in it and ada gone, a room no longer counts against her, so all 20
        // remain.
        Connect(hall.NewLogin()).Say({.op = Join, .name = ToText(i)});
        ada.Say({.op = Leave});
    }
    EXPECT_EQ(hall.service.lobby.RoomCount(), 20u);
    // Once the strangers have left too, her next room brings the number down to eight again.
    for (RoomVisitor& visitor : visitors) visitor.Say({.op = Leave});
    EXPECT_EQ(Ask(ada, {.op = Create, .name = "last", .options = usual}).returnCode, ReturnCode::Ok);
    EXPECT_EQ(hall.service.lobby.RoomCount(), 8u);
}

TEST_F(Rooms, OnlyAFifthOpenConnectionEndsAPlayersOldest) {
    // These five are closed by their text and no longer count. With ada the next three make four
    // open ones, and only the one after them pushes out the oldest.
    for (int i = 0; i < 5; ++i) Connect(adasLogin).SayText("closes it");
    for (int i = 0; i < 3; ++i) Connect(adasLogin);
    EXPECT_FALSE(ada.isClosed);
    Connect(adasLogin);
    EXPECT_TRUE(ada.isClosed);
}
