/*
 * Aims the local player's shots with simulated touches, on the slider and on the board, and checks
 * when letting go fires and when it must not. Steering's Begin starts the player's turn, collects
 * the angle of each shot and measures the slider, and the tests place their touches relative to
 * that. Besides the shots they read the drag handler: IsDragging tells whether a finger is aiming,
 * IsInTargetZone whether its pull counts. Some tests leave the shooting state with NextState and
 * enter it again, to see what becomes of a finger that is already down.
 */
#include "core/game_state.h"
#include "core/store/prefs_keys.h"
#include "engine/app/app.h"
#include "engine/app/prefs.h"
#include "engine/draw/camera.h"
#include "engine/ui/event_system.h"
#include "match/aiming/aiming_guide.h"
#include "match/aiming/drag_handler.h"
#include "match/aiming/pointer.h"
#include "match/aiming/shoot_handler.h"
#include "tests/duel/duel_screen_test.h"
#include "ui/framework/ui_context_panel.h"
#include "ui/framework/ui_popup.h"

namespace {
using testing::ElementsAre;
using testing::FloatNear;
using testing::IsEmpty;

class Steering : public DuelScreenTest {
protected:
    // Angles in degrees, in the order of firing; Begin empties it.
    std::vector<float> shots;
    // The slider's place on the screen, measured anew by each Begin because it depends on the
    // view.
    Vector2 knob;
    float reach = 0;  // pixels from the middle to an end

