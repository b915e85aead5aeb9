/*
 * Leads a new player through one chapter of the game and calls the plan's onScreen with a name at
 * each stop. Go finds the chapter by name and makes a Walk for it, which starts the app with a
 * folder and a server of its own and stops it when it goes. Chapters mix real taps with direct
 * changes to global state, server accounts and events, which bring up screens that play would
 * reach slowly or by chance. The order within a chapter matters, as a tap relies on the screen
 * that the step before it has left.
 */
#include "testing/screen_walk.h"
#include "backend/untold.h"
#include "config/web_addresses.h"
#include "core/game_state_manager.h"
#include "core/global_manager.h"
#include "engine/app/app.h"
#include "engine/app/input.h"
#include "engine/scenes/resources.h"
#include "engine/scenes/scene.h"
#include "match/aiming/shoot_handler.h"
#include "match/level_data.h"
#include "match/player_controller.h"
#include "match/player_info.h"
#include "match/tutorial_events.h"
#include "platform/notifications/reminders.h"
#include "platform/stand_ins/local_games_service.h"
#include "platform/stand_ins/person_network.h"
#include "platform/stand_ins/stand_in_dialogs.h"
#include "profile/achievement_manager.h"
#include "profile/items/base_item_set.h"
#include "profile/screen_requests.h"
#include "profile/shop/promotions_data.h"
#include "profile/tutorial_controller.h"
#include "profile/user_profile.h"
#include "profile/user_profile_data.h"
#include "profile/user_profile_inventory.h"
#include "profile/user_profile_settings.h"
#include "protocol/functions/account.h"
#include "protocol/player/record_keys.h"
#include "pve/pve_data.h"
#include "pvp/gameplay_controller_pvp.h"
#include "pvp/network_game_controller.h"
#include "pvp/online/reconnect.h"
#include "screens/common/start_popups.h"
#include "screens/mission/battle_select_menu.h"
#include "screens/settings/rate_us_popup.h"
#include "screens/shop/special_offer_popup.h"
#include "screens/social_network/facebook_login_popup.h"
#include "server/social/leaderboards.h"
#include "server/storage/database.h"
#include "services/login/login_manager.h"
#include "social/challenge_popup.h"
#include "social/friends_manager.h"
#include "testing/chatter.h"
#include "testing/game_driver.h"
#include "testing/mission_driver.h"
#include "testing/temporary_folder.h"
#include "testing/test_server.h"
#include "ui/localization/localization_service.h"

namespace {
// Players' names open a tag, which must be shown as it was typed.
constexpr const char *longestName = "WWWWWWWЖЖЖ<b>ΩΩΩ", *friendsName = "<b>Beatrix";
constexpr int sevenDigits = 8888888;

// A new player with a server of his own, and the ways that he can go.
class Walk : GameDriver {
public:
    // The tutorial is skipped unless a chapter says otherwise: Tutorial and UpgradeLessons switch
    // it on again before they launch.
    explicit Walk(const ScreenWalk& plan) : _plan(plan) {
        StartApp();
        SocialNetwork::instance = std::make_shared<PersonNetwork>();
        GamesService::instance = std::make_shared<LocalGamesService>();
        LocalizationService::SetCurrentLanguage(plan.language);
        TutorialController::isSkipped = true;
    }
    ~Walk() { App::Stop(); }

    void Start(), Pages(), Riches(), Notices(), Friends(), Duels(), Missions(), Tutorial(), UpgradeLessons();

private:
    // Not a copy, so the plan must outlive the walk. In Go it does, as the walk is a temporary
    // there.
    const ScreenWalk& _plan;
    // The destructor stops the app before the members go, so the folder is still there while the
    // app shuts down. A second StartApp finds the data of the first in it.
    TemporaryFolder _folder;
    // Empty until the app runs, then kept through later starts, so that the player's account
    // survives a restart of the app.
    std::optional<TestServer> _server;

    // UpgradeLessons calls this again after it has stopped the app. Folder and server stay as they
    // are, but the route to the server must be laid after each start and before Launch.
    void StartApp() {
        App::Start({.headless = _plan.headless,
                    .dataFolder = _folder.path,
                    .width = _plan.width,
                    .height = _plan.height});
        if (!_server) _server.emplace();
        _server->ServeGame();
    }

    // Long waits pass in long frames.
    static void Pass(double seconds) {
        // Pass(0.8) takes about 16 frames, where frames of 1/60 second would take 48. A remainder
        // is rounded up to a whole frame.
        for (; seconds > 0; seconds -= 0.05) App::Frame(0.05);
    }
    static void PassUntil(const std::function<bool()>& isSo, std::string_view what) {
        // Up to 300 steps of 0.2 seconds make a minute of the game's time, six times GameDriver's
        // usual patience. The WaitUntil after it has no time left and is there for its exception,
        // which names what was missing.
        for (int step = 0; step < 300 && !isSo(); ++step) Pass(0.2);
        WaitUntil(isSo, what, 0);
    }
    static void PassTo(std::string_view thing) {
        PassUntil([&] { return Sees(thing); }, thing);
    }

