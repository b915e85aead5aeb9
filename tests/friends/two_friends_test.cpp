// Two whole games, in a process each, whose players become friends and challenge each other by taps.
#include <gmock/gmock.h>
#include "core/game_state_manager.h"
#include "engine/app/app.h"
#include "engine/scenes/scene.h"
#include "engine/ui/text.h"
#include "match/player_controller.h"
#include "platform/stand_ins/person_network.h"
#include "profile/user_profile.h"
#include "profile/user_profile_inventory.h"
#include "profile/user_profile_statistics.h"
#include "protocol/functions/account.h"
#include "pvp/gameplay_controller_pvp.h"
#include "pvp/network_game_controller.h"
#include "pvp/network_manager.h"
#include "pvp/room/zelmot_game_client.h"
#include "social/friends_client.h"
#include "social/friends_manager.h"
#include "social/popup_queue.h"
#include "testing/chatter.h"
#include "testing/game_driver.h"
#include "testing/menu_driver.h"
#include "testing/two_games.h"
#include "ui/framework/ui_popup.h"

namespace {
using Kind = Challenges::PopUpData::Type;
// Indexed by seat, so 1 - seat gives the friend: for seat 0 that is names[1], "Bea".
constexpr const char* names[] = {"Ada", "Bea"};

// One player's side of the scripts, run inside the process of his own game. The two sides share no
// memory. They keep step through Meet, which both must call with the same places in the same
// order, and they hand their findings to the test as notes. The test compares the notes of both
// seats afterwards, so a changed note name must be changed there as well.
class Player : public GameDriver, MenuDriver {
public:
    // The first launch yields the ids by which the test finds this player's account. While both
    // games wait at "the books are ready", the test writes names, coins and friendships to the
    // server.
    explicit Player(int seat) : _seat(seat) {
        SocialNetwork::instance = std::make_shared<PersonNetwork>();
        Launch();
        WaitForMenu();
        TwoGames::Note("id", UserProfile::Current()->PlayFabId);
        TwoGames::Note("device", UserProfile::Current()->DeviceId);
        Meet("the books are ready");
        // The game signed in before the test changed the accounts, so it loads anew to start the
        // script with the changed ones.
        GameStateManager::ReloadGame();
        WaitForMenu();
        Meet("ready");
    }

    // The scenes build on each other: the first duel brings the players together, and the later
    // ones need the friendship and its online state.
    void FromStrangersToFriends() {
        SearchDuel();
        const bool hasWon = Play("search");
        hasWon ? Tap("Connect Popup/Window/Close") : WatchForThePayback();
        Rest("search");
        BecomeFriends();
        // Both seats work out the same name. If Bea won, seat 1 takes names[1] as its own, and
        // seat 0 takes names[1 - 0] as the friend's.
        LookAtTheBoards(names[hasWon ? _seat : 1 - _seat]);
        DeclineOneChallengeAndPlayAnother();
        ChallengeAHiddenWindow();
        OutlastTheServer();
        ChallengeAClosedGame();
    }

    // Both challenge each other, so each has an open question when they meet, and both say yes at
    // nearly the same moment. Without that meeting one duel could begin before the other player
    // was asked.
    void AcceptEachOther() {
        Answer(Kind::FriendOnline, "Cancel");
        Challenge();
        WaitUntil([] { return CanTap(yes); }, "the friend's challenge", 20);
        Meet("both are asked");
        Tap(yes);
        WaitFor("Match/Player", 60);
        TwoGames::Note("room", Duel()->Network()->Client()->cachedRoomName);
        Meet("they play");
        Wait(12);  // for all that is still under way
        // The duel may be gone by now, in which case Duel() is null and the note says "no" instead
        // of crashing.
        TwoGames::Note("plays on", Duel() && Duel()->IsRunning() ? "yes" : "no");
    }

    // Ada challenges Cid as well, whose yes comes late.
    void PlayTheFirstWhoAccepts() {
        WaveAwayOffers();
        if (IsAda())
            for (const auto& row : FriendsManager::Instance()->OtherFriendItems) {
                // Clicks the row itself, since a tap by name could not tell the rows of several
                // friends apart.
                row->OnChallengeClick();
                PickArena();
                Wait(1);
            }
        // Bea holds her yes back until both challenges are out. Otherwise the duel could begin
        // before Cid was asked.
        Meet("two are challenged");
        if (!IsAda()) Answer(Kind::ChallengeReceived, "Accept");
        WaitFor("Match/Player", 30);
        Meet("they play");
        // The test sends Cid's yes once both play, and this leaves it time to arrive and do harm.
        Wait(3);
        TwoGames::Note("plays on", Duel() && Duel()->IsRunning() ? "yes" : "no");
    }

