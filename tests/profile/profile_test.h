/*
 * Gives profile tests a running game with a player, and the small steps they are built from:
 * change the account, reload, move the clock, wait for answers. The account on the server and the
 * profile in the client are separate states, so a change to the first shows in the second only
 * after the client loads it.
 */
#pragma once
#include <gmock/gmock.h>
#include "config/init_data.h"
#include "engine/scenes/resources.h"
#include "profile/items/base_item_set.h"
#include "profile/user_profile.h"
#include "profile/user_profile_data.h"
#include "profile/user_profile_inventory.h"
#include "profile/user_profile_settings.h"
#include "profile/user_profile_statistics.h"
#include "testing/game_test.h"

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

// Remembers what it is told, and takes it or not.
struct RecordingGamesService : GamesService {
    std::vector<std::string> reports;
    bool takes = true;

    void Authenticate(std::function<void(bool)>) override {}
    bool IsAuthenticated() const override { return true; }
    std::string UserId() const override { return "user"; }
    std::string UserName() const override { return "User"; }
    void ShowAchievements() override {}
    // The progress value is dropped and only the id is kept. The answer is called before this
    // returns; set takes to false to have reports refused.
    void ReportProgress(const std::string& id, double, std::function<void(bool)> answer) override {
        reports.push_back(id);
        answer(takes);
    }
};

// A new player whose game has started up, and stays on the login screen: no menu acts for him.
class ProfileTest : public GameTest {
protected:
    UserProfile* profile = nullptr;
    Referable listener;

    // The profile is read only after start-up has finished. It is fetched once, and LoadAgain does
    // not fetch it again.
    void SetUp() override {
        GameTest::SetUp();
        Launch();
        WaitForStartUp();
        profile = UserProfile::Current();
        Settle();
    }

    // One frame runs first, so that requests started in that frame are already pending when the
    // wait begins.
    void Settle() {
        Frames(1);
        WaitUntil([] { return BackendClient::PendingCount() == 0; }, "the answers");
    }
    void LoadAgain() {
        GameStateManager::ReloadGame();
        WaitForStartUp();
        Settle();
    }
    // The change is made on the server, and the reload then brings it to the client.
    void Given(const std::function<void(Account&)>& change) {
        server->WithAccount(profile->PlayFabId, change);
        LoadAgain();
    }
    void Pass(TimeSpan time) {
        DateTime::SetClock(DateTime::UtcNow() + time, {});
        Frames(1);
    }

    UserProfileInventory& Inventory() { return *profile->Inventory; }
    int Coins() { return Inventory().SoftCurrency(); }
    int Bucks() { return Inventory().HardCurrency(); }
    // A wrong T throws std::bad_cast, since the cast is to a reference, so a test names the item's
    // real class or a base of it.
    template <class T = BaseItem>
    T& Item(std::string_view id) {
        return dynamic_cast<T&>(*profile->BaseItemSet->ItemDictionary.at(std::string(id)));
    }
    static InitData& Config() { return *Resources::FindAsset<InitData>("InitData"); }
    static bool SeesLostConnection() { return Sees("LostConnectionPopup"); }
};
