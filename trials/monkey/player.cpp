/*
 * Plays the game through its input as a restless person would: he taps, drags, types, shoots, and
 * finds his way back. Deeds feed input and then let frames run through Pass, where the
 * surroundings take their step and the witness looks. Wild play draws a mood and then picks deed
 * after deed by odds, while the directed parts, such as setting out for a duel or returning to the
 * main page, look for buttons by name. In both, BestButton takes the button with the lowest rank,
 * so a search is defined by how it ranks names.
 */
#include "trials/monkey/player.h"
#include <algorithm>
#include <cmath>
#include "backend/backend_client.h"
#include "core/global_manager.h"
#include "engine/app/app.h"
#include "engine/app/input.h"
#include "engine/app/time.h"
#include "engine/ui/event_system.h"
#include "engine/ui/input_field.h"
#include "match/aiming/ai.h"
#include "match/aiming/drag_handler.h"
#include "match/gameplay_controller.h"
#include "match/player_controller.h"
#include "social/challenge_popup.h"
#include "trials/monkey/hasty_taps.h"
#include "trials/monkey/surroundings.h"
#include "trials/monkey/witness.h"
#include "ui/framework/ui_popup.h"
#include "ui/framework/ui_tivane_menu.h"

namespace {
constexpr double longestWayBack = 900;  // seconds; the first duel can't be left
constexpr double longestSearch = 20;    // seconds
constexpr double idleFrame = 0.1, longestFrame = 0.25;
constexpr double reactionTime = 0.3;  // seconds
constexpr double longestHaste = 0.9;  // seconds
constexpr double longestAnswer = 5;   // seconds
constexpr Vector2 freeCorner{1, 1};
constexpr int resultsOdds = 3;  // of trouble on the line, and of an end of the run, for each deed at results
// As odds it practically doesn't come up; added to a rank, it puts a button behind those without
// it.
constexpr int never = 1 << 30;
constexpr long secondFinger = 2;

constexpr const char* texts[] = {
    "Ada",       "a",
    " ",         "<b>Ζωή</b> Иван",
    "{0}%s\\\"", "\xF0\x9F\x90\x92",
    "Monkey 17", "WWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWW"};
constexpr const char* keys[] = {"Return", "Backspace", "Delete", "Left", "Right",
                                "Up",     "Down",      "Home",   "Tab"};
constexpr const char* waysOut[] = {"Close",  "Back",   "Leave", "Quit", "Claim",       "Continue",
                                   "Reload", "Cancel", "Guest", "Stay", "PageBar/Main"};
constexpr const char* waysToPause[] = {"Pause", "Settings", "QuitSearch"};
constexpr const char* waysToReload[] = {"Connect", "Disconnect", "Leave"};

bool HasAny(const std::string& name, const auto& words) {
    return std::ranges::any_of(words, [&](const char* word) { return name.find(word) != name.npos; });
}
}  // namespace

Monkey::Monkey(const Plan& plan, Diary& diary, Witness& witness, Surroundings& surroundings, int seed)
    : _plan(plan), _diary(diary), _witness(witness), _surroundings(surroundings), _chance(seed) {}

Vector2 Monkey::Anywhere() {
    return {float(_chance.Next(Input::ScreenWidth())), float(_chance.Next(Input::ScreenHeight()))};
}

// Frames last up to 0.1 s, and one in 50 lasts 0.25 s, yet 0.1 is taken off for each. So the
// length is approximate, and callers with a limit ask the clock. A single frameTime gives one
// frame, 0 none.
void Monkey::Pass(double seconds) {
    for (; seconds > 0; seconds -= idleFrame) {
        App::Frame(Once(50) ? longestFrame : std::clamp(seconds, frameTime, idleFrame));
        _surroundings.Step();
        _witness.Look();
    }
}

void Monkey::PlayWildly(double seconds, bool mayQuit) {
    const Mood mood{.pause = Once(3) ? 0.2 : 1.5,
                    .windowOdds = Once(3) ? 40 : never,
                    .lineOdds = Once(3) && !_plan.isHasty ? 30 : never,
                    .isKeen = !Once(3)};
    for (double end = Time::SinceStart() + seconds; Time::SinceStart() < end;) {
        if (mayQuit && App::IsQuitting()) return;
        // At results one deed in three ends the play. Unless he is hasty, one in three of the rest
        // troubles the line, which makes about 2 in 9.
        const bool isAtResults = Sight::IsAtResults();
        if (isAtResults && Once(resultsOdds)) return;
        if (Once(mood.windowOdds))
            _surroundings.DisturbWindow();
        else if (Once(isAtResults && !_plan.isHasty ? resultsOdds : mood.lineOdds))
            _surroundings.DisturbLine();
        else if (Once(150))
            _surroundings.LetNeighbourSpeak();
        else if (!Sight::IsInMatchScene() && Once(400))
            _surroundings.PassANight();
        else if (Once(200))
            _surroundings.PlayElsewhere();
        else if (Sight::IsInMatchScene() && !UIPopupGroup::IsPopupOpen())
            PlayMatch(mood);
        else
            DoSomething(mood);
        Pass(mood.pause * _chance.NextDouble());
    }
}