    // The challenge goes through the client directly, as the menu with its buttons is not there
    // during a duel. Bea accepts after the meeting, by which time the test has slowed both lines.
    void AcceptInTheMiddleOfADuel() {
        Answer(Kind::FriendOnline, "Cancel");
        SearchDuel();
        WaitFor("Match/Player", 30);
        // Follows the first duel without keeping it: the reference turns empty when that duel is
        // gone, which the wait below relies on.
        Ref<GameplayControllerPVP> first = Duel();
        Referable listener;
        GameplayController::onGameEnded.Add(&listener,
                                            [](GameplayController*) { TwoGames::Note("booked", "yes"); });
        if (IsAda()) NetworkManager::FriendsClient()->ChallangeFriend(Friend().PlayFabId, "arena_1");
        Meet("challenged");
        if (!IsAda()) NetworkManager::FriendsClient()->AcceptChalange(Friend().PlayFabId, "arena_1");
        WaitUntil([&] { return !first; }, "the end of the first duel");
        // Taken off before the second duel, whose end would otherwise write "booked" too and hide
        // that the first one's was missing.
        GameplayController::onGameEnded.RemoveAll(&listener);
        Finish("challenge");
    }

    // Both have chosen a ball of higher arenas. Ada is offered another one by the chooser.
    void PlayInTheFirstArena() {
        Answer(Kind::FriendOnline, "Cancel");
        if (IsAda()) {
            Challenge();
        } else {
            WaitUntil([] { return CanTap(yes); }, "the friend's challenge", 20);
            // Must be read before the tap, which closes the popup with the text.
            TwoGames::Note("terms", TextOf("ChallengePopup/Window/Content/Text"));
            Tap(yes);
        }
        WaitFor("Match/Player", 60);
        // Each game reports both balls as it sees them, so the test can tell a wrong own ball from
        // a wrong one received from the friend.
        for (const PlayerController* side : Duel()->Players())
            TwoGames::Note(side->IsLocal() ? "own ball" : "the friend's ball", side->PlayerProps().BallId);
    }

private:
    static constexpr const char* yes = "ChallengePopup/Window/Content/Buttons/Accept";
    int _seat;

    bool IsAda() const { return _seat == 0; }
    static GameplayControllerPVP* Duel() { return Scenes::FindFirst<GameplayControllerPVP>(); }
    // Takes the first row and throws if the list is empty, so callers need a friend to be listed
    // already.
    static UIFriendItem& Friend() { return *FriendsManager::Instance()->OtherFriendItems.at(0); }
    // Waits for the friend to be shown as online or gone. The list is checked for rows first,
    // because it can be empty for a while after a reload and Friend() would throw then.
    static void WaitForPresence(bool isOnline, double seconds) {
        WaitUntil(
            [&] {
                return !FriendsManager::Instance()->OtherFriendItems.empty() &&
                       Friend().IsOnline() == isOnline;
            },
            isOnline ? "the friend" : "the friend's going", seconds);
    }

    static void Meet(const std::string& place) { TwoGames::Meet(place); }

    // Answers one certain popup. Its kind, its visible window and the friend's name must all fit
    // before the tap, or a button of another question in the queue could be hit. The order of the
    // checks matters too: the text is read once the window is there.
    void Answer(Kind kind, const std::string& button) const {
        WaitUntil(
            [&] {
                const Challenges::PopUpData* item = PopUpQueue::Instance()->Current();
                return item && item->PopUpType() == kind && Sees("ChallengePopup/Window") &&
                       TextOf("ChallengePopup/Window/Content/Text").find(names[1 - _seat]) !=
                           std::string::npos;
            },
            ToText(kind));
        Wait(0.6);
        Tap("ChallengePopup/Window/Content/Buttons/" + button);
        Wait(0.4);
    }