    // The time before the look lets movements come to rest. Where something passes quickly,
    // callers give less; where much has to appear, they give more.
    void Look(const std::string& name, double after = 0.8) {
        Pass(after);
        _plan.onScreen(name);
    }
    void Visit(std::string_view button, const std::string& name, double after = 0.8) {
        Tap(button);
        Look(name, after);
    }
    static void ClosePopups() {
        UIPopupGroup::CloseAll();
        Pass(0.4);
    }
    void LookAtPopup(const std::string& name) { Look(name), ClosePopups(); }
    void VisitPopup(std::string_view button, const std::string& name) { Tap(button), LookAtPopup(name); }
    // For popups whose data model can be made without arguments. Those that need figures are
    // opened by their callers, who then use LookAtPopup.
    template <class DataModel>
    void Show(const std::string& name) {
        UIPopupGroup::Open(std::make_shared<DataModel>());
        LookAtPopup(name);
    }
    // The finger stays down while Look passes 1.2 seconds, so the screen is seen with whatever a
    // long press brings up. It is lifted at the same place, and the last pause lets that go away
    // again.
    void Hold(std::string_view button, const std::string& name) {
        WaitFor(button);
        Vector2 place = PlaceOf(Find(button));
        Input::FeedTouch(1, TouchPhase::Began, place);
        Look(name, 1.2);
        Input::FeedTouch(1, TouchPhase::Ended, place);
        Pass(0.4);
    }
    // A lesson comes in its own time, so this waits up to a minute for the frame around the thing
    // it points at.
    void Lesson(const std::string& hint, const std::string& name) {
        PassTo(hint + "/Frame");
        Look("lesson-" + name);
    }
    // A flick of 530 pixels in a tenth of a second. The list may run on afterwards, so look at it
    // after a pause.
    static void PullUp() { Drag({270, 240}, {270, 770}, 0.1); }

    static UserProfile& Player() { return *UserProfile::Current(); }
    // Null when no duel is loaded, which CanShoot and the wait for a duel's end rely on.
    static GameplayControllerPVP* Duel() { return Scenes::FindFirst<GameplayControllerPVP>(); }
    static void StartInMenu() { Launch(), WaitForMenu(); }
    // Changes the account on the server and reloads the game, which then reads it afresh. Changes
    // made to the player's data in the client alone belong after this call, as the reload would
    // replace them.
    void ComeBackWith(const std::function<void(Account&)>& change) {
        // Without this pause a request still on its way could reach the server after the change
        // and overwrite it.
        Pass(0.2);  // what was sent arrives
        _server->WithAccount(Player().PlayFabId, change);
        GameStateManager::ReloadGame();
        WaitForMenu();
    }
    // Another account on the same server, with a name that the player can meet in lists.
    TestPlayer Stranger(const std::string& name) {
        TestPlayer other(*_server);
        other.Call(direct::UpdateDisplayName{name});
        return other;
    }

