// Every moment at which a new player may close the game.
#include <filesystem>
#include "config/arena_set.h"
#include "engine/app/prefs.h"
#include "engine/ui/rect_transform.h"
#include "protocol/player/record_keys.h"
#include "screens/tutorial/tutorial_hint.h"
#include "tests/tutorial/tutorial_test.h"
#include "ui/framework/ui_popup.h"

namespace {
// Plays the whole tutorial, then again from each moment at which it may have been left, then from those of
// that second try, and so on, until nothing new comes up. Such a moment lies between any two messages.
class Stops : public NewPlayerTest {
protected:
    struct Stop {
        bool hasPlayedFirstDuel;
        std::string steps;  // after that duel
        std::string chest;
        std::string serverFolder;  // a copy
    };
    std::vector<Stop> stops;

    Stop LookAtBooks() {
        Stop stop;
        server->WithAccount(UserProfile::Current()->PlayFabId, [&](const Account& account) {
            std::map<std::string, std::string> settings = account.UserData();
            std::string steps = settings["FTUETutorialState"];
            stop.hasPlayedFirstDuel = settings["PVPTutorialState"] == "1";
            stop.steps = steps.substr(std::min(steps.size(), size_t(continue_click)));
            auto slots = account.Record<std::vector<ChestSlotData>>(PlayerDataType::ChestSlotsData);
            if (slots && !slots->empty())
                stop.chest = (*slots)[0].ChestId + ((*slots)[0].StartedOpeningAt ? " opening" : "");
        });
        return stop;
    }

    void NoteStop() {
        server->Step();  // all that was sent before has arrived
        Stop stop = LookAtBooks();
        for (const Stop& known : stops)
            if (std::tie(known.hasPlayedFirstDuel, known.steps, known.chest) ==
                std::tie(stop.hasPlayedFirstDuel, stop.steps, stop.chest))
                return;
        stop.serverFolder = folder / Concat("stop", stops.size());
        std::filesystem::copy(server->options.dataFolder, stop.serverFolder);
        stops.push_back(stop);
    }

    void ComeBackTo(const std::string& serverFolder) {
        server->chooseFault = nullptr;
        // The duel that he leaves now isn't in those older books.
        Prefs::Delete(Concat("MatchReports_", BackendClient::ServerKey(), "_", BackendClient::AccountId()));
        server->options.dataFolder = serverFolder;
        server->Restart();
        Relaunch();
        server->chooseFault = [this](const std::string&) {
            if (UserProfile::IsLoggedIn) NoteStop();
            return std::optional<Fault>();
        };
    }

    static bool IsInRealDuel() {
        return Duel() && Duel()->IsRunning() && Duel()->PvpGameInfo()->Arena->Id() != "arena_tutorial";
    }

    // As one who taps only what he is shown, and plays when nothing is.
    static void GoOn() {
        if (Duel()) {
            if (Duel()->IsRunning() && !IsInRealDuel()) Duel()->EndWith(MatchResult::Win);
            if (CanTap("Continue")) Tap("Continue");
            return Wait(1);
        }
        for (TutorialHint* hint : Scenes::FindAll<TutorialHint>())
            if (Object* frame = hint->object->FindChild("Frame"); frame->IsActive())
                return TapAt(PlaceOf(frame));
        for (const char* button : {"Buttons/Guest", "Claim", "Arena Panel(Clone) (0)", "Content/Duel"})
            if (CanTap(button)) return Tap(button);
        TapAt({500, 600});  // an open chest
    }

    void ReachRealDuel(bool hasPlayedFirstDuel) {
        for (int taps = 0; !IsInRealDuel(); ++taps) {
            ASSERT_LT(taps, 500);
            ASSERT_FALSE(hasPlayedFirstDuel && Duel() && Duel()->IsRunning()) << "the first duel comes again";
            GoOn();
            Wait(0.2);
        }
        EXPECT_TRUE(IsDone(chest_opening_screen));
    }
};

TEST_F(Stops, AlwaysLeaveAWayToTheChestAndARealDuel) {
    ComeBackTo(folder / "server");
    ReachRealDuel(false);
    for (size_t next = 0; next < stops.size() && !HasFailure(); ++next) {
        const Stop stop = stops[next];
        SCOPED_TRACE(Concat("stopped after the steps ", stop.steps, ", with the chest ", stop.chest));
        ComeBackTo(stop.serverFolder);
        ReachRealDuel(stop.hasPlayedFirstDuel);
    }
    EXPECT_GT(stops.size(), 10u);
}
}  // namespace