    // Waits out the pause that follows an earlier challenge to the same friend, so the call can
    // take about a minute.
    static void Challenge() {
        WaitUntil([] { return Friend().CanChallenge(); }, "the end of the pause between challenges", 61);
        Tap("PageBar/Community");
        Tap("Challenge");
        PickArena();
    }

    // Plays a duel to its end and notes the trophies from both sides. The meeting inside Rest
    // comes before the wait, so both duels are over by the time either player reads the other's
    // figure.
    static void Finish(const std::string& name) {
        Play(name);
        Rest(name);
        Wait(3);  // for the friend's new figures
        TwoGames::Note("trophies after " + name,
                       std::to_string(UserProfile::Current()->Statistics->Trophies()));
        TwoGames::Note("the friend's after " + name, std::to_string(Friend().RankingPoints()));
    }
    // Brings the duel that is coming to a quick end. True for its winner.
    static bool Play(const std::string& name) {
        WaitFor("Match/Player", 30);
        // A duel against the bot would end just as well and let the test pass without the two ever
        // meeting.
        if (!NetworkGameController::IsOnline() || UIPopupGroup::IsPopupOpen())
            throw std::runtime_error("The duel is against the bot, or under a popup: " + name);
        TwoGames::Note("room of " + name, Duel()->Network()->Client()->cachedRoomName);
        TwoGames::Note("kind of " + name, NetworkGameController::IsChallengeMatch() ? "challenge" : "search");
        Wait(1.5);
        Duel()->TopPlayer()->DealDamage(1000, DamageSourceType::Other, true);
        WaitFor("Results/Rematch", 90);
        Wait(4);
        // Read before the results are left, as the sign goes with them.
        const bool hasWon = Sees("Victory");
        Tap("QuitResults");
        WaitForMenu();
        return hasWon;
    }
    // Offers are waved away first, so that the next taps of either player do not land on a popup.
    static void Rest(const std::string& name) {
        WaveAwayOffers();
        Meet("after " + name);
    }

    // Claims the same payback twice: an advert closed after 2 s must pay nothing and leave the
    // claim open, one watched for 6 s must pay.
    static void WatchForThePayback() {
        const UserProfileInventory& inventory = *UserProfile::Current()->Inventory;
        const int coins = inventory.SoftCurrency();
        for (double seconds : {2.0, 6.0}) {
            Tap("Payback/Window/Content/Claim");
            Wait(seconds);
            Tap("Advert/Close");
            Wait(1);
            // Throws when pay and watching time disagree. After 2 s the right case is false !=
            // false, after 6 s true != true; coins after 2 s give true != false and fail.
            if ((inventory.SoftCurrency() > coins) != (seconds > 5))
                throw std::runtime_error(Concat("The wrong pay for ", seconds, " s of an advert"));
        }
    }

    static void LookAtTheBoards(const std::string& winner) {
        Tap("PageBar/Leaderboards");
        for (const char* tab : {"Tabs/Friends", "Tabs/Global"}) {
            Tap(tab);
            Wait(1);
            const Object* row = Find(winner);
            // The winner's name and his place are siblings in one row, so the place is looked up
            // from the name's parent.
            if (!row || row->Parent()->FindChild("Place")->Get<Text>()->GetText() != "1")
                throw std::runtime_error(Concat(winner, " does not lead ", tab));
        }
        // Ada's next step is a challenge, whose popup could cover the boards while Bea still reads
        // them.
        Meet("the boards are read");
    }

    // Ada invites and Bea accepts, so each waits for a different popup. From there both go the
    // same way, until each sees the other by name and online.
    void BecomeFriends() const {
        if (IsAda()) {
            Tap("PageBar/Community");
            Tap("Ask/Invite");
            Answer(Kind::FriendInviteAccept, "Accept");
        } else {
            Answer(Kind::FriendInvite, "Accept");
        }
        Answer(Kind::FriendOnline, "Cancel");
        Tap("PageBar/Community");
        WaitFor(names[1 - _seat]);
        WaitFor("Online");
        Meet("friends");
    }

    void DeclineOneChallengeAndPlayAnother() const {
        if (IsAda()) {
            Challenge();
            Answer(Kind::CantPlay, "Cancel");
        } else {
            Answer(Kind::ChallengeReceived, "Cancel");
        }
        Meet("declined");
        // The roles are swapped for the second challenge: now Bea asks and Ada accepts.
        IsAda() ? Answer(Kind::ChallengeReceived, "Accept") : Challenge();
        Finish("direct challenge");
        // A search after a challenge shows that the game does not go on taking its duels for
        // challenges.
        SearchDuel();
        Finish("later search");
    }