    void ChestLessons();
    void MakeRich(Account& account);
    void OpenChestToItsEnd(const std::string& name);
    static void EndDuel(MatchResult result);
    static bool CanShoot();
    static void Shoot(float pull);
    static void PlayMission(std::vector<LevelWaveData> waves);
};

void Walk::Start() {
    Launch();
    WaitForStartUp();
    Look("login", 3);
    Visit("Buttons/Social", "person-login");
    Visit("New/Join", "person-login-refused");
    // The refusal is used up by one call, so the Join with a name further down can succeed.
    _server->Refuse("CreatePerson", ErrorCode::AccountNotFound, 1);
    Visit("New/Join", "person-login-not-today");
    Tap("New/Name");
    Input::FeedText("Ada Lovelace");
    Tap("New/Join");
    WaitUntil([] { return UserProfile::FacebookLinked; }, "the link");
    Pass(0.5);
    WaitForMenu();
    ClosePopups();
    Visit("Bar/Settings", "settings-connected");
    AchievementManager::OnWin("arena_0", 12);
    VisitPopup("Content/Achievements", "achievements");
    Tap("PageBar/Community");
    Visit("Tabs/Network", "community-network");
    VisitPopup("Network/Invite", "add-friend");
    SocialNetwork::instance->FeedShare("https://example.org", [](const std::string&) {});
    LookAtPopup("share");

    // The player is connected by now, so the dialog for somebody already known is put together by
    // hand instead of being reached through the login screen.
    auto dialog = std::make_shared<UIPersonLoginPopupDM>();
    dialog->known = KeptPerson{.Name = longestName};
    dialog->canMakeNew = true;
    UIPopupGroup::Open(dialog);
    LookAtPopup("person-login-known");

    // Must be set before the unlinking below reloads the game and brings up the login screen anew.
    auto* pages = Resources::FindAsset<WebAddresses>("WebAddresses");
    pages->terms = pages->privacy = "https://example.org";
    LoginManager::UnlinkFacebook();
    // Unlinking sets off a reload. Without waiting for it to begin, the next line could take the
    // old game, long started, for the new one.
    WaitUntil(GameStateManager::IsReloading);
    WaitForStartUp();
    Look("login-known", 3);
}

// The pages as a newcomer finds them, with an account that nobody has filled. Riches shows many of
// the same ones with full figures.
void Walk::Pages() {
    StartInMenu();
    Look("main", 2);
    VisitPopup("Bar/Settings", "settings");
    Visit("Bar/Profile", "profile");
    Visit("Tabs/Duels", "profile-duels");
    VisitPopup("Header/Rename", "rename");
    VisitPopup("Content/Quest", "quest");
    Visit("PageBar/Shop", "shop");
    VisitPopup("Chest_Diamond/Card", "shop-chest");
    Visit("Bar/Coins", "shop-coins");
    VisitPopup("SCPack_2/Card", "shop-pack");
    Visit("PageBar/Inventory", "inventory");
    VisitPopup("Avatar Panel(Clone) (felisko)/Card", "avatar");
    Visit("Tabs/Balls", "inventory-balls");
    VisitPopup("Ball Panel(Clone) (Ball_White)/Card", "ball");
    Visit("PageBar/Community", "community");
    Visit("Tabs/Network", "community-unconnected");
    Visit("PageBar/Leaderboards", "leaderboards");
    Tap("PageBar/Main");
    // Opened by code, not by a button, and left to the end, as no step here has to lead back from
    // it.
    UIMenuGroup::Open(std::make_shared<UIBattleSelectMenuDM>());
    Look("battle-select");
}

// Works on the server's side of the account, so the game sees none of it until it reloads. The
// item lists come from the client's current player, who must be logged in.
void Walk::MakeRich(Account& account) {
    const UnixTime now = _server->Now();
    // Written straight into the row, without the call that a client makes to change its name.
    account.Db().Run("UPDATE accounts SET display_name = ? WHERE row = ?", longestName, account.Row());
    for (const char* currency : {"SC", "HC"}) account.AddBalance(currency, sevenDigits);
    for (const char* figure : {"SoftCurrencyWon", "BricksDestroyed"})
        account.SetStatistic(figure, sevenDigits);
    for (const char* figure : {"RankingPoints", "GamesPlayed", "GamesWon", "MaxRank"})
        account.SetStatistic(figure, 28888);
    // Level 8 with plenty of cards still leaves an upgrade to buy, which Riches does for one
    // avatar.
    for (AvatarItem* avatar : Player().BaseItemSet->Avatars) {
        account.AddItem(avatar->ItemId(), 2000);
        account.SetItemData(avatar->ItemId(), ItemInstance::levelKey, "8");
    }
    for (BallItem* ball : Player().BaseItemSet->Balls) account.AddItem(ball->ItemId(), 8888);

    account.SetRecord(PlayerDataType::BrickChestData, BrickChestData{500, 0});
    account.SetRecord(PlayerDataType::FreeChestData, FreeChestData{2, now});
    // The last figures differ, so that the row shows chests in more than one state at the same
    // time.
    account.SetRecord(PlayerDataType::ChestSlotsData, std::vector<ChestSlotData>{{0, "Chest_Diamond", 5, now},
                                                                                 {1, "Chest_Platinum", 4, 0},
                                                                                 {2, "Chest_Gold", 3, 1},
                                                                                 {3, "Chest_Bronze", 1, 0}});
    // A copy of the current quest in which just the tasks are replaced: one is done with 5 of 5,
    // the others stand at 2 of 3 and 12888 of 14000.
    DailyQuest quest = *Player().Data->DailyQuest;
    quest.Subquests = {
        {"PlayXTimes", 5, 5}, {"WinXTimesDifferentArenas", 2, 3}, {"CollectCoinsXTimes", 12888, 14000}};
    account.SetRecord(PlayerDataType::DailyQuest, quest);
}

// Taps on until the button to claim shows, at most 60 times 0.3 seconds, which is 18. If it hasn't
// come by then, the Tap at the end throws.
void Walk::OpenChestToItsEnd(const std::string& name) {
    for (int taps = 0; !Sees("Summary/Claim") && taps < 60; ++taps) {
        TapAt({500, 600});
        Pass(0.3);
    }
    Look(name, 1.5);
    Tap("Summary/Claim");
}

// The longest of all names and numbers.
void Walk::Riches() {
    // The menu has to come first, because MakeRich and the ball history need a player who is
    // logged in.
    StartInMenu();
    for (BallItem* ball : Player().BaseItemSet->Balls) Player().Settings->AddToBallHistory(ball->ItemId(), 1);
    ComeBackWith([&](Account& account) { MakeRich(account); });
    ShortUserInfo rival{.DisplayName = longestName, .Trophies = 28888};
    // Seven games with i % 3 - 1 as the result, so -1, 0 and 1 take turns, and with arenas 1 to 5,
    // then 1 and 2 again. They are added to the client's data after the reload, which would have
    // dropped them.
    for (int i = 0; i < 7; ++i)
        Player().Data->GameQueue.push_back(
            {0, 0, MatchResult(i % 3 - 1), Concat("arena_", i % 5 + 1), -12, rival, rival});
    Look("rich-main", 2);
    Visit("Bar/Profile", "rich-profile");
    VisitPopup("Tabs/Duels", "rich-profile-duels");
    Visit("Content/Quest", "rich-quest");
    VisitPopup("Task(Clone)/Exchange", "quest-exchange");
    VisitPopup("Slot Chest Panel(Clone)", "chest-info");
    Visit("Free Chest", "chest-closed", 1.2);
    Visit("Open Chest Popup/Backdrop", "chest-card", 2.2);
    OpenChestToItsEnd("chest-summary");
    Visit("PageBar/Shop", "rich-shop");
    Visit("PageBar/Inventory", "rich-inventory");
    Visit("Avatar Panel(Clone) (felisko)/Card", "rich-avatar");
    Visit("Upgrade Button", "avatar-upgraded", 3);
    ClosePopups();
    PullUp();
    Look("rich-inventory-end", 2);
    Visit("Tabs/Balls", "rich-balls");
    VisitPopup("Ball Panel(Clone) (Ball_Marble)/Card", "rich-ball");
    Tap("PageBar/Main");
    Visit("Content/Duel", "rich-arenas", 4);
    ComeBackWith([&](Account& account) {
        // A start at 0 lies decades back, so the quest's time is long over when the game loads it
        // again. The client's copy serves to build the record, and the reload then replaces it.
        Player().Data->DailyQuest->StartedAtEpoch = 0;
        account.SetRecord(PlayerDataType::DailyQuest, *Player().Data->DailyQuest);
    });
    Look("quest-over", 2);
}

// Raises popups and notices by code, one after another over the menu. Each must be gone before the
// next one comes, or the two would share a screen.
void Walk::Notices() {
    StartInMenu();
    PressKey("Escape");
    LookAtPopup("quit");
    ScreenRequests::onOpenNotEnoughBucks(100);
    LookAtPopup("not-enough-bucks");
    UISpecialOfferPopup::Offer(GlobalManager::SpecialOfferManager()->GetAvailableStarterPackPromotion());
    LookAtPopup("special-offer");
    Show<UIRateUsPopupDM>("rate-us");
    Show<UIFacebookLoginPopupDM>("connect");
    // Each reason serves twice: as the popup's message key and as the name of the screen.
    for (const char* reason : {"LOSTCONNECTION", "WRONGSERVER", "NONEWPLAYERS", "CANTSAVE"}) {
        UILostConnectionPopup::Open("", reason);
        LookAtPopup(reason);
    }
    Show<UIForceGameUpdatePopupDM>("forced-update");
    Visit("PageBar/Shop", "shop-offer");
    Tap("PageBar/Main");
    const LocalizationService& texts = *LocalizationService::Instance();
    Reminders::missed =
        Reminder{.title = texts.Get("TUTORIAL_OPEN_TITLE"), .text = texts.Get("TUTORIAL_OPEN")};
    Look("banner");
    // Taken back at once, or the banner could still stand there when the notices below are looked
    // at.
    Reminders::missed.reset();

    // Waits for the notice to show, looks soon because it leaves by itself, then waits until it is
    // gone. Without that last wait the next call would find the old plate and look at the wrong
    // notice.
    auto tell = [&](const std::string& name, const Untold& grant) {
        Untold::Note(grant);
        PassTo("FloatingText/Plate");
        Look(name, 0.3);
        PassUntil([] { return !Sees("FloatingText/Plate"); }, "the notice to go");
    };
    Grant silverChest{{120, 2, {}}};
    for (const char* id : {"dorrigan", "grumbolt", "Ball_Thundercloud", "PowerUp_DestroyClosestLine"})
        silverChest.Items.push_back({.ItemId = id, .UsesIncrementedBy = 4});
    tell("told-chest", {"CHEST_BRICK_TITLE", "", silverChest});
    tell("told-duel", {"DUEL_WON", longestName, {{8000, 0, {}}, 20, "Chest_Platinum"}});
    tell("told-payback", {"PAYBACK_PAID", "", {{2000, 0, {}}}});
    tell("told-mission", {"MISSION_CUT_SHORT", "", {}});
    for (const char* reason : {"DUEL_REFUSED", "DUEL_STAKES_CHANGED", "DUEL_INTERRUPTED"})
        tell(reason, {reason});
}

// Fills the server with other players, then shows the popups and lists in which they appear.
void Walk::Friends() {
    using namespace Challenges;
    StartInMenu();
    // The player himself, logged in a second time by his device, so that Befriend can act for both
    // sides.
    TestPlayer own(*_server, Player().DeviceId);
    std::vector<TestPlayer> others;
    for (const char* name : {friendsName, longestName, "Casimir", "Dot", "Eleanor", "Fitz", "Gus", "Hanna"}) {
        TestPlayer& other = others.emplace_back(Stranger(name));
        // The size already counts the newcomer, so the first four become friends and the other
        // four stay strangers.
        if (others.size() <= 4) Befriend(*_server, own, other);
        _server->WithAccount(other.id, [&](Account& account) {
            // Gives 48000, 24000, 16000, 12000, 9600, 8000, 6857 and 6000 points, so that no two
            // share a place.
            CountForLeaderboards(account, 48000 / int(others.size()), _server->Now());
        });
    }
    // Lives until the chapter ends and keeps the first friend online. The second stays offline,
    // hence near and away below.
    Chatter online(*_server, others[0]);
    ComeBackWith([&](Account& account) {
        // 11500 lies between the fourth and the fifth of the others. He is in the middle of the
        // full list, and last among his friends, who have 12000 or more.
        CountForLeaderboards(account, 11500, _server->Now());
        account.AddItem("Ball_Moonstone", 8888);
    });
    Look("friend-online", 2);
    // One press closes one popup. The check before each press matters, as Escape over the bare
    // menu asks whether to quit. Nine tries keep a popup that won't close from holding up the walk
    // forever.
    for (int tries = 0; tries < 9 && UIPopupGroup::IsPopupOpen(); ++tries) PressKey("Escape"), Pass(0.8);

    // Closes the popup by its own button, so each notice also shows that it can be dismissed.
    auto notice = [&](const std::string& name, std::shared_ptr<PopUpData> item) {
        UIArenaChallengePopUp::ShowPopup(item, true, true);
        Look(name);
        Tap("ChallengePopup/Window/Close");
        Pass(0.5);
    };
    // These refer into the list, so nobody may be added to it from here on.
    const std::string &near = others[0].id, &away = others[1].id;
    // The account got 8888 of these just before the reload, so the popups have a long count to
    // show.
    Player().BaseItemSet->GetBallItem("Ball_Moonstone")->Select();
    notice("challenge", std::make_shared<ChallengeReceivedPopUpData>(near, "arena_1"));
    notice("challenge-accepted", std::make_shared<ChallengeAcceptedPopUpData>(near, "arena_4"));
    notice("challenge-missed", std::make_shared<PreviouslyChallengedPopUpData>(away, "arena_1"));
    notice("challenge-declined", std::make_shared<CantPlayPopUpData>(away));
    notice("challenge-version", std::make_shared<WrongVersionChallenge>(away, true));
    // The popup below is given no more than an id, so the invitation with its name goes into the
    // profile first.
    Player().Data->FriendInvitesReceived = {{away, friendsName}};
    notice("friend-invites", std::make_shared<FriendInvitePopUpData>(away));
    notice("friend-accepts", std::make_shared<FriendInviteAcceptPopUpData>(away));
    // Both are among the four who were not befriended, so the community page has recent opponents
    // beside the friends.
    Player().Data->GameQueue = {{.OpponentInfo = {others[4].id, "Eleanor"}},
                                {.OpponentInfo = {others[5].id, "Fitz"}}};
    FriendsManager::Instance()->OnCancelInviteMessage(others[4].id);
    Pass(1);
    for (int tries = 0; tries < 9 && UIPopupGroup::IsPopupOpen(); ++tries) PressKey("Escape"), Pass(0.8);
    Visit("PageBar/Community", "community-friends");
    Visit("Challenge", "arenas-for-challenge", 1.5);
    Tap("Bar/Return");
    Pass(1);
    Visit("PageBar/Leaderboards", "leaderboards-filled");
    Visit("Tabs/Friends", "leaderboards-friends");
}

// The player's own mark and the duel's result are kept in two places, and both must agree before
// the duel ends. Returns when the button for a rematch is there, so that callers can go straight
// on.
void Walk::EndDuel(MatchResult result) {
    Duel()->LocalPlayerController()->Info->SetIsWinner(result == MatchResult::Win);
    Duel()->PvpGameInfo()->LocalPlayerMatchResult = result;
    Duel()->EndGame();
    PassTo("Results/Rematch");
}

// Asks for more than the handler's readiness: Shoot pulls the knob, so the knob must be free to
// touch as well.
bool Walk::CanShoot() {
    PlayerController* player = Duel() ? Duel()->LocalPlayerController() : nullptr;
    return player && player->HasTurn() && player->shootHandler->Status() == ShootState::CanShoot &&
           CanTap("Slider/Area/Knob");
}

// By the slider, if it is the player's turn.
void Walk::Shoot(float pull) {
    // Tutorial calls this at each of its steps without asking whose turn it is, and counts on a
    // quiet return.
    if (!CanShoot()) return;
    Pass(0.5);
    Vector2 knob = PlaceOf(Find("Slider/Area/Knob"));
    // A pull of 45 moves the knob 45 pixels to the right, one of -70 moves it 70 to the left.
    Drag(knob, knob + Vector2{pull, 0});
}

void Walk::Duels() {
    // The short way into a duel, for the second one. The first is walked step by step, to look at
    // the search and at the opponent.
    auto begin = [] {
        Tap("Arena Panel(Clone) (0)/Body");
        PassTo("Match/Player");
        Pass(1.5);
    };
    StartInMenu();
    Visit("Content/Duel", "arenas", 1.5);
    Tap("Arena Panel(Clone) (0)/Body");
    PassTo("Search/Stage/Title");
    Look("search", 1.5);
    PassUntil([] { return !Sees("QuitSearch"); }, "an opponent");
    Look("versus", 1.8);
    PassTo("Match/Player");
    Look("duel-begins", 3);
    // The opponent has his turn between two shots, so each shot waits until the player may shoot
    // again.
    for (float pull : {45, -70, 90}) {
        PassUntil(CanShoot, "a turn");
        Shoot(pull);
        Pass(0.6);
    }
    Look("duel", 0.1);
    Hold("Player/Skill", "duel-skill");
    Visit("Match/Chat/Open", "duel-chat");
    Visit("Faces/EMOTE_COOL", "duel-says");
    VisitPopup("Match/Settings", "duel-surrender");
    // No connection is cut. The events are raised by hand, in the order in which a lost and a
    // regained one would raise them, and the last clears the notice about the opponent before the
    // duel ends.
    GameplayStateReconnect::onDisconnected();
    Pass(0.5);
    GameplayStateReconnect::onDisconnectedTimer(12);
    Look("reconnect");
    GameplayStateReconnect::onOpponentDisconnected();
    Pass(0.8);
    GameplayStateReconnect::onOpponentDisconnectedTimer(12);
    Look("reconnect-opponent");
    GameplayStateReconnect::onOpponentReconnected();
    EndDuel(MatchResult::Win);
    Look("victory");
    Visit("Results/Rematch", "rematch");
    Tap("BallChooser/Use");
    PassTo("Match/Player");
    Pass(1.5);
    // Fills all four slots on the server while the duel still runs, so that the win finds no room
    // for its chest.
    _server->WithAccount(Player().PlayFabId, [](Account& account) {
        std::vector<ChestSlotData> row;
        for (int slot = 0; slot < 4; ++slot) row.push_back({slot, "Chest_Gold", 1, 0});
        account.SetRecord(PlayerDataType::ChestSlotsData, row);
    });
    EndDuel(MatchResult::Win);
    Look("victory-without-chest");
    Tap("Results/Rematch");
    Tap("BallChooser/Use");
    // The rematch has to be loaded by now but must not have begun, as CancelStart is meant for a
    // duel that is about to start.
    Pass(2.5);
    Duel()->CancelStart();
    NetworkGameController::onSecondPlayerQuit();
    Look("rematch-taken-back", 0.8);
    Tap("Results/Continue");
    WaitForMenu();
    ClosePopups();

    Tap("Content/Duel");
    Pass(0.6);
    begin();
    // With no coins the rematch can't be paid for, and the first popup says so. The bucks go to
    // zero afterwards, which leads the same button to the second popup.
    Player().Inventory->SetSoftCurrency(0);
    EndDuel(MatchResult::Lose);
    Look("defeat");
    VisitPopup("Results/Rematch", "out-of-coins");
    Player().Inventory->SetHardCurrency(0);
    VisitPopup("Results/Rematch", "out-of-bucks");
    Tap("QuitResults");
    WaitForMenu();
    Look("payback");
    Visit("Payback/Window/Content/Claim", "advert", 2);
}

// Enters level 1 but plays the given waves, with one shot straight up. The waves decide how it
// ends: a brick over the launcher is hit and the mission won, one far to the side is missed and
// the mission lost.
void Walk::PlayMission(std::vector<LevelWaveData> waves) {
    MissionDriver::Enter(1, std::make_shared<LevelData>(LevelData{std::move(waves), 5, {0, 10, 9000}}));
    Tap("Boosters/Window/Content/Play");
    WaitUntil(MissionDriver::CanShoot, "the shot");
    MissionDriver::Player()->shootHandler->MakeLocalShoot(0);
    PassUntil([] { return UIPopupGroup::IsPopupOpen(); }, "the mission's end");
}

void Walk::Missions() {
    // Waits for both signs, since the mission can be gone while the game is still changing its
    // state. The two seconds let the map's own popups open, so that they can be closed here.
    auto leaveBy = [](std::string_view button) {
        Tap(button);
        PassUntil([] { return !MissionDriver::Mission() && !GameStateManager::IsChanging(); }, "the map");
        Pass(2);
        ClosePopups();
    };
    StartInMenu();
    ComeBackWith([](Account& account) {
        Campaign::Progress progress;
        // Odd levels get 2 stars and even ones 3: 2 + 3 + 2 + 3 + 2 + 3 = 15, which the statistic
        // below must match. Level 7 is then the next one to play.
        for (int level = 1; level <= 6; ++level)
            progress[Resources::FindAsset<PVEData>("PVEData")->GetLevelIdByLevel(level)].StarAmount =
                3 - level % 2;
        account.SetRecord(PlayerDataType::PVEProgressStatus, progress);
        account.SetStatistic(PlayerStatisticName::MissionStars, 15);
        // One of each, for the three slots that are tapped before level 7 starts.
        for (const char* booster : {"Lasers", "Bombs", "Beams"})
            account.AddItem(Concat("Booster_Create", booster), 1);
    });
    Visit("Content/Missions", "map", 2);
    ClosePopups();
    VisitPopup("PowerUps/PowerUp_StepBack", "power-ups");
    VisitPopup("Level 7/Button", "mission-start");
    VisitPopup("Level 6/Button", "mission-again");
    MissionDriver::Enter(7);
    for (const char* slot : {"Slots/1/Booster", "Slots/2/Booster", "Slots/3/Booster"}) Tap(slot);
    Look("boosters");
    Tap("Boosters/Window/Content/Play");
    WaitUntil(MissionDriver::CanShoot, "the shot");
    MissionDriver::Player()->shootHandler->MakeLocalShoot(25);
    Look("mission", 1.2);
    // The first shot must have run its course before the power-up is held.
    PassUntil(MissionDriver::CanShoot, "the next shot");
    Hold("Buttons/PowerUp_StepBack", "mission-power-up");
    // Changed in the client alone, in the middle of the mission, so that the challenge over it
    // shows its longest figures. A reload would undo it.
    BallItem& ball = *Player().BaseItemSet->GetBallItem("Ball_Moonstone");
    Player().Inventory->AddBalls(ball, 8888);
    ball.Select();
    Player().Inventory->SetSoftCurrency(sevenDigits);
    // There is no such player on the server, so the id is empty and the name is given outright.
    auto yes = std::make_shared<Challenges::ChallengeAcceptedPopUpData>("", "arena_4");
    yes->OverrideName = longestName;
    UIArenaChallengePopUp::ShowPopup(yes, true, true);
    Look("challenge-in-mission");
    Tap("ChallengePopup/Window/Close");
    Pass(0.5);
    Visit("Mission/Pause", "mission-pause");
    leaveBy("Ways/Leave");

    PlayMission({{{{ObjectType::Brick, 0, 11, 9}}}});  // the launcher stands under column 4
    Look("mission-failed", 1.5);
    leaveBy("Failed/Window/Content/Leave");
    PlayMission({{{{ObjectType::Brick, 4, 1, 1}}}});
    Look("mission-complete", 3);
    // No button leads out of the finished mission here: the reload does.
    ComeBackWith([&](Account& account) {
        // Adding the balance's own negative brings it to 0, whatever it was: 5 - 5 = 0.
        account.AddBalance("LC", -account.Balance("LC"));
        account.SetRecord(PlayerDataType::LifeCurrencyData, LifeCurrencyData{_server->Now()});
    });
    Tap("Content/Missions");
    Pass(1);
    VisitPopup("Level 7/Button", "buy-lives");
}

// Plays the first duel by its lessons, with a look at each new line, then wins it outright and
// follows the tour of the menu. The listener lives as long as the counters that its handler refers
// to.
void Walk::Tutorial() {
    using enum TutorialStep;
    TutorialController::isSkipped = false;
    Referable listener;
    int said = 0, heard = 0;
    TutorialEvents::onSay.Add(&listener, [&](const TutorialEvents::Line&) { ++said; });
    Launch();
    WaitForStartUp();
    Tap("Buttons/Guest");
    for (int step = 0; !TutorialController::StepCompleted(player_turn_5); ++step) {
        // 2000 steps of at least 0.2 seconds are more than six minutes of the game's time, after
        // which the lessons are stuck.
        if (step > 2000) throw std::runtime_error("The first duel doesn't get on");
        Pass(0.2);
        // The exchange returns the old count and stores the new one. With heard at 3 and said at 4
        // it looks once, as tutorial-04, and not again until another line comes. Of several lines
        // within one step just the last is looked at. The leading zero keeps the names in order.
        if (std::exchange(heard, said) != said) Look(Concat("tutorial-", said < 10 ? "0" : "", said), 0.7);
        if (Sees("Skill/Hand")) Tap("Player/Skill");
        Shoot(step % 2 ? 45 : -60);
    }
    // The lessons are done by now, so the rest of the duel is decided and not played.
    Duel()->EndWith(MatchResult::Win);
    PassTo("Results/Continue");
    Look("tutorial-won");
    Tap("Results/Continue");
    WaitUntil([] { return !Duel(); }, "the duel to go");
    // No frame passes before this look, or the loading screen might be gone.
    Look("loading", 0);
    WaitForMenu();
    ClosePopups();
    ChestLessons();
    for (const std::string stop : {"Champion", "Chests", "Duels", "Map", "Bar"}) {
        Lesson("Tour/" + stop, "tour-" + stop);
        // Each stop waits for a tap before the tour goes on. TapAt presses there without first
        // asking whether the frame can be tapped.
        TapAt(PlaceOf(Find("Tour/" + stop + "/Frame")));
    }
}

// The other lessons, for him who has quit on the results of his first duel.
void Walk::UpgradeLessons() {
    // Both flags are global and outlive the app, so an earlier walk in the same program may have
    // left them set.
    TutorialController::isSkipped = TutorialEvents::TutorialPhaseEnded = false;
    Launch();
    WaitForStartUp();
    Tap("Buttons/Guest");
    PassUntil([] { return TutorialController::StepCompleted(TutorialStep::match_start); }, "the first duel");
    Pass(2);
    Duel()->EndWith(MatchResult::Win);
    PassUntil([] { return TutorialController::StepCompleted(TutorialStep::win_screen); }, "the results");
    // The progress must be on the server before the app stops, or the next start would begin with
    // the first duel again.
    Pass(0.2);  // what was sent arrives
    App::Stop();
    StartApp();
    StartInMenu();
    ClosePopups();
    ChestLessons();
    // Each tap on a frame leads to where the next goal is shown, so the order is fixed.
    for (const std::string goal : {"inventory", "avatar", "upgrade", "arenas", "duel"}) {
        Lesson("To " + goal, goal);
        Tap("To " + goal + "/Frame");
    }
}

// Shared by both tutorial chapters. Begins in the menu with no popup open and a chest in a slot,
// and ends when its cards are claimed.
void Walk::ChestLessons() {
    Lesson("Unlock chest/Hint", "chest");
    Tap("Slot Chest Panel(Clone)");
    Lesson("Start chest/Hint", "unlock");
    Tap("Start Opening Button");
    Lesson("Open chest/Wait", "wait");
    // The chest opens in its own time between these two hints, and the lesson waits up to a minute
    // for the second.
    Lesson("Open chest/Tap", "open");
    Tap("Slot Chest Panel(Clone)");
    OpenChestToItsEnd("lesson-cards");
}

// The order here is the one that Chapters gives. The names are literals, so the views it returns
// stay valid. They must differ, since Go runs each entry that matches.
const std::pair<std::string_view, void (Walk::*)()> chapters[] = {
    {"start", &Walk::Start},       {"pages", &Walk::Pages},       {"riches", &Walk::Riches},
    {"notices", &Walk::Notices},   {"friends", &Walk::Friends},   {"duels", &Walk::Duels},
    {"missions", &Walk::Missions}, {"tutorial", &Walk::Tutorial}, {"upgrade", &Walk::UpgradeLessons}};

}  // namespace

std::vector<std::string_view> ScreenWalk::Chapters() {
    std::vector<std::string_view> names;
    for (const auto& chapter : chapters) names.push_back(chapter.first);
    return names;
}

// A name that is not in the table does nothing. The walk is a temporary, so the app is stopped as
// soon as the chapter returns or throws, before anything else can start one.
void ScreenWalk::Go(std::string_view chapter) const {
    for (auto [name, way] : chapters)
        if (name == chapter) (Walk(*this).*way)();
}
