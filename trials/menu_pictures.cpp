// Walks through the menus in a window, as a new player and as one who owns everything, and photographs every
// page and popup, to be looked at as sheets (`montage`):
//
//     trial_menu_pictures FOLDER WIDTH HEIGHT LANGUAGE
#include <cstdio>
#include <filesystem>
#include "core/game_state_manager.h"
#include "core/global_manager.h"
#include "engine/app/app.h"
#include "engine/app/input.h"
#include "engine/draw/drawing.h"
#include "profile/items/base_item_set.h"
#include "profile/screen_requests.h"
#include "profile/shop/promotions_data.h"
#include "profile/user_profile.h"
#include "profile/user_profile_data.h"
#include "profile/user_profile_settings.h"
#include "protocol/player/record_keys.h"
#include "screens/shop/special_offer_popup.h"
#include "server/storage/database.h"
#include "testing/game_driver.h"
#include "testing/test_server.h"
#include "ui/localization/localization_service.h"

namespace {
// Sixteen wide letters of three alphabets, to show where a name does not fit and whether the font
// has them.
constexpr const char* longestName = "WWWWWWЖЖЖЖЖΩΩΩΩΩ";
constexpr int sevenDigits = 8888888;

std::string prefix;  // of the pictures' paths
// Not reset between the two walks. Counting from 100 keeps three digits in the names, so that they
// sort in the order taken.
int pictures = 0;

// Long frames, since drawing is slow without a graphics card.
void Settle(int frames = 4) {
    while (frames-- > 0) App::Frame(0.25);
}

// Four frames of 0.25 are one second of the game's time, in which what was tapped can open and
// come to rest.
void Photograph(int frames = 4) {
    Settle(frames);
    Drawing::SaveScreenshot(Concat(prefix, "-", 100 + pictures++, ".png"));
}

void Visit(std::string_view button, int frames = 4) {
    GameDriver::Tap(button);
    Photograph(frames);
}

void ClosePopups() {
    UIPopupGroup::CloseAll();
    Settle(2);
}

void VisitPopup(std::string_view button) { Visit(button), ClosePopups(); }

void PullUp() {
    Vector2 screen{float(Input::ScreenWidth()), float(Input::ScreenHeight())};
    // Given as parts of the screen, so that the drag grows with the window: at a height of 1000 it
    // goes from 250 to 800.
    GameDriver::Drag(screen * Vector2{0.5f, 0.25f}, screen * Vector2{0.5f, 0.8f}, 0.1);
    Photograph(8);
}

// Changes only the loaded profile, not the server's account, so it must come after the reload in
// main.
void AddDuels() {
    ShortUserInfo rival{.DisplayName = longestName, .Trophies = 28888};
    // Seven duels run through the results -1, 0 and 1 in turn and through the arenas 1 to 5, then
    // 1 and 2 again.
    for (int i = 0; i < 7; ++i)
        UserProfile::Current()->Data->GameQueue.push_back(
            {0, 0, MatchResult(i % 3 - 1), Concat("arena_", i % 5 + 1), -12, rival, rival});
}

void Show(const std::function<void()>& open) {
    open();
    Photograph();
    ClosePopups();
}

// The order matters: a tap needs the page or tab that the ones before it have opened, and Visit
// leaves it open for the next.
void Walk(bool isRich) {
    if (isRich) AddDuels();
    Photograph();
    VisitPopup("Bar/Settings");
    Visit("Bar/Profile");
    Visit("Tabs/Duels");
    VisitPopup("Header/Rename");
    VisitPopup("Content/Quest");
    if (isRich) {
        VisitPopup("Slot Chest Panel(Clone)");
        Visit("Free Chest");
        Visit("Open Chest Popup/Backdrop", 9);
        // The number of taps is not fixed here, so the popup is tapped until the summary shows.
        while (!GameDriver::Sees("Summary"))
            GameDriver::TapAt(GameDriver::PlaceOf(GameDriver::Find("Open Chest Popup")));
        Photograph(6);
        ClosePopups();
    } else {
        Show([] { GameDriver::PressKey("Escape"); });
        Show([] { ScreenRequests::onOpenNotEnoughBucks(100); });
        Show([] {
            UISpecialOfferPopup::Offer(
                GlobalManager::SpecialOfferManager()->GetAvailableStarterPackPromotion());
        });
    }
    Visit("PageBar/Shop");
    VisitPopup("Chest_Diamond/Card");
    Visit("Bar/Coins");
    VisitPopup("SCPack_2/Card");
    Visit("PageBar/Inventory");
    Visit("Avatar Panel(Clone) (felisko)/Card");
    if (isRich) Visit("Upgrade Button", 12);
    ClosePopups();
    if (isRich) PullUp();
    Visit("Tabs/Balls");
    VisitPopup(isRich ? "Ball Panel(Clone) (Ball_Marble)/Card" : "Ball Panel(Clone) (Ball_White)/Card");
    // The last two pages are photographed only for the new player.
    if (isRich) return;
    Visit("PageBar/Community");
    Visit("PageBar/Leaderboards");
}

// Writes to the server's account, and the game shows it after the next reload. The items and the
// quest are taken from the loaded profile, so one must be loaded.
void MakeRich(Account& account, UnixTime now) {
    const UserProfile& player = *UserProfile::Current();
    account.Db().Run("UPDATE accounts SET display_name = ? WHERE row = ?", longestName, account.Row());
    for (const char* currency : {"SC", "HC"}) account.AddBalance(currency, sevenDigits);
    for (const char* figure : {"SoftCurrencyWon", "BricksDestroyed"})
        account.SetStatistic(figure, sevenDigits);
    for (const char* figure : {"RankingPoints", "GamesPlayed", "GamesWon", "MaxRank"})
        account.SetStatistic(figure, 28888);
    for (AvatarItem* avatar : player.BaseItemSet->Avatars) {
        account.AddItem(avatar->ItemId(), 2000);
        account.SetItemData(avatar->ItemId(), ItemInstance::levelKey, "8");
    }
    for (BallItem* ball : player.BaseItemSet->Balls) account.AddItem(ball->ItemId(), 8888);

    account.SetRecord(PlayerDataType::BrickChestData, BrickChestData{500, 0});
    account.SetRecord(PlayerDataType::FreeChestData, FreeChestData{2, now});
    account.SetRecord(PlayerDataType::ChestSlotsData, std::vector<ChestSlotData>{{0, "Chest_Diamond", 5, now},
                                                                                 {1, "Chest_Platinum", 4, 0},
                                                                                 {2, "Chest_Gold", 3, 1},
                                                                                 {3, "Chest_Bronze", 1, 0}});
    // A copy, so the loaded profile is not the one changed. Only the first subquest is made
    // complete; the others keep their progress.
    DailyQuest quest = *player.Data->DailyQuest;
    quest.Subquests[0].Progress = quest.Subquests[0].Target;
    account.SetRecord(PlayerDataType::DailyQuest, quest);
}
}  // namespace