    // Bea's game stays paused until Ada has challenged her and waited 20 s. The question must
    // survive that time and still be open when Bea comes back.
    void ChallengeAHiddenWindow() const {
        if (IsAda()) {
            WaitForPresence(false, 1);
            Challenge();
            Wait(20);
            Meet("challenged while hidden");
            Answer(Kind::ChallengeAccepted, "Accept");
        } else {
            App::SetPaused(true);
            Meet("challenged while hidden");
            App::SetPaused(false);
            Answer(Kind::ChallengeReceived, "Accept");
        }
        Finish("pushed challenge");
    }

    static void OutlastTheServer() {
        // Taken before the meeting, while the old menu surely stands. It turns empty when the
        // reload destroys that menu, whereas a later Find could already return the new button.
        const Ref<Object> before = Find("Bar/Settings");
        Meet("the server may go");
        WaitUntil([&] { return !before; }, "the reload", 40);
        WaitForMenu();
        WaitForPresence(true, 20);
        Meet("the server is back");
    }

    // Bea quits at once and Ada after her challenge, so the question waits for a game that is not
    // running. Bea then starts alone and accepts, which leads her to the arenas and not into a
    // duel, since Ada is gone.
    void ChallengeAClosedGame() const {
        if (IsAda()) {
            WaitForPresence(false, 1);
            Challenge();
            Wait(1);
        }
        TwoGames::Quit();
        Meet("both have quit");
        if (IsAda()) return;
        Launch();
        WaitForMenu();
        Answer(Kind::PreviouslyChallenged, "Accept");
        WaitFor("Active/Arenas");
    }
};

class TwoFriends : public TwoGames {
public:
    // Runs the script in both processes and prepares their accounts. It returns with both games
    // still held before their reload, so a test can change the accounts further until its first
    // RunTo.
    TwoFriends(void (Player::*script)(), bool areFriends)
        : TwoGames([script](int seat) { (Player(seat).*script)(); }) {
        RunTo("the books are ready");
        TestPlayer players[] = {TestPlayer(Server(), NoteOf(0, "device")),
                                TestPlayer(Server(), NoteOf(1, "device"))};
        for (int seat : {0, 1}) {
            // The scripts look for these names in popups, friend rows and boards.
            players[seat].Call(direct::UpdateDisplayName{names[seat]});
            Server().WithAccount(players[seat].id, [](Account& account) { account.AddBalance("SC", 5000); });
        }
        if (areFriends) Befriend(Server(), players[0], players[1]);
    }

