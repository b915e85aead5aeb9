/*
 * Checks the players' panels and the displays around them: health, names, skill charge, turn
 * timer, countdown, bubbles, tooltips and round counters. The tests change the duel's model or
 * raise its static events directly, then read texts, sizes and active flags from parts found by
 * path. Several of them step through time on purpose, because a display may lag behind the model,
 * pulse, or pause.
 */
#include <set>
#include "engine/ui/image.h"
#include "engine/ui/slider.h"
#include "match/aiming/shoot_handler.h"
#include "match/show/available_balls_text.h"
#include "match/skill.h"
#include "match/states/sudden_death.h"
#include "match/tutorial_events.h"
#include "pvp/skill_trigger.h"
#include "screens/duel/counters/round_counters.h"
#include "screens/duel/players/ui_player_pvp_panel.h"
#include "screens/duel/players/ui_speech_bubble_panel.h"
#include "tests/duel/duel_screen_test.h"

namespace {
using DuelPanels = DuelScreenTest;
using testing::HasSubstr;

TEST_F(DuelPanels, TheLossStaysBehindTheHealthForAMoment) {
    BeginOwnTurn();
    auto width = [](const char* bar) { return Part(bar)->Rect()->Width(); };
    // The bar's width is proportional to health: at 100 maximum health, 5 left would give a
    // twentieth of the full width.
    float full = width("Opponent/Health/Now"), left = full * 5 / float(Opponent()->MaxHealth());
    Opponent()->DealDamage(Opponent()->Health() - 5, DamageSourceType::Brick, true);
    // After 0.9 seconds the current bar is already short while the lost part still has its old
    // width; by 1.3 seconds it must have caught up.
    Wait(0.9);
    EXPECT_EQ(TextAt("Opponent/Health/Label"), Concat("5/", Opponent()->MaxHealth()));
    EXPECT_FLOAT_EQ(width("Opponent/Health/Now"), left);
    EXPECT_EQ(width("Opponent/Health/Lost"), full);
    Wait(0.4);
    EXPECT_FLOAT_EQ(width("Opponent/Health/Lost"), left);
    EXPECT_EQ(width("Player/Health/Now"), full);
}

TEST_F(DuelPanels, ShowWhoeverIsBoundWithoutReadingHisNameAsMarkup) {
    BeginOwnTurn();
    PlayerProps& remote = duel->PvpGameInfo()->RemotePlayer;
    // Both names carry a size tag, which has to appear as plain characters instead of enlarging
    // the text.
    duel->PvpGameInfo()->LocalPlayer.Name = "<size=400>Big";
    remote.Name = "<size=400>Big";
    remote.isVip = true;
    remote.SkillId = "";
    // The names are changed in the game info, and the panels take them up when the duel restarts.
    duel->Restart();
    TakeErrors();  // of the missing skill
    for (const char* name : {"Player/Name", "Opponent/Name"})
        EXPECT_EQ(TextAt(name), Text::Escape("<size=400>Big"));
    EXPECT_TRUE(Part("Opponent/Portrait/Face/VipBadge")->IsActive());
    EXPECT_FALSE(Part("Player/Portrait/Face/VipBadge")->IsActive());
    EXPECT_FALSE(Part("Opponent/Skill")->IsActive());
    EXPECT_EQ(TextAt("Player/Skill/Label"), ToText(Local()->CurrentSkill()->DamageRequired()));
}

TEST_F(DuelPanels, CountTheChargeDown) {
    BeginOwnTurn();
    int required = Local()->CurrentSkill()->DamageRequired();
    // Covers a partial charge, an exact one and one that is exceeded, where the rest stops at 0
    // instead of going to -9. The slider shows what is missing: with 20 required, 3 done would
    // give 17 / 20 = 0.85.
    for (auto [done, remaining] : {std::pair(3, required - 3), {required, 0}, {required + 9, 0}}) {
        Local()->SetDamageDone(done);
        EXPECT_EQ(TextAt("Player/Skill/Label"), ToText(remaining));
        EXPECT_EQ(Part("Player/Skill/Label")->IsActive(), remaining > 0);
        EXPECT_FLOAT_EQ(Part("Player/Skill/Charge")->Get<Slider>()->Value(),
                        float(remaining) / float(required));
    }
    Part("Player")->Get<UIPlayerPVPPanel>()->DisableCooldownLabel();
    // The whole charge is missing again, which would normally show the label; once disabled, it
    // must stay hidden.
    Local()->SetDamageDone(0);
    EXPECT_FALSE(Part("Player/Skill/Label")->IsActive());
}

TEST_F(DuelPanels, TheLastQuarterOfTheOwnTurnPulsesAndItsLastSecondsAreCounted) {
    BeginOwnTurn();
    Image* ring = Part("Player/Portrait/Timer")->Get<Image>();
    // The ring carries a material only while it pulses, so its first appearance marks the start,
    // expected at a quarter of the time.
    WaitUntil([&] { return bool(ring->material); }, "the pulse", 60);
    EXPECT_NEAR(ring->fillAmount, 0.25f, 0.01f);

    // Starts over so that the countdown is watched from a fresh turn, and looks the ring up again
    // instead of keeping the old pointer.
    BeginOwnTurn();
    ring = Part("Player/Portrait/Timer")->Get<Image>();
    std::string counted;
    // Looks at every frame but appends a number only when it differs from the last one, so 5, 5, 4
    // becomes "54".
    for (; Local()->HasTurn(); Frames(1))
        if (Part("Countdown/Number")->IsActive() && !counted.ends_with(TextAt("Countdown/Number")))
            counted += TextAt("Countdown/Number");
    EXPECT_EQ(counted, "54321");
    Wait(1);
    EXPECT_FALSE(Part("Countdown/Number")->IsActive());
    EXPECT_EQ(ring->fillAmount, 1);
    EXPECT_FALSE(ring->material);
}

TEST_F(DuelPanels, TheCountdownRestsDuringASkill) {
    BeginOwnTurn();
    // With 4.5 seconds left the label shows 4, so the number is rounded down.
    GameplayStateShootPVP::onTimer(Local(), 4.5f, 15);
    EXPECT_EQ(TextAt("Countdown/Number"), "4");
    SkillPVP::OnSkillUsed(Local());
    EXPECT_TRUE(Part("Player/Bubble/Root")->IsActive()) << "its avatar taunts";
    EXPECT_FALSE(Part("Opponent/Bubble/Root")->IsActive());
    Wait(3);
    EXPECT_FALSE(Part("Countdown/Number")->IsActive());
    GameplayStateShootPVP::onTimerResume();
    Frames(3);
    // Had the countdown run on during the wait, 4.5 - 3 = 1.5 would show 1. It goes on at 3
    // instead.
    EXPECT_EQ(TextAt("Countdown/Number"), "3");
}

TEST_F(DuelPanels, ALongLineCoversNeitherTheBoardNorTheHealth) {
    BeginOwnTurn();
    // Plate and health are both measured in this common rectangle, whose origin lies in the
    // middle.
    RectTransform* screen = Part("Player")->Parent()->Rect();
    for (std::string side : {"Player", "Opponent"}) {
        Part(side + "/Bubble")
            ->Get<UISpeechBubblePanel>()
            ->Show("Nagła śmierć! Teraz każda tura kosztuje nas oboje zdrowie.", 3, 0, true);
        Wait(0.5);
        Rect plate = Part(side + "/Bubble/Root/Plate")->Rect()->RectIn(screen);
        // The absolute value lets one check serve both halves of the screen. A plate 200 high
        // centred at 800 reaches from 700 to 900 and fits between the board's end at 660 and the
        // screen's at 960.
        EXPECT_GT(std::abs(plate.Center().y) - plate.height / 2, 660) << side << ": the board's end";
        EXPECT_LE(std::abs(plate.Center().y) + plate.height / 2, 960) << side << ": the screen's";
        EXPECT_LT(Part(side + "/Bubble/Root/Plate/Text")->Rect()->Width(), plate.width) << side;
        EXPECT_FALSE(plate.Contains(Part(side + "/Health")->Rect()->RectIn(screen).Center())) << side;
    }
}

TEST_F(DuelPanels, ATooltipPointsAtTheFingerAndStaysOnTheScreen) {
    for (bool isRotated : {false, true}) {
        MatchMode::isRotated = isRotated;
        // The screen is 540 by 960 here, so the points and the rectangle below are in those
        // smaller pixels.
        BeginOwnTurn(540, 960);
        for (auto [button, player] : {std::pair("Player/Skill", Local()), {"Opponent/Skill", Opponent()}}) {
            Vector2 finger = PlaceOf(Part(button));
            Touch(TouchPhase::Began, finger);
            Wait(1);
            Touch(TouchPhase::Moved, {270, 480});  // it slips off, and is back before the tooltip has gone
            Touch(TouchPhase::Moved, finger);
            Wait(1);
            // A brace left over would be a placeholder that was not filled in, and the digit shows
            // that a number was.
            EXPECT_THAT(TextOf("SkillToolTip"), testing::Not(HasSubstr("{")));
            EXPECT_THAT(TextOf("SkillToolTip"), testing::ContainsRegex("[1-9]"));
            EXPECT_NEAR((PlaceOf(Scenes::FindObject("Tail/Finger")) - finger).Length(), 0, 1);
            Vector2 bubble = PlaceOf(Find("SkillToolTip/Bubble"));
            // Allows x from 153 to 387 and y from 68 to 892, the same margin on opposite sides.
            // The extra parentheses keep the macro from splitting the braces at their commas.
            EXPECT_TRUE((Rect{153, 68, 234, 824}.Contains(bubble))) << button << isRotated;
            Touch(TouchPhase::Ended, finger);
            Wait(1);
            EXPECT_FALSE(Sees("SkillToolTip/Bubble"));
            // Lifting the finger after reading the tooltip must not use the skill.
            EXPECT_EQ(player->PowerUpUsedCount, 0);
        }
    }
}

TEST_F(DuelPanels, TheLearnersTapFiresHisSkillOnce) {
    BeginOwnTurn();
    duel->NextState();  // the lesson has no ordinary shooting state
    int uses = 0;
    SkillTrigger::onSkillUsed.Add(&listener, [&] { ++uses; });
    Tap("Player/Skill");
    // Before the lesson asks for it, a tap on the skill does nothing.
    EXPECT_EQ(uses, 0);
    TutorialEvents::OnTutorialStateUseSkill(Local());
    EXPECT_TRUE(Part("SkillReady")->IsActive());
    EXPECT_TRUE(Part("Player/Skill/Glow")->IsActive());
    // The opponent's button must not count, nor the second tap on the own one.
    for (const char* button : {"Opponent/Skill", "Player/Skill", "Player/Skill"}) Tap(button);
    EXPECT_EQ(uses, 1);
    WaitUntil([] { return !Part("SkillReady")->IsActive(); }, "the marker's flight", 2);
}

TEST_F(DuelPanels, RoundsAreCountedAnewInSuddenDeath) {
    BeginOwnTurn();
    ArenaPointer arena = duel->ArenaSet()->SelectedArena();
    // The limits are kept in turns and shown in rounds, hence the halves.
    EXPECT_EQ(TextAt("Opponent/Round/Label"), Concat("1/", arena->BaseGameplayMaxTurns() / 2));
    while (duel->CurrentGameMode() == GameplayController::GameMode::Basic) {
        duel->Grid()->Clear();
        duel->NextState();
    }
    auto round = [&] {
        // Sudden death counts from 1 again: if the basic part had 20 turns, its 10 rounds would be
        // subtracted and wave 11 shown as round 1.
        int number = duel->CurrentWave() - arena->BaseGameplayMaxTurns() / 2;
        return Concat(number, "/", arena->SuddenDeathMaxTurns() / 2);
    };
    EXPECT_EQ(TextAt("Opponent/Round/Label"), round());
    for (int wave = duel->CurrentWave(); duel->CurrentWave() == wave;) duel->NextState();
    // Banner and round are read before the state is entered again below, which could change them.
    const std::string banner = TextAt("BigRound/Banner/Label"), beginning = "Round " + round();
    PlayerController* player = duel->CurrentPlayer();
    // From full health, entering the state once more shows what it costs, and the banner must have
    // announced just that loss.
    player->Heal(player->MaxHealth());
    duel->GoToState<GameplayStateSuddenDeath>();
    EXPECT_EQ(banner,
              Concat(beginning, "\n<size=72>Sudden death! -", player->MaxHealth() - player->Health()));
    // Less green means that the label is tinted; a restart has to bring the full value back.
    EXPECT_LT(Part("Opponent/Round/Label")->Get<Text>()->GetColor().g, 0.7f);
    duel->Restart();
    EXPECT_EQ(Part("Opponent/Round/Label")->Get<Text>()->GetColor().g, 1);
}

TEST_F(DuelPanels, AnAvatarDrawsAmongItsOwnLines) {
    std::set<std::string> lines;
    // The set keeps only different lines. Even with just two equally likely ones, forty equal
    // draws are practically impossible.
    for (int i = 0; i < 40; ++i)
        lines.insert(UISpeechBubblePanel::DrawLine("wolvane", UISpeechBubblePanel::Situation::MatchStart));
    EXPECT_GT(lines.size(), 1u);
    EXPECT_EQ(lines.count(""), 0u);
    EXPECT_EQ(UISpeechBubblePanel::DrawLine("nobody", UISpeechBubblePanel::Situation::MatchStart), "");
}

TEST_F(DuelPanels, AnInactiveBallCounterChangesAtOnce) {
    BeginOwnTurn();
    AvailableBallsText* counter = Local()->availableBallsText;
    counter->object->SetActive(false);
    counter->Hide();
    // No frame passes between Hide and this check, so the call itself must set the scale instead
    // of leaving it to an animation.
    EXPECT_EQ(counter->object->LocalScale().x, 0);
    counter->Show();
    EXPECT_EQ(counter->object->LocalScale().x, 1);
}
}  // namespace
