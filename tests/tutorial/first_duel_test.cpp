/*
 * Plays the tutorial duel as a new player would, well or badly, and checks its script, its end and
 * what is left of it after a quit or a reload. The tests begin a duel, let PlayUntil go on until a
 * tutorial step is done, and compare the steps, the spoken lines and the board. Those about the
 * end call EndWith to skip the play, then look at what server and game each have stored.
 */
#include <gmock/gmock.h>
#include "base/json.h"
#include "base/string_extensions.h"
#include "engine/draw/sorting_group.h"
#include "engine/objects/layers.h"
#include "engine/scenes/resources.h"
#include "match/board/grid_controller.h"
#include "match/objects/brick.h"
#include "match/skill.h"
#include "profile/chests/chest_slots_system.h"
#include "protocol/player/record_keys.h"
#include "pvp/tutorial/tutorial_state.h"
#include "tests/tutorial/tutorial_test.h"
#include "ui/localization/localization_service.h"

using testing::Contains;

namespace {
class FirstDuel : public NewPlayerTest {
protected:
    // Gives the text of a bubble in the current language, so the tests can count it among the
    // spoken lines without repeating its wording.
    static std::string Line(const std::string& name) {
        return LocalizationService::Instance()->GetFromFile("Tutorial", "TUTORIAL_BUBBLE_" + name);
    }
    static std::vector<ChestSlotData> Slots() {
        return Resources::FindAsset<ChestSlotsSystem>("ChestSlotsSystem")->ChestSlotsData();
    }
    static size_t Bricks(PlayerType owner) { return Duel()->Grid()->GetObjectsOfType<Brick>(owner).size(); }
};

TEST_F(FirstDuel, TeachesEveryStepInItsOrderAndEndsInAWin) {
    std::vector<PlayerType> skills;
    SkillPVP::OnSkillUsed.Add(&listener, [&](PlayerController* player) {
        // The script's skills are what counts here. In the free part of the duel either side may
        // use more of them, so those are ignored.
        if (TutorialEvents::TutorialPhaseEnded) return;
        skills.push_back(player->Type);
        EXPECT_GT(Bricks(player->Enemy->Type), 0u) << "a skill of the script has a target";
        player->CurrentSkill()->onEffectComplete.Add(&listener, [player] {
            EXPECT_TRUE(TutorialEvents::TutorialPhaseEnded || !player->HasTurn())
                << "the script waits for it";
        });
    });
    BeginFirstDuel();
    double start = Time::SinceStart();
    EXPECT_EQ(Duel()->PvpGameInfo()->Arena->Id(), "arena_tutorial");
    EXPECT_EQ(Duel()->PvpGameInfo()->RemotePlayer.Name, "Tutorial");

    PlayUntil([] { return IsDone(welcome_message); });
    EXPECT_EQ(Bricks(PlayerType::Top), 18u);
    EXPECT_EQ(Bricks(PlayerType::Bottom), 18u);
    for (const char* hidden :
         {"Match/Settings", "Player/Skill", "Opponent/Skill", "Opponent/Round", "Open/Icon"})
        EXPECT_FALSE(Sees(hidden)) << hidden;
    WaitUntil(CanShoot, "the first shot", 20);
    Wait(0.6);
    EXPECT_TRUE(Sees("Match/Hand"));

    PlayUntil([] { return IsDone(player_turn_5); });
    // Has tutorial_start twice, by itself and through the loop. The comparison allows any order
    // but no missing or extra step; the order is checked separately, from the fourth step on.
    std::vector<TutorialStep> expected{tutorial_start};  // by the login screen, and again by the search
    for (int step = 0; step <= int(player_turn_5); ++step) expected.push_back(TutorialStep(step));
    EXPECT_THAT(steps, testing::UnorderedElementsAreArray(expected));
    EXPECT_TRUE(std::is_sorted(steps.begin() + 3, steps.end()));
    EXPECT_EQ(skills, (std::vector{PlayerType::Bottom, PlayerType::Top}));
    EXPECT_TRUE(Sees("Player/Skill") && Sees("Opponent/Skill"));
    double script = Time::SinceStart() - start;

    PlayUntil([] { return IsDone(win_screen); });
    std::printf("script %.0f s, whole duel %.0f s, %d turns\n", script, Time::SinceStart() - start,
                Duel()->CurrentTurn());
    EXPECT_EQ(Duel()->PvpGameInfo()->LocalPlayerMatchResult, MatchResult::Win);
    // The line belongs to an event that the free part may or may not bring, so it can be missing
    // but not repeated.
    EXPECT_LE(std::ranges::count(lines, Line("BRICKSCRASH")), 1);
    EXPECT_EQ(Slots().at(0).ChestId, "Chest_Tutorial");
    WaitFor("HintRewards");
    EXPECT_FALSE(Sees("NameLabel"));
    WaitFor("Continue", 20);
    EXPECT_EQ(TextOf("Results/Player/Card/Coins"), "<sprite=0> 50");
    EXPECT_FALSE(Sees("Rematch"));
    LeaveResults();
    EXPECT_FALSE(GameplayController::Tutorial());
}

TEST_F(FirstDuel, ThoseWhoOnlyTapAboutGetThroughAndCannotLose) {
    BeginFirstDuel();
    // A fixed seed makes a failing run repeatable.
    Random random(7);
    // Serves as the condition of the wait, so each poll drags once from a random point, by up to
    // 90 pixels each way, and then looks whether the match is over.
    auto tapAbout = [&] {
        Vector2 from{float(random.Next(0, 540)), float(random.Next(0, 960))};
        Drag(from, from + Vector2{float(random.Next(-90, 90)), float(random.Next(-90, 90))}, 0.05);
        return IsDone(match_end);
    };
    PlayUntil(tapAbout, 400);
    EXPECT_EQ(Duel()->PvpGameInfo()->LocalPlayerMatchResult, MatchResult::Win);
}

TEST_F(FirstDuel, WaitsForTheLearnerAsLongAsHeLikes) {
    BeginFirstDuel();
    WaitUntil(CanShoot, "the first shot", 30);
    // Long enough for a turn limit to show itself. The shot must still be open afterwards, and the
    // hand must point the way again.
    Wait(35);
    EXPECT_TRUE(CanShoot());
    WaitFor("Match/Hand");
    PressKey("Escape");
    Wait(1);
    EXPECT_TRUE(CanTap("Slider/Area/Knob")) << "the back key opens nothing";
}

TEST_F(FirstDuel, BeginsAgainAfterAQuitOrAReload) {
    BeginFirstDuel();
    PlayUntil([] { return IsDone(opponents_bricks_info); });  // something is highlighted now
    GameStateManager::ReloadGame();
    WaitForStartUp();
    PlayUntil([] { return IsDone(player_shoot_1); });
    QuitAndComeBack();
    PlayUntil([] { return IsDone(welcome_message); });
    // One welcome each for the first start, the reload and the return after quitting: the lesson
    // starts over and does not resume where it was.
    EXPECT_EQ(std::ranges::count(lines, Line("WELCOME")), 3);
    EXPECT_EQ(Bricks(PlayerType::Top), 18u);
}

TEST_F(FirstDuel, AfterItsScriptAReloadLeadsToAFreeDuelThatExplainsItself) {
    // Set before the launch, it puts the player where the script is done but the duel is not.
    TutorialEvents::TutorialPhaseEnded = true;
    Launch();
    WaitForStartUp();
    Tap("Buttons/Guest");
    WaitUntil(CanShoot, "a shot", 20);
    EXPECT_TRUE(Sees("Player/Skill"));
    EXPECT_THAT(lines, testing::IsEmpty());

    // Two bricks that no volley breaks, face to face.
    for (auto [owner, row] : {std::pair{PlayerType::Top, 5}, {PlayerType::Bottom, 6}}) {
        auto wall = std::make_shared<BrickObjectModel>(ObjectType::Brick);
        wall->Value = wall->MaxValue = 900;
        Duel()->Grid()->CreateArenaObject(wall, 0, row, owner, true);
    }
    // Far more damage than the learner has health leaves him with 1, so he cannot lose here.
    Duel()->LocalPlayerController()->DealDamage(999, DamageSourceType::Other, true);
    EXPECT_EQ(Duel()->LocalPlayerController()->Health(), 1);
    // The opponent is healed at each poll, so nobody wins before sudden death comes.
    PlayUntil([] {
        Duel()->TopPlayer()->Heal(999);  // a lucky learner would win before it
        return IsDone(speech_suddendeath);
    });
    EXPECT_TRUE(IsDone(match_summary_ingame));
    for (const char* name : {"BRICKSCRASH", "SUDDENDEATHPLAYER", "SUDDENDEATHENEMY"})
        EXPECT_EQ(std::ranges::count(lines, Line(name)), 1) << name;
}

struct Ending {
    bool isRefused, isBotBeaten;
};
class FirstDuelsEnd : public FirstDuel, public testing::WithParamInterface<Ending> {};

TEST_P(FirstDuelsEnd, IsStoredWhateverTheServerSays) {
    // A refusal replaces both answers, so the server books neither the start nor the end of the
    // duel.
    if (GetParam().isRefused)
        for (const char* call : {"StartGame", "EndGame"}) server->Replace(call, R"({"Status": 2})");
    BeginFirstDuel();
    Wait(2);
    // The bubble about the victory belongs to a beaten opponent. A win by EndWith alone must not
    // bring it, which the count below compares as 1 or 0.
    if (GetParam().isBotBeaten) Duel()->TopPlayer()->DealDamage(999, DamageSourceType::Other, true);
    Duel()->EndWith(MatchResult::Win);
    WaitUntil([] { return IsDone(win_screen); }, "the results");
    EXPECT_EQ(std::ranges::count(lines, Line("VICTORY")), GetParam().isBotBeaten);
    EXPECT_EQ(TakeErrors().empty(), !GetParam().isRefused);
    WaitFor("Continue", 20);
    EXPECT_NE(Sees("Results/Player/Card/Coins"), GetParam().isRefused) << "it shows only what is booked";

    QuitAndComeBack();
    WaitForMenu();
    EXPECT_TRUE(IsDone(match_end));
    EXPECT_FALSE(IsDone(win_screen)) << "it is no key step";
}
// The flags change together: one duel is won on the board and booked, the other is merely declared
// won and refused.
INSTANTIATE_TEST_SUITE_P(, FirstDuelsEnd, testing::Values(Ending{false, true}, Ending{true, false}));

TEST_F(FirstDuel, IsOverWhenTheServerHasBookedItThoughTheGameNeverHeard) {
    BeginFirstDuel();
    Wait(2);
    // The server carries out the request and its answer gets lost, so the win is booked while the
    // game knows nothing of it.
    server->Fail("EndGame", Fault::LostAfter);
    Duel()->EndWith(MatchResult::Win);
    // Quitting before the report has arrived would test a duel that was never reported.
    WaitUntil([&] { return server->Count("EndGame") == 1; }, "the report");
    QuitAndComeBack();
    WaitForMenu();
    EXPECT_TRUE(IsDone(match_end));
    EXPECT_EQ(server->Count("StartGame"), 1);

    WaitFor("Your first chest!");
    Wait(2);
    EXPECT_FALSE(Sees("FloatingText/Plate")) << "over a lesson";
    // The reward's message has waited for the lesson and appears once that is dismissed.
    Scenes::FindFirst<TutorialController>()->Dismiss();
    EXPECT_THAT(TextOf("FloatingText/Plate/Text"),
                testing::EndsWith("<br>+50\u00a0<sprite=0>, First\u00a0chest"));
}

TEST_F(FirstDuel, ItsChestPushesAnotherOutOfTheFirstSlot) {
    BeginFirstDuel();
    server->WithAccount(UserProfile::Current()->PlayFabId, [](Account& account) {
        account.SetRecord(PlayerDataType::ChestSlotsData, std::vector<ChestSlotData>{{0, "Chest_Bronze", 1}});
    });
    QuitAndComeBack();
    WaitUntil([] { return IsDone(match_start); }, "the first duel");
    // Read before the duel ends, while the older chest still has the first slot.
    std::string other = Slots().at(0).ChestId;
    Duel()->EndWith(MatchResult::Win);
    WaitUntil([] { return IsDone(match_end); }, "the answer");

    std::vector<ChestSlotData> mirrored = Slots();
    EXPECT_EQ(mirrored.at(0).ChestId, "Chest_Tutorial");
    EXPECT_EQ(mirrored.at(1).ChestId, other);
    EXPECT_NE(other, "");
    QuitAndComeBack();
    // The game had worked out the move by itself; after a new login the slots come from the server
    // and must be the same.
    EXPECT_EQ(ToJson(Slots()), ToJson(mirrored));
}

TEST_F(FirstDuel, NoBubbleHasMoreWordsThanCanBeReadInItsTime) {
    for (const auto& [key, line] : LocalizationService::Instance()->GetFile("Tutorial")) {
        if (!key.starts_with("TUTORIAL_BUBBLE_")) continue;
        // Fewer than ten spaces means at most ten words.
        EXPECT_LT(std::ranges::count(line, ' '), 10) << line;
    }
}

TEST_F(FirstDuel, AnEndedHighlightGivesEachPartItsOwnLayerBack) {
    Object* brick = Object::Create("Brick");
    Object* part = Object::Create("Part", brick);
    Object* gone = Object::Create("Gone");
    part->layer = LayerByName("Ball");
    // The parent comes before its part, so whatever its highlight does to the part, the layer
    // given back later must be "Ball" and not "Tutorial". One target is destroyed while
    // highlighted, and ending the highlights has to cope with that.
    for (Object* target : {gone, brick, part}) TutorialState::Highlight(target);
    EXPECT_EQ(part->layer, LayerByName("Tutorial"));
    gone->DestroyNow();

    TutorialState::DisableHighlights();
    Frames(1);
    EXPECT_EQ(brick->layer, 0);
    EXPECT_EQ(part->layer, LayerByName("Ball"));
    EXPECT_FALSE(brick->FindInChildren<SortingGroup>());
}
}  // namespace