    void Begin(bool isRotated = false) {
        // The view has to be chosen before the turn begins, and the slider is measured only after
        // that.
        MatchMode::isRotated = isRotated;
        BeginOwnTurn();
        shots.clear();
        Local()->shootHandler->onMadeShoot.Add(&listener,
                                               [this](float angle, PlayerType) { shots.push_back(angle); });
        knob = PlaceOf(Part("Steering/Slider"));
        reach = Part("Steering/Slider/Area")->Rect()->Width() / 2;
    }
};

TEST_F(Steering, LettingGoFiresAtTheHandlesAngleInEitherView) {
    for (bool isRotated : {false, true}) {
        Begin(isRotated);
        Touch(TouchPhase::Began, knob);
        // Halfway from the middle to the left end must give 45 degrees in both views, and the 60
        // pixels upwards must not matter.
        Touch(TouchPhase::Moved, knob + Vector2(-reach / 2, 60));
        Touch(TouchPhase::Ended, knob + Vector2(-reach / 2, 60));
        EXPECT_THAT(shots, ElementsAre(FloatNear(45, 0.01f))) << isRotated;
        Wait(0.4);
        EXPECT_FALSE(Sees("Steering/Slider"));
    }
}

TEST_F(Steering, AFingerThatStraysTakesTheAimBack) {
    for (bool isRotated : {false, true}) {
        Begin(isRotated);
        Touch(TouchPhase::Began, knob);
        Touch(TouchPhase::Moved, knob + Vector2(100, 150));
        Wait(0.2);
        // The cancel mark stands above the finger, 300 pixels over the knob's height, and at a
        // stray of 150 it is half full.
        EXPECT_NEAR((PlaceOf(Part("Cancel")) - knob - Vector2(100, 300)).Length(), 0, 1) << isRotated;
        EXPECT_NEAR(Part("Cancel/Fill")->LocalScale().x, 0.5f, 0.01f);
        // At 205 pixels the aim is dropped, while 150 still kept it.
        Touch(TouchPhase::Moved, knob + Vector2(100, 205));
        EXPECT_FALSE(Local()->dragHandler->IsDragging());
        // Coming back to the slider's height with the same finger must not take the aim up again.
        Touch(TouchPhase::Moved, knob + Vector2(200, 0));
        Touch(TouchPhase::Ended, knob + Vector2(200, 0));
        Wait(0.4);
        EXPECT_THAT(shots, IsEmpty());
        EXPECT_EQ(Part("Cancel")->LocalScale().x, 0);
        EXPECT_NEAR(PlaceOf(Part("Steering/Slider/Area/Knob")).x, knob.x, 1);
    }
}

TEST_F(Steering, ATouchThatTheSystemCancelsFiresNothing) {
    Begin();
    Touch(TouchPhase::Began, knob);
    Touch(TouchPhase::Moved, knob + Vector2(100, 0));
    Touch(TouchPhase::Cancelled, knob + Vector2(100, 0));
    EXPECT_THAT(shots, IsEmpty());
    EXPECT_FALSE(Local()->dragHandler->IsDragging());
}

TEST_F(Steering, APopupEndsTheAimOfTheSliderAndOfAFingerOnTheBoard) {
    Begin();
    // The first press lands on the slider, the second in the middle of the board.
    for (Vector2 press : {knob, Vector2{540, 960}}) {
        const Vector2 pulled = press + Vector2(100, -120);
        Touch(TouchPhase::Began, press);
        Touch(TouchPhase::Moved, pulled);
        // Letting go here would count as a shot, so without this check the empty list below would
        // prove little.
        EXPECT_TRUE(Local()->dragHandler->IsInTargetZone());
        GameState::OnBackButtonPressed();
        // The finger is still down under the popup, and neither its move nor its lift may reach
        // the aim.
        Touch(TouchPhase::Moved, pulled + Vector2(5, 0));
        Touch(TouchPhase::Ended, pulled);
        EXPECT_THAT(shots, IsEmpty()) << press.y;
        Tap("Play on");
        Wait(0.5);
    }
    // Shows that the slider still works afterwards, and that this is the only shot of the whole
    // test.
    Touch(TouchPhase::Began, knob);
    Touch(TouchPhase::Ended, knob);
    EXPECT_EQ(shots.size(), 1u);
}

TEST_F(Steering, TheClickThatBringsTheWindowUpFiresNothing) {
    Begin();
    // The expected count also tells the passes apart: in the first the window gains focus just
    // before the press and nothing fires, in the second the same click fires once.
    for (size_t expected : {0, 1}) {
        if (expected == 0) App::SetFocused(true);
        Touch(TouchPhase::Began, knob);
        Touch(TouchPhase::Ended, knob);
        EXPECT_EQ(shots.size(), expected);
        Wait(0.3);
    }
}

TEST_F(Steering, NobodyAimsUnderAPopupThatWasOpenBeforeHisTurn) {
    for (bool isBotForced : {false, true}) {
        Begin();
        GameState::OnBackButtonPressed();
        // The other branch restarts until the local player is the one to begin, so that his turn
        // comes up under the open popup.
        if (isBotForced)
            Opponent()->OnTurnStart(false, 10.0f);  // as the first duel's script has it
        else
            do duel->Restart();
            while (duel->StartingPlayer() != Local());
        WaitUntil([&] { return isBotForced ? !Opponent()->dragHandler->IsDragging() : Local()->HasTurn(); });
        Touch(TouchPhase::Began, {540, 960});
        Touch(TouchPhase::Moved, {540, 700});
        EXPECT_FALSE(Local()->dragHandler->IsDragging()) << isBotForced;
        Touch(TouchPhase::Ended, {540, 700});
    }
}

TEST_F(Steering, AnEarlyPullGoesOnFromWhereTheFingerIsIfItCameDownOnTheBoard) {
    Begin();
    struct Case {
        const char* name;
        Vector2 press;
        bool aims, hasPopup = false, isGone = false;
    } cases[] = {{"the board", {540, 960}, true},
                 {"the slider", knob, false},
                 {"the skill", PlaceOf(Part("Player/Skill")), false},
                 {"a popup that closes", {540, 960}, false, true},
                 {"a popup that is destroyed", {540, 960}, false, true, true}};
    for (const auto& [name, press, aims, hasPopup, isGone] : cases) {
        // Leaves the shooting state, so that the finger comes down and pulls before the turn.
        duel->NextState();
        if (hasPopup) GameState::OnBackButtonPressed();
        Touch(TouchPhase::Began, press);
        Touch(TouchPhase::Moved, press - Vector2(0, 150));
        // Destroys the object under the pressed finger, so the pointer is left with a target that
        // no longer exists.
        if (isGone) EventSystem::FindPointer(0)->pressedRaw->DestroyNow();
        if (hasPopup) UIPopupGroup::CloseAll(), Wait(0.5);
        duel->GoToState<GameplayStateShootPVP>();
        // The state needs a frame to pick up a finger that is already down.
        Frames(1);
        EXPECT_EQ(Local()->dragHandler->IsDragging(), aims) << name;
        EXPECT_FALSE(Local()->dragHandler->IsInTargetZone()) << "nobody has seen this pull";
        // Only a further move and some time make the pull count, and only for a press that began
        // on the board.
        Touch(TouchPhase::Moved, press - Vector2(100, 150));
        Wait(0.6);
        EXPECT_EQ(Local()->dragHandler->IsInTargetZone(), aims) << name;
        // Cancelling fires nothing and leaves no finger down for the next case.
        Touch(TouchPhase::Cancelled, press);
    }
}

TEST_F(Steering, AFingerThatPlaysOnTheBoardAsTheTurnBeginsFiresNothing) {
    Begin();
    const Vector2 press{540, 960}, pulled = press - Vector2(100, 150);
    // The finger comes down either just before the turn begins or one frame after it.
    for (bool wasDown : {true, false}) {
        duel->NextState();
        Frames(1);
        if (wasDown) Touch(TouchPhase::Began, press);
        duel->GoToState<GameplayStateShootPVP>();
        Frames(1);
        if (!wasDown) Touch(TouchPhase::Began, press);
        Touch(TouchPhase::Moved, pulled);
        // Too early for the pull to count, although the finger is dragging; the test above finds
        // it valid after 0.6 seconds.
        Wait(0.35);
        EXPECT_TRUE(Local()->dragHandler->IsDragging()) << wasDown;
        EXPECT_TRUE(Local()->pointer->AimingGuide()->IsHidden()) << "it looks as if letting go fired";
        Touch(TouchPhase::Ended, pulled);
        EXPECT_FALSE(Local()->dragHandler->IsDragging()) << wasDown;
        Wait(0.5);
        EXPECT_THAT(shots, IsEmpty()) << wasDown;
    }
    // The same gesture, made later in the turn, shows its guide and fires.
    Touch(TouchPhase::Began, press);
    Touch(TouchPhase::Moved, pulled);
    EXPECT_FALSE(Local()->pointer->AimingGuide()->IsHidden());
    Touch(TouchPhase::Ended, pulled);
    EXPECT_EQ(shots.size(), 1u) << "the turn is still his";
}

TEST_F(Steering, IsDeadAndOutOfSightBeforeTheFirstTurnOnEveryScreen) {
    for (auto [width, height] : {std::pair(1080, 1920), {1080, 2400}, {1536, 2048}, {1920, 1080}}) {
        Load(width, height);
        Wait(1.7);
        Object* slider = Part("Steering/Slider");
        // Below zero is under the lower edge of the screen.
        EXPECT_LT(PlaceOf(slider).y, -100) << width << " x " << height;
        // Pulls the slider into view by hand, so the tap lands on it and shows that it is dead and
        // not just out of reach.
        slider->Parent()->Rect()->SetAnchoredPosition({0, 180});
        TapAt(PlaceOf(slider));
        EXPECT_EQ(Local()->TotalShots, 0);
    }
}

TEST_F(Steering, CanBePutAwayForGood) {
    Begin();
    Tap("SliderToggle");
    // The default is 1, so a 0 can only come from the stored setting.
    EXPECT_EQ(Prefs::GetInt(PrefsKeys::SteeringSliderVisible, 1), 0);
    // A second start has to respect the stored choice, and a tap at the slider's place must not
    // fire.
    Begin();
    EXPECT_FALSE(Sees("Steering/Slider"));
    TapAt(knob);
    EXPECT_THAT(shots, IsEmpty());
}

TEST_F(Steering, LeavesTheFingerOnATooltipAloneWhenTheTurnEnds) {
    Begin();
    Vector2 skill = PlaceOf(Part("Player/Skill"));
    Touch(TouchPhase::Began, skill);
    Wait(1);
    duel->NextState();
    // The end of the turn drops an aim, but this finger holds a tooltip, which closes only when it
    // is lifted.
    EXPECT_TRUE(UIContextPanelGroup::CurrentContextPanel());
    Touch(TouchPhase::Ended, skill);
    Wait(1);
    EXPECT_FALSE(UIContextPanelGroup::CurrentContextPanel());
}

TEST_F(Steering, AHandShowsItToAnIdlePlayerUntilHeAims) {
    for (bool isRotated : {false, true}) {
        Begin(isRotated);
        // Stops half a second short of a quarter of the shooting time, and the hand must follow
        // within 0.3. With 20 seconds that is between 4.5 and 4.8 after Begin.
        Wait(duel->ArenaSet()->SelectedArena()->ShootTime() / 4.0 - 0.5);
        EXPECT_FALSE(Part("Hand")->IsActive());
        WaitUntil([] { return Part("Hand")->IsActive(); }, "the hand", 0.3);
        float start = PlaceOf(Part("Hand")).x;
        Wait(1.5);
        // The hand moves to the right by the same distance in both views.
        EXPECT_NEAR(PlaceOf(Part("Hand")).x - start, 300, 20) << isRotated;
        EXPECT_LT(PlaceOf(Part("Hand")).y, knob.y);
        Touch(TouchPhase::Began, knob);
        Frames(5);
        EXPECT_FALSE(Part("Hand")->IsActive());
        Touch(TouchPhase::Ended, knob);
    }
}

TEST_F(Steering, WithTheSliderHiddenTheHandPullsOnTheBoard) {
    Begin();
    Tap("Player/SliderToggle");
    WaitUntil([] { return Part("Hand")->IsActive(); }, "the hand");
    // The tip of the finger lies 135 pixels above the hand's own place, and the tip is what has to
    // be in the right spot.
    auto fingertip = [] { return PlaceOf(Part("Hand")).y + 135; };
    const float pressed = fingertip();
    EXPECT_LT(pressed, 1920 / 2.0f);
    Wait(1.4);
    // Downwards is smaller y, so the tip must have gone down by more than 1920 * 0.045 = 86.4
    // pixels.
    EXPECT_LT(fingertip(), pressed - 1920 * 0.045f) << "too short a pull for a shot";
    const Vector3 launcher = Local()->pointer->object->Position();
    // The launcher's world position is turned into screen pixels, and the pull has to end above
    // it.
    EXPECT_GT(fingertip(), Camera::Main()->WorldToScreen({launcher.x, launcher.y}).y);
}
}  // namespace