void Monkey::DoSomething(const Mood& mood) {
    Object* selected = EventSystem::Selected();
    // With a field selected he writes half the time, otherwise one time in a hundred.
    if (selected && selected->Get<InputField>() ? Once(2) : Once(100)) return Write();
    if (Once(5)) return Fumble();
    TapAButton(mood.isKeen && Sight::Match());
}

void Monkey::PlayMatch(const Mood& mood) {
    // Able to shoot, he does so three times in four. Unable to, he mostly waits half a second.
    if (Sight::CanShoot() && !Once(4)) return Shoot(mood.isKeen);
    if (Once(mood.isKeen ? 60 : 10)) return Fumble();
    if (Sight::CanShoot() || Once(5)) return TapAButton(mood.isKeen || !Once(3));
    Pass(0.5);
}

// The less often he has tapped one, the likelier it is. That leads him into every corner.
void Monkey::TapAButton(bool staysInMatch) {
    auto button = Sight::BestButton([&](const std::string& name) {
        auto known = _diary.taps.find(name);
        // An exponential draw stretched by the root of the taps, so a button's chance falls as 1 /
        // sqrt(1 + taps). With 0 and 8 taps the stretches are 1 and 3, and the fresh button wins
        // three times in four. 1 - NextDouble() keeps the logarithm away from 0.
        double rank = -std::log(1 - _chance.NextDouble()) *
                      std::sqrt(1 + (known == _diary.taps.end() ? 0 : known->second));
        if (HasAny(name, waysToReload)) rank *= 5;
        return staysInMatch && HasAny(name, waysToPause) ? rank + never : rank;
    });
    if (!button) return;
    // A way to pause still comes first if the screen offers nothing else. He then lets it be,
    // unless a popup is open, where it may be the way on.
    if (staysInMatch && HasAny(button->name, waysToPause) && !UIPopupGroup::IsPopupOpen()) return;
    Note("tap", *button);
    Press(*button);
}

void Monkey::Note(const char* deed, const Sight::Button& button) {
    ++_diary.taps[button.name];
    if (!button.view.empty()) ++_diary.views[button.view];
    _witness.Tell(deed, button.name);
}

void Monkey::Press(const Sight::Button& button) {
    const Vector2 place = button.place;
    if (Once(_plan.isHasty ? 1 : 5)) return TapHastily(button);
    const bool isWithTwoFingers = Once(25);
    if (isWithTwoFingers) {
        // The second finger goes down before the tap and up after it, so that the whole tap
        // happens under another touch. Both may be on the same button.
        auto other = Sight::BestButton([&](const std::string&) { return _chance.NextDouble(); });
        _witness.Tell("second finger", other ? other->name : "");
        Vector2 otherPlace = other ? other->place : Anywhere();
        Input::FeedTouch(secondFinger, TouchPhase::Began, otherPlace);
        TapAt(place);
        return Input::FeedTouch(secondFinger, TouchPhase::Ended, otherPlace);
    }
    Drag(place, place, Once(30) ? 0.7 : 0);
}

// Twice or three times within a second, anywhere on the button. Together they must buy only once.
void Monkey::TapHastily(const Sight::Button& button) {
    Pass(reactionTime);
    // The button may have moved or gone while he reacted, so he looks again.
    const std::optional<Sight::Button> seen = Sight::ButtonAt(button.place);
    if (!seen || seen->object != button.object || seen->place != button.place) return;  // nobody aims at it
    // From -0.4 to 0.4 of the length: on a button 200 wide, up to 80 to either side, which leaves
    // out the edges.
    auto somewhere = [this](float length) { return length * float(0.8 * _chance.NextDouble() - 0.4); };
    const Vector2 place = button.place + Vector2{somewhere(button.size.x), somewhere(button.size.y)};
    _witness.Tell("hasty taps", Concat(place.x, ",", place.y));
    const int purchases = _witness.Purchases();
    const double began = Time::SinceStart();
    HastyTaps taps(_witness);
    // Two or three taps are planned, but a long pause may use up the 0.9 s before the last.
    for (int left = _chance.Next(2, 4); left > 0 && Time::SinceStart() - began < longestHaste; --left) {
        // Before the tap, since the tap itself may change what lies there.
        taps.Note(place);
        TapAt(place);
        Pass(longestHaste * _chance.NextDouble());
    }
    if (_witness.Purchases() > purchases + 1) _witness.Complain("Hasty taps have bought twice");
    if (!taps.HaveHitSomethingNew()) return;
    _witness.Tell("hasty tap on something new", taps.Way());
    Pass(0.5);
    // What the taps have set off must settle before the cost is asked for: nothing may block and
    // no call be pending, or else 5 s have passed.
    for (double end = Time::SinceStart() + longestAnswer;
         (Sight::IsBlocked() || BackendClient::PendingCount() > 0) && Time::SinceStart() < end;)
        Pass(0.5);
    if (const std::string cost = taps.Cost(); !cost.empty())
        _witness.Complain(Concat("A hasty tap has cost", cost, " by ", taps.Way()));
}