    // Checks a duel from both sides: one room, the expected kind, and for each seat the friend's
    // trophies as shown equal to those the friend noted for himself.
    void ExpectDuel(const std::string& name, const std::string& kind) {
        EXPECT_EQ(NoteOf(0, "room of " + name), NoteOf(1, "room of " + name)) << name;
        for (int seat : {0, 1}) {
            EXPECT_EQ(NoteOf(seat, "kind of " + name), kind) << name;
            EXPECT_EQ(NoteOf(seat, "the friend's after " + name), NoteOf(1 - seat, "trophies after " + name));
        }
    }
};

TEST(TwoGamesOfFriends, TheyMeetBecomeFriendsAndChallengeEachOtherInEveryWay) {
    TwoFriends games(&Player::FromStrangersToFriends, false);
    games.RunTo("the server may go");
    games.Tell("both at", "the server may go");
    games.Server().Kill();
    // Five seconds without a server, well within the 40 s that the players allow for their reload.
    games.RunFor(5);
    games.Server().Restart();
    games.RunTo("the end");

    games.ExpectDuel("search", "search");
    games.ExpectDuel("direct challenge", "challenge");
    games.ExpectDuel("later search", "search");
    games.ExpectDuel("pushed challenge", "challenge");
    // Four duels, each started by two games. The declined challenge and the one to a closed game
    // add none.
    EXPECT_EQ(games.Server().Count("StartGame"), 8);
}

TEST(TwoGamesOfFriends, WhenBothAcceptTheyMeetInOneRoomHoweverSlowTheirLinesAre) {
    for (auto [first, second] : {std::pair(0., 0.), {0.3, 0.3}, {1.5, 0.2}, {0.4, 2.5}, {2.4, 2.4}}) {
        SCOPED_TRACE(Concat(first, " s and ", second, " s each way"));
        TwoFriends games(&Player::AcceptEachOther, true);
        games.RunTo("ready");
        // Set after "ready", so the start of the games is not slowed. With 1.5 and 0.2, Ada waits
        // 3 s for a round trip and Bea 0.4 s.
        games.SetDelay(0, first);
        games.SetDelay(1, second);
        // A failure is noted without leaving the loop, so the remaining pairs are still tried.
        EXPECT_NO_THROW(games.RunTo("the end"));
        // Two empty names would pass as the same room.
        EXPECT_NE(games.NoteOf(0, "room"), "");
        EXPECT_EQ(games.NoteOf(0, "room"), games.NoteOf(1, "room"));
        for (int seat : {0, 1}) EXPECT_EQ(games.NoteOf(seat, "plays on"), "yes");
    }
}

TEST(TwoGamesOfFriends, ALateYesOfAnotherFriendLeavesTheirDuelAlone) {
    TwoFriends games(&Player::PlayTheFirstWhoAccepts, true);
    // Cid has no game of his own. The test plays him through the server and the chat.
    TestPlayer ada(games.Server(), games.NoteOf(0, "device")), cid(games.Server());
    cid.Call(direct::UpdateDisplayName{"Cid"});
    Befriend(games.Server(), ada, cid);
    Chatter chat(games.Server(), cid);
    games.RunTo("they play");
    chat.Send(ada.id, YesOf(cid.id, ada.id));
    games.RunTo("the end");
    for (int seat : {0, 1}) EXPECT_EQ(games.NoteOf(seat, "plays on"), "yes");
    std::vector<chat::FriendEvent> told;
    for (const chat::Message& message : chat.Heard())
        if (message.from == ada.id) told.push_back(message.body.type);
    // The order and the number count: one challenge, then exactly two refusals, and nothing else
    // from Ada.
    EXPECT_THAT(told, testing::ElementsAre(chat::FriendEvent::Challenge, chat::FriendEvent::CantPlayRightNow,
                                           chat::FriendEvent::CantPlayRightNow));
}

TEST(TwoGamesOfFriends, NobodyPlaysWithABallThatTheArenaForbids) {
    TwoFriends games(&Player::PlayInTheFirstArena, true);
    for (int seat : {0, 1}) {
        TestPlayer player(games.Server(), games.NoteOf(seat, "device"));
        games.Server().WithAccount(player.id, [](Account& account) { account.AddItem("Ball_Sunspark", 3); });
        // Chosen while the games still wait before their reload, so they come up with this ball.
        player.Call(direct::UpdateUserData{"SelectedBall", "Ball_Sunspark"});
    }
    games.RunTo("the end");
    EXPECT_THAT(games.NoteOf(1, "terms"), testing::HasSubstr("White ball"));
    for (int seat : {0, 1}) {
        EXPECT_EQ(games.NoteOf(seat, "own ball"), "Ball_White");
        EXPECT_EQ(games.NoteOf(seat, "the friend's ball"), "Ball_White");
        games.Server().WithAccount(games.NoteOf(seat, "id"), [](Account& account) {
            // The stock is untouched: the forbidden ball was neither used up nor taken away.
            EXPECT_EQ(account.ItemCount("Ball_Sunspark"), 3);
        });
    }
}

// They have been challenged from within it.
TEST(TwoGamesOfFriends, AnAcceptEndsARunningDuelOnlyWhenThatIsBooked) {
    TwoFriends games(&Player::AcceptInTheMiddleOfADuel, true);
    games.RunTo("challenged");
    for (int seat : {0, 1}) games.SetDelay(seat, 0.5);  // an answer takes longer than leaving would
    games.RunTo("the end");
    games.ExpectDuel("challenge", "challenge");
    for (int seat : {0, 1}) EXPECT_EQ(games.NoteOf(seat, "booked"), "yes");
    // Two duels, each booked by both games. A first duel dropped without booking would leave 2.
    EXPECT_EQ(games.Server().Count("EndGame"), 4);
}
}  // namespace
