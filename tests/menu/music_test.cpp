// The menu's music gives way to a duel and to a chest that opens, and to nothing else.
#include "core/sound/sound_manager.h"
#include "protocol/player/record_keys.h"
#include "testing/menu_driver.h"
#include "testing/mission_driver.h"
#include "tests/results/around_duels_test.h"

namespace {
// Adds a watcher to the duel and menu helpers. It samples the music from the end of SetUp on, so a
// short gap in the middle of a test is counted even if the music plays again when the test looks.
class Music : public AroundDuels, public MenuDriver {
protected:
    int breaks = 0;  // how often it fell silent or began anew

    void SetUp() override {
        // The base has to be set up before StartWith, and listening starts last, so that the
        // silence before the menu is not counted.
        AroundDuels::SetUp();
        StartWith([&](Account& account) {
            account.SetRecord(PlayerDataType::FreeChestData, FreeChestData{2, server->Now()});
        });
        Listen();
    }
    static AudioSource& Loop() { return *SoundManager::Instance()->LoopAudioSource(); }
    // The clip is read only after IsPlaying has held, so the order of these conditions matters.
    static bool IsHeard() {
        return Loop().IsPlaying() && Loop().clip->name == "menu_music" && Loop().loop && !Loop().mute &&
               Loop().volume > 0 && !Audio::IsPaused();
    }
    // Posts itself again at each run. The chain ends once the captured reference to listener no
    // longer holds, before anything of this object is touched.
    void Listen() {
        App::Post([this, isRunning = Ref(&listener)] {
            if (isRunning) Listen();
        });
        // Silence counts as -1, below any real position. Going from 12 to -1 is thus one break,
        // staying silent adds none, and starting again from -1 to 0 is no break either.
        const float position = IsHeard() ? Loop().PlayPosition() : -1;
        // A clip that loops also jumps back, as from 29.9 to 0.1 when it is 30 seconds long. Such
        // a jump from the last 0.2 seconds is let pass, but falling silent there is not.
        const bool wasAtItsEnd = IsHeard() && _position > Loop().clip->length - 0.2f;
        if (position < _position && !wasAtItsEnd) ++breaks;
        _position = position;
    }

private:
    float _position = -1;
};

TEST_F(Music, PlaysOnThroughPagesAnAdvertAMissionAndAReload) {
    for (const char* page : {"Shop", "Inventory", "Community", "Leaderboards", "Main"}) GoTo(page);
    MissionDriver::Offer(1);
    Tap("Buttons/WatchAd");
    Skip(5.5);
    Tap("Advert/Close");
    Tap("Boosters/Window/Content/Play");
    WaitUntil(MissionDriver::CanShoot, "the first shot", 30);
    Tap("Pause");
    Tap("Ways/Leave");
    WaitForMenu();
    Reload();
    EXPECT_TRUE(IsHeard());
    // Catches what the line above cannot: a gap or a fresh start anywhere on the way.
    EXPECT_EQ(breaks, 0);
}

TEST_F(Music, RestsWhileTheWindowIsHiddenAndGoesOnFromThere) {
    Wait(1);
    const float position = Loop().PlayPosition();
    App::SetPaused(true);
    Wait(2);
    EXPECT_FALSE(IsHeard());
    App::SetPaused(false);
    Wait(0.1);
    EXPECT_TRUE(IsHeard());
    // The two hidden seconds do not count. The music stands where it was, plus the tenth of a
    // second since.
    EXPECT_NEAR(Loop().PlayPosition(), position + 0.1, 0.05);
}

TEST_F(Music, ComesBackAfterADuelAndAChest) {
    BeginDuel();
    EndDuel(MatchResult::Win);
    SkipTo("Results/Rematch");
    Tap("QuitResults");
    WaitForMenu();
    EXPECT_TRUE(IsHeard());
    WaveAwayOffers();
    Tap("Free Chest");
    EmptyChest();
    Wait(1);
    EXPECT_TRUE(IsHeard());
    // One break for the duel and one for the chest. Coming back is not counted.
    EXPECT_EQ(breaks, 2);
}

// Without a server the title stays for long.
TEST_F(Music, ComesBackWithTheTitleWhateverAReloadCutsOff) {
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"a hopping chest", [] { Tap("Free Chest"), WaitFor("Tap to open!"); }},
        {"a search", [] { SearchDuel(), WaitFor("QuitSearch"); }},
        {"a duel", [this] { BeginDuel(); }}};
    // Each round cuts off something that has silenced the music, then listens while the title is
    // still loading, before the menu could have started it.
    for (const auto& [what, begin] : cases) {
        begin();
        EXPECT_FALSE(IsHeard()) << what;
        server->Delay("", 0.3);
        GameStateManager::ReloadGame();
        WaitFor("Hud/Loading");
        Wait(0.1);
        EXPECT_TRUE(IsHeard()) << what;
        // Takes the delay away again, so that the menu and the next case start at normal speed.
        server->Mend();
        WaitForMenu();
        WaveAwayOffers();
    }
}
}  // namespace