void Monkey::Fumble() {
    const Vector2 from = Anywhere(), to = Anywhere();
    const std::string way = Concat(from.x, ",", from.y, " to ", to.x, ",", to.y);
    // Two chances in eight each for back, for a tap and, after the switch, for a drag; one each
    // for the wheel and the broken drag.
    switch (_chance.Next(8)) {
        case 0:
        case 1: _witness.Tell("back"); return PressKey("Escape");
        case 2:
        case 3: _witness.Tell("tap anywhere", way); return TapAt(from);
        case 4:
            _witness.Tell("wheel", way);
            Input::FeedPointer(from);
            return Input::FeedWheel(float(_chance.Next(-10, 11)));
        case 5:
            _witness.Tell("broken drag", way);
            Input::FeedTouch(secondFinger, TouchPhase::Began, from);
            Pass(frameTime);
            Input::FeedTouch(secondFinger, TouchPhase::Moved, to);
            Pass(_chance.NextDouble());
            if (Once(2)) PressKey("Escape");
            // The touch that began isn't ended but cancelled, so the drag has no release.
            return Input::CancelTouches();
    }
    _witness.Tell("drag", way);
    Drag(from, to, 0.1);
}

void Monkey::Write() {
    const char* text = texts[_chance.Next(int(std::size(texts)))];
    const char* key = keys[_chance.Next(int(std::size(keys)))];
    _witness.Tell("type", Concat(text, " ", key));
    Input::FeedText(text);
    // The frame in between lets the text be handled before the key arrives.
    Pass(frameTime);
    PressKey(key);
}

void Monkey::Shoot(bool aims) {
    const float angle = aims ? Sight::Match()->LocalPlayerController()->autoShooter->ComputeShootAngle()
                             : float(_chance.Next(-88, 89));
    const Vector2 screen{float(Input::ScreenWidth()), float(Input::ScreenHeight())};
    _witness.Tell("shoot", ToText(angle));
    // The knob is looked for on blind shots and in the tutorial, and used half the time if it is
    // there. A degree moves it by 1/300 of the screen's width: 30 degrees on 1000 pixels make 100.
    if (Object* knob = !aims || GameplayController::Tutorial() ? Find("Slider/Area/Knob") : nullptr;
        knob && Once(2))
        return Drag(PlaceOf(knob), PlaceOf(knob) + Vector2{angle / 300 * screen.x, 0}, 0.05);
    // The finger goes from the middle of the screen against the direction of the shot, as with a
    // sling.
    const Vector2 pull = DragHandler::RotationToVector(angle, PlayerType::Bottom) * (screen.y / 6);
    Drag(screen / 2, screen / 2 - pull, 0.05);
}

// He tries the obvious ways first, and then all others. A match he plays on, or leaves.
void Monkey::TakeAStepBack(std::map<std::string, int>& tried) {
    if (Sight::CanShoot() && (GameplayController::Tutorial() ? !Once(4) : Once(2))) return Shoot(true);
    // A way out starts 3 ahead. After two taps it ranks between -1 and 0, still before an untried
    // button at 0 to 1; after three they are level. The count keeps him from tapping the same
    // button for good.
    auto button = Sight::BestButton([&](const std::string& name) {
        return tried[name] + _chance.NextDouble() - (HasAny(name, waysOut) ? 3 : 0);
    });
    if (button && !Once(4)) {
        ++tried[button->name];
        Note("patient tap", *button);
        TapAt(button->place);
    } else if (!UITivaneMenuGroup::IsInTutorial() && Once(2)) {  // a tour would begin anew
        _witness.Tell("patient back");
        PressKey("Escape");
    } else {
        TapAt(Anywhere());
    }
}

// The game may have slept, had no line, or be older than its server's run. It must know what it has missed
// once he has tapped at rest.
void Monkey::FindMainPage() {
    // The way back is sought twice, since what arrives while he listens may open something over
    // the main page. Until the witness has heard all, it begins again.
    do {
        _surroundings.Calm();
        FindWayBack();
        Pass(Witness::timeToHear);
        FindWayBack();
    } while (!_witness.HasHeardAll());
    // Told before the tap, so that what the tap brings counts as coming after it. The books are
    // compared once he is at rest again.
    _witness.NoteTapAtRest();
    TapAt(freeCorner);
    FindWayBack();
    _surroundings.CompareBooks();
    if (Time::Scale() != 1) throw std::runtime_error("The main page's time runs at another speed");
    _witness.Tell("found main page");
}