int main(int count, char** arguments) {
    if (count != 5) return std::puts("trial_menu_pictures FOLDER WIDTH HEIGHT LANGUAGE"), 2;
    // With the arguments out 800 600 de, the first picture is out/800x600-de-new-100.png and the
    // data folder is out/800x600-de-data.
    const std::string run = Concat(arguments[1], "/", arguments[2], "x", arguments[3], "-", arguments[4]);
    App::Options options;
    // Each size and language has its own folder, so that a run does not meet the settings of
    // another.
    options.dataFolder = run + "-data";
    options.width = std::atoi(arguments[2]), options.height = std::atoi(arguments[3]);
    App::Start(options);
    TestServer server;
    server.ServeGame();
    GameDriver::Launch();
    Input::SetScreen(options.width, options.height);
    GameDriver::WaitForMenu();
    // Set once the menu is there; the reload at the head of the loop comes after it, so both walks
    // are in this language.
    LocalizationService::Instance()->SetLanguage(std::string_view(arguments[4]));

    // The new player must come first, because it is the same account that is then made rich.
    for (bool isRich : {false, true}) {
        GameStateManager::ReloadGame();
        GameDriver::WaitForMenu();
        prefix = run + (isRich ? "-rich" : "-new");
        Walk(isRich);
        if (isRich) break;
        UserProfile& player = *UserProfile::Current();
        for (BallItem* ball : player.BaseItemSet->Balls) player.Settings->AddToBallHistory(ball->ItemId(), 1);
        Settle();
        // The time is the server's own, so that the chest times fit the clock it reckons with.
        server.WithAccount(player.PlayFabId, [&](Account& account) { MakeRich(account, server.Now()); });
    }
    App::Stop();
    std::filesystem::remove_all(options.dataFolder);
    return ErrorCount() > 0;
}