void Monkey::FindWayBack() {
    std::map<std::string, int> tried;
    const double end = Time::SinceStart() + longestWayBack;
    for (Pass(1); !Sight::IsAtRest(); Pass(0.7)) {
        if (Time::SinceStart() > end) WaitUntil(Sight::IsAtRest, "a way back to the main page", 0);
        // On the main page but not yet at rest he just waits, as a tap could lead him away again.
        if (!Sight::IsOnMainPage()) TakeAStepBack(tried);
    }
}

void Monkey::StartAMatch() {
    if (Once(2))
        StartADuel();
    else
        SetOut({"/Content/Missions", "/Level ", "/Content/Buttons/Play"});
}

void Monkey::StartADuel() { SetOut({"/Content/Duel", "/Arena Panel(Clone) ("}); }

void Monkey::AbandonADuel() {
    for (double end = Time::SinceStart() + longestSearch;
         Sight::IsInMatchScene() && !Sight::IsVersus() && Time::SinceStart() < end;)
        Pass(0.2);
    // Up to 4 s, so that he may surrender before the fee or after it.
    Pass(4 * _chance.NextDouble());  // the fee is paid after 3 s
    if (!Sight::IsVersus()) return;
    _surroundings.DisturbLine();
    // He repeats the tap while the duel lasts, as one may not be enough with the line in trouble.
    for (double end = Time::SinceStart() + longestSearch; Sight::IsVersus() && Time::SinceStart() < end;
         Pass(0.5))
        TapThe("Content/Surrender");
    Pass(3 * _chance.NextDouble());
    if (!Sight::IsOnMainPage()) return;
    _witness.Tell("another duel at once");
    StartADuel();
}

// The notice that he is online offers it, too.
void Monkey::ChallengeFriend() {
    if (!TapThe("Content/Buttons/Accept"))
        return SetOut({"PageBar/Community", "/Challenge", "/Arena Panel(Clone) ("});
    Pass(1);
    TapThe("/Arena Panel(Clone) (");
}

void Monkey::AcceptLate(double seconds) {
    for (double end = Time::SinceStart() + seconds; Time::SinceStart() < end; Pass(0.5)) {
        auto notice = std::dynamic_pointer_cast<ArenaChallengePopUpDM>(UIPopupGroup::CurrentPopupDM());
        if (!notice || notice->Data->PopUpType() != Challenges::PopUpData::Type::ChallengeReceived) continue;
        if (Once(2)) _surroundings.DisturbLine();
        // The offer may lapse in these 0 to 9 s. Then there is nothing to tap, and he watches for
        // another until his time is up.
        Pass(_chance.Next(10));
        if (TapThe("Content/Buttons/Accept")) return _witness.Tell("accepted");
    }
}

bool Monkey::TapThe(const char* part) {
    auto isIt = [&](const std::string& name) { return name.find(part) != name.npos; };
    // BestButton also returns a button when none fits, hence the second look at its name.
    auto button = Sight::BestButton([&](const std::string& name) { return isIt(name) ? 0 : 1; });
    if (!button || !isIt(button->name)) return false;
    Note("tap", *button);
    TapAt(button->place);
    return true;
}

void Monkey::PlayOn(double seconds) {
    for (double end = Time::SinceStart() + seconds;
         Sight::IsInMatchScene() && !Sight::IsAtResults() && Time::SinceStart() < end; Pass(0.3))
        if (Sight::CanShoot()) Shoot(true);
}

// Popups may come between at any step, and coins or lives be missing: then it is enough that he is told.
void Monkey::SetOut(const std::vector<const char*>& way) {
    for (const char* step : way) {
        auto isIt = [&](const std::string& name) { return name.find(step) != name.npos; };
        // A name that fits lowers the rank by 1, to between -1 and 0, while the others stay at 0
        // to 1. Among several that fit, such as the arenas, chance decides.
        auto button =
            Sight::BestButton([&](const std::string& name) { return _chance.NextDouble() - isIt(name); });
        if (!button || !isIt(button->name)) return;
        Note("set out", *button);
        const Ref present = GlobalManager::Instance();
        TapAt(button->place);
        Pass(1);
        if (!present) return;  // the game has reloaded: much has changed without it
        // Compares pointers, which singles out the first step. It must lead away from the main
        // page; the later ones may fail quietly.
        if (step == way[0] && Sight::IsOnMainPage()) throw std::runtime_error(Concat(step, " does nothing"));
    }
}
