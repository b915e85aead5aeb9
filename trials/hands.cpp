// Plays hands on the whole game, without a window: clicks that tremble, flicks, aims that are taken back, a
// touchpad. A hand is points over time and knows no frames, so it must do the same on every machine. Prints a
// table of what was expected and what happened, and fails when a row is off.
//
//     trial_hands [PART OF A CASE'S NAME]
//
// In every test run:
#include <sys/wait.h>
#include <unistd.h>
#include <cmath>
#include <cstdio>
#include <limits>
#include <map>
#include <numbers>
#include "base/random.h"
#include "config/arena_set.h"
#include "core/game_state_manager.h"
#include "engine/app/app.h"
#include "engine/app/input.h"
#include "engine/app/time.h"
#include "engine/scenes/resources.h"
#include "engine/scenes/scene.h"
#include "engine/ui/canvas.h"
#include "engine/ui/event_system.h"
#include "engine/ui/rect_transform.h"
#include "match/aiming/shoot_handler.h"
#include "match/balls/balls_container.h"
#include "match/level_data.h"
#include "match/player_controller.h"
#include "match/states/shoot.h"
#include "profile/user_profile.h"
#include "profile/user_profile_data.h"
#include "pve/gameplay_controller_pve.h"
#include "pvp/gameplay_controller_pvp.h"
#include "testing/chatter.h"
#include "testing/duel_driver.h"
#include "testing/game_driver.h"
#include "testing/menu_driver.h"
#include "testing/mission_driver.h"
#include "testing/temporary_folder.h"
#include "testing/test_server.h"
#include "ui/framework/ui_popup.h"
#include "ui/framework/ui_tivane_menu.h"
#include "ui/kit/lists.h"

namespace {
Random unevenness(1);
double Uneven(double value) { return value * (0.8 + 0.4 * unevenness.NextDouble()); }

Vector2 WholePixels(Vector2 place) { return {std::round(place.x), std::round(place.y)}; }

// ---- Hands. Times are milliseconds since the hand came, places are pixels.

struct Event {
    double time;
    std::function<void()> feed;
};
using Hand = std::vector<Event>;
constexpr double arrival = 100;

struct Point {
    double time;
    Vector2 place;  // from where the button went down
};

// The mouse has come there a little before. Its button is down from the first point to the last, and while it
// moves it tells so every 8 ms.
Hand Press(Vector2 at, const std::vector<Point>& way) {
    at = WholePixels(at);
    Hand hand{{-arrival, [at] { Input::FeedPointer(at); }},
              {0, [] { Input::FeedButton(PointerButton::Left, true); }}};
    auto move = [&](double time, Vector2 place) {
        hand.push_back({time, [place = at + WholePixels(place)] { Input::FeedPointer(place); }});
    };
    for (size_t i = 1; i < way.size(); ++i) {
        const Point &from = way[i - 1], &to = way[i];
        if (from.place == to.place) continue;
        for (double time = from.time + Uneven(8); time < to.time; time += Uneven(8))
            move(time, Lerp(from.place, to.place, float((time - from.time) / (to.time - from.time))));
        move(to.time, to.place);
    }
    hand.push_back({way.back().time, [] { Input::FeedButton(PointerButton::Left, false); }});
    return hand;
}

Hand Then(Hand hand, double time, const Hand& next) {
    for (const Event& event : next) hand.push_back({time + event.time, event.feed});
    return hand;
}

Hand Click(Vector2 at, Vector2 slip = {}) { return Press(at, {{0, {}}, {40, {}}, {130, slip}}); }

// Takes the end from it: when the finger lifts.
Hand TakeLift(Hand& press) {
    const Hand lift{{0, press.back().feed}};
    press.pop_back();
    return lift;
}

Hand Flick(Vector2 at, Vector2 way) { return Press(at, {{0, {}}, {100, way}}); }

// Of a finger that has nothing to do, anywhere on the board.
Hand IdleStroke(double time) {
    auto somewhere = [](double reach) {
        const double x = unevenness.NextDouble(), y = unevenness.NextDouble();
        return Vector2(float((2 * x - 1) * reach), float((2 * y - 1) * reach));
    };
    const Vector2 bend = somewhere(120);
    Hand hand =
        Press(Vector2{270, 500} + somewhere(130), {{0, {}}, {time / 2, bend}, {time, bend + somewhere(120)}});
    hand.front().time = 0;  // a finger needn't travel there first
    return hand;
}

double IdlePause() { return 0.05 + 0.45 * unevenness.NextDouble(); }  // seconds between two strokes

Hand Wheel(Vector2 steps) {
    return {{0, [steps] { Input::FeedWheel(steps.y, steps.x); }}};
}

Hand FingerTap(Vector2 at) {
    return {{0, [at] { Input::FeedTouch(1, TouchPhase::Began, at); }},
            {90, [at] { Input::FeedTouch(1, TouchPhase::Ended, at); }}};
}

// The fingers move for 0.3 seconds, and then the touchpad lets its wheel run out.
Hand Swipe(Vector2 direction) {
    Hand hand;
    for (double time = 0; time < 800; time += Uneven(10)) {
        const double steps = time < 300 ? 0.05 + 0.25 * time / 300 : 0.3 * std::exp((300 - time) / 120);
        hand = Then(hand, time, Wheel(direction * float(Uneven(steps))));
    }
    return hand;
}

Hand Key(const char* name) {
    return {{0, [name] { Input::FeedKey(name, true); }}, {80, [name] { Input::FeedKey(name, false); }}};
}

// ---- Machines

class Machine {
public:
    explicit Machine(int framesPerSecond) : rate(framesPerSecond) {}
    const int rate;

    // As a window does: what has happened since the last frame is fed before the next one.
    void Play(const Hand& hand) {
        // It may come at any moment of a frame.
        double now = hand.front().time - unevenness.NextDouble() * 1000 / rate;
        for (size_t next = 0; next < hand.size();) {
            const double length = std::exchange(_stall, 0) + Uneven(1000.0 / rate);
            for (now += length; next < hand.size() && hand[next].time <= now; ++next) hand[next].feed();
            Frame(length);
        }
    }
    void Rest(double seconds) {
        for (; seconds > 0; seconds -= 1.0 / rate) Frame(1000.0 / rate);
    }
    Hand Stall(double milliseconds) {
        return {{0, [this, milliseconds] { _stall = milliseconds; }}};
    }

private:
    double _stall = 0;

    // The clock counts a stall whole, but the game only a quarter of a second.
    static void Frame(double milliseconds) {
        if (milliseconds > 250) Time::SetScale(float(250 / milliseconds));
        App::Frame(milliseconds / 1000);
        Time::SetScale(1);
    }
};

// What lies between two hands passes in long frames.
void Pass(double seconds) {
    for (; seconds > 0; seconds -= 0.05) App::Frame(0.05);
}

// ---- The table

using Try = std::function<std::string(Machine&, int number)>;  // tells what happened
struct Case {
    std::string name, expected;
    int tries;  // each comes at another moment of a frame
    Try play;
    int strays = 0;  // so many may go another way, at all rates together
};

bool PlayAll(const std::vector<Case>& cases, std::string_view wanted) {
    bool isSound = true;
    for (const Case& each : cases) {
        int straysLeft = each.strays;
        for (int rate : {60, 20, 15}) {
            if (each.name.find(wanted) == std::string::npos) continue;
            Machine machine(rate);
            std::map<std::string, int> counts;
            for (int number = 0; number < each.tries; ++number) ++counts[each.play(machine, number)];
            std::string happened;
            for (const auto& [what, count] : counts) happened += Concat("  ", count, " x ", what);
            const int strays = each.tries - counts[each.expected];
            straysLeft -= strays;
            const bool holds = strays == 0 || straysLeft >= 0;
            std::printf("%-42s %3d  %-20s %s%s\n", each.name.c_str(), rate, each.expected.c_str(),
                        happened.c_str(), holds ? "" : "  OFF");
            isSound &= holds;
        }
    }
    return isSound;
}

// ---- The menu

// Without money, so that every card tells that it was pressed, and nothing is bought. One friend, and more
// invitations than the list can show.
class Menu : GameDriver {
public:
    explicit Menu(TestServer& server) {
        Launch();
        WaitForMenu();
        TestPlayer own(server, Player().DeviceId);
        for (int number = 0; number < 16; ++number) {
            TestPlayer other(server);
            StartDuel(server, own, other.id);
            other.Call(cloud::InviteFriend{{}, {.Id = own.id}});
            if (number == 0) own.Call(cloud::AcceptFriend{other.id});
        }
        server.WithAccount(own.id, [](Account& account) {
            for (const char* currency : {"SC", "HC"})
                account.AddBalance(currency, -account.Balance(currency));
        });
        GameStateManager::ReloadGame();
        WaitForMenu();
        MenuDriver::WaveAwayOffers();
    }

    static std::vector<Case> Cases() {
        std::vector<Case> cases;
        auto addClicks = [&](const std::string& what, const char* page, const char* button, const char* opens,
                             std::vector<int> slips) {
            for (int slip : slips)
                cases.push_back({Concat(what, ": a click that slips ", slip, " px"), opens, 4,
                                 ClickOn(page, button, float(slip))});
        };
        addClicks("Duel!", "Main", "Content/Duel", "arenas", {0, 6, 12});
        addClicks("Missions", "Main", "Content/Missions", "map", {0, 6, 12});
        addClicks("Shop's card", "Shop", "Chest_Diamond/Card", "popup", {0, 7});
        addClicks("Inventory's card", "Inventory", "Avatar Panel(Clone) (felisko)/Card", "popup", {0, 7});
        addClicks("Friend's row", "Community", "Challenge", "arenas", {0, 7});
        addClicks("Arena's card", "Arenas", "Arena Panel(Clone) (0)/Body", "notice", {0, 7});

        const Hand down = Swipe({0, -1}), wheel = Wheel({0, -1});
        const Case others[] = {
            {"Duel!: a flick of 50 px", "next page", 4, FlickAPage},
            {"Shop: a flick", "as far as at 60", 6, FlickAList},
            {"Shop: a tap on the gliding list", "stops, then presses", 3,
             StopAList("Shop", "Shop/Content/List", {100, 400})},
            {"Friends: a tap on the gliding list", "stops, then presses", 3,
             StopAList("Community", "Duels/List", {465, 400})},
            {"Arenas: a flick", "1 on", 6, OnArenas(Flick(strip, {-120, 0}))},
            {"Arenas: a flick back", "-1 on", 6, OnArenas(Flick(strip, {120, 0}))},
            {"Arenas: a touchpad's swipe down", "1 on", 4, OnArenas(down)},
            {"Arenas: a touchpad's swipe up", "-1 on", 4, OnArenas(Swipe({0, 1}))},
            {"Arenas: a touchpad's swipe sideways", "1 on", 4, OnArenas(Swipe({1, 0}))},
            {"Arenas: two swipes with a pause", "2 on", 4, OnArenas(Then(down, 1200, down), 1)},
            {"Arenas: a mouse wheel's click", "1 on", 4, OnArenas(wheel)},
            {"Arenas: the same after a finger's tap", "1 on", 4,
             OnArenas(Then(FingerTap({270, 900}), 500, wheel))},
            {"Shop: a second tap after 1.2 s", "presses Buy", 4, TapTwice(1200)},
            {"Shop: a hasty one after 0.8 s", "the question waits", 4, TapTwice(800)},
            {"Shop: a double click of 0.3 s", "the question waits", 4, TapTwice(300)},
            {"Escape twice in 1.5 s, with a stall", "goes on", 2, EscapeTwice(1500, 1300)},
            {"Escape twice in 0.3 s", "closes the game", 2, EscapeTwice(300, 0)}};
        cases.insert(cases.end(), std::begin(others), std::end(others));
        return cases;
    }

private:
    static constexpr Vector2 strip{270, 520};  // of arenas

    static UserProfile& Player() { return *UserProfile::Current(); }

    static std::string Page() {
        constexpr const char* pages[] = {"Leaderboards", "Community", "Main", "Shop", "Inventory"};
        return pages[std::lround(UITivaneMenuGroup::NormalizedPosition() * 4)];
    }

    static std::string Screen() {
        if (UIPopupGroup::IsPopupOpen()) return "popup";
        if (Sees("FloatingText/Plate")) return "notice";
        if (Sees("Arenas/Content")) return "arenas";
        if (Sees("Map/Content")) return "map";
        return Page();
    }

    static void GoTo(const std::string& page) {
        while (Sees("FloatingText/Plate")) Pass(0.5);
        UIPopupGroup::CloseAll();
        for (Pass(0.4); !UIMenuGroup::IsTopMenuTivan(); Pass(0.6)) PressKey("Escape");
        const std::string below = page == "Arenas" ? "Main" : page;
        if (Page() != below) MenuDriver::GoTo(below);
        if (page == "Arenas") TapAt(PlaceOf(Find("Duel!"))), Pass(1);
    }

    static Try ClickOn(const char* page, const char* button, float slip) {
        return [=](Machine& machine, int number) {
            GoTo(page);
            const float direction = float(number) * 3 * std::numbers::pi_v<float> / 4;
            machine.Play(
                Click(PlaceOf(Find(button)), Vector2{std::cos(direction), std::sin(direction)} * slip));
            Pass(0.8);
            return Screen();
        };
    }

    static std::string FlickAPage(Machine& machine, int number) {
        GoTo("Main");
        const int way = number % 2 ? 1 : -1;
        machine.Play(Flick(PlaceOf(Find("Duel!")), {float(way * 50), 0}));
        Pass(1);
        return Screen() == (way > 0 ? "Community" : "Shop") ? "next page" : Screen();
    }

    static std::string FlickAList(Machine& machine, int) {
        constexpr float finger = 150;  // pixels
        static float usual = 0;        // canvas units that it moves at 60 frames a second
        GoTo("Shop");
        Ref list = Find("Shop/Content/List")->Get<ScrollRect>();
        list->SetNormalizedPosition({0, 1});
        const float from = list->content->AnchoredPosition().y;
        machine.Play(Flick({270, 400}, {0, finger}));
        machine.Rest(3);
        const float way = list->content->AnchoredPosition().y - from;
        if (usual == 0) usual = way;
        // The last of few frames may hold no more than the end of the flick.
        const bool isUsual = usual > 3 * finger && std::abs(way / usual - 1) < 0.6f;
        return isUsual ? "as far as at 60" : Concat(std::lround(way), " of ", std::lround(usual));
    }

    static Object* ButtonAt(Vector2 place) {
        const std::vector<Ref<Object>> under = EventSystem::ElementsUnder(place);
        return under.empty() ? nullptr : EventSystem::FindHandler<IPointerClickHandler>(under[0]);
    }

    // He presses the button that passes by there.
    static Hand TapOnButton(Vector2 near) {
        auto press = [near] {
            constexpr Vector2 half{0, 15};  // pixels from its edge
            Vector2 place = near;
            while (place.y < 800 &&
                   (!ButtonAt(place - half) || ButtonAt(place - half) != ButtonAt(place + half)))
                place.y += 5;
            Input::FeedPointer(place);
            Input::FeedButton(PointerButton::Left, true);
        };
        return {{0, press}, {90, [] { Input::FeedButton(PointerButton::Left, false); }}};
    }

    static Try StopAList(const char* page, const char* path, Vector2 place) {
        return [=](Machine& machine, int) {
            auto state = [] { return Concat(Screen(), Player().Data->FriendInvitesReceived.size()); };
            GoTo(page);
            Ref list = Find(path)->Get<ScrollRect>();
            list->SetNormalizedPosition({0, 1});
            const std::string before = state();
            machine.Play(Flick({270, 400}, {0, 150}));
            machine.Rest(0.2);
            if (list->velocity.Length() < 200) return "doesn't glide";
            machine.Play(TapOnButton(place));
            const float stopped = list->content->AnchoredPosition().y;
            machine.Rest(1);
            if (state() != before) return "presses";
            if (std::abs(list->content->AnchoredPosition().y - stopped) > 5) return "glides on";
            machine.Play(TapOnButton(place));
            machine.Rest(1);
            return state() == before ? "stops, then is dead" : "stops, then presses";
        };
    }

    // Of the five, it begins where there is room to go too far either way.
    static Try OnArenas(const Hand& hand, int first = 2) {
        return [=](Machine& machine, int) {
            GoTo("Arenas");
            Ref arenas = Find("Arenas/Content/Strip")->Get<SnapList>();
            arenas->JumpTo(float(first));
            Input::FeedPointer(strip);
            machine.Rest(0.5);
            machine.Play(hand);
            machine.Rest(1);
            return Concat(arenas->Page() - first, " on");
        };
    }

    // The question whether to buy this has "Buy" over the card's lower part.
    static Try TapTwice(double pause) {
        return [pause](Machine& machine, int) {
            GoTo("Shop");
            Tap("Bar/Coins");
            Pass(1);
            const Hand tap = Click(PlaceOf(Find("SCPack_2/Card")) - Vector2{0, 85});
            machine.Play(Then(tap, pause, tap));
            Pass(1);
            if (Sees("NotEnoughBucks/Window")) return std::string("presses Buy");
            return Sees("ShopItem/Window") ? "the question waits" : Screen();
        };
    }

    // In a process of its own, which may end.
    static Try EscapeTwice(double pause, double stall) {
        return [=](Machine& machine, int) {
            GoTo("Main");
            const pid_t child = fork();
            if (child == 0) {
                const Hand press = Key("Escape");
                machine.Play(Then(Then(press, 100, machine.Stall(stall)), pause, press));
                _exit(App::IsQuitting());
            }
            int status = 0;
            waitpid(child, &status, 0);
            return status ? "closes the game" : "goes on";
        };
    }
};

// ---- A duel with the bot

class Aiming : GameDriver, DuelDriver {
public:
    std::vector<Case> Cases() {
        constexpr Vector2 pulled{75, -130};
        auto aim = [=](double time, Vector2 end) {
            return std::vector<Point>{{0, {}}, {300, pulled}, {600, pulled}, {600 + time, end}};
        };
        return {{"Aim: a pull", "fires at 30", 3, Pull(aim(0, pulled))},
                {"Aim: taken back in 10 ms", "no shot", 3, Pull(aim(10, {5, -10}))},
                {"Aim: taken back in 60 ms", "no shot", 3, Pull(aim(60, {5, -10}))},
                {"Aim: taken up in 10 ms", "no shot", 3, Pull(aim(10, {5, 60}))},
                {"Aim: a pull from 150 ms before the turn", "fires at 30", 10, PullEarly(pulled * 1.5f)},
                {"Board: idle strokes of 0.25 s", "no shot", 50, PlayAround(250)},
                {"Board: idle strokes of 0.5 s", "no shot", 50, PlayAround(500), 3},
                // Some go on into the turn for long enough: 8 of them on average.
                {"Board: idle strokes of 0.8 s", "no shot", 50, PlayAround(800), 24},
                {"Slider: a click left of its middle", "fires at 45", 3, ClickOnSlider(0.25f)},
                {"Slider: a click right of its middle", "fires at -45", 3, ClickOnSlider(0.75f)}};
    }

private:
    double _timeToTurn = 0;  // seconds from a duel's beginning
    double _turnBegan = 0;   // on the clock
    std::vector<float> _shots;
    Referable _listener;

    Try Pull(const std::vector<Point>& way) {
        return [=, this](Machine& machine, int) {
            Begin();
            return Shoot(machine, Press({270, 520}, way));
        };
    }

    // And until 0.9 seconds after it has come, which now and then is a little later.
    Try PullEarly(Vector2 end) {
        return [=, this](Machine& machine, int) {
            Begin(0.15);
            Hand pull = Press({270, 520}, {{0, {}}, {1050, end}});
            const Hand lift = TakeLift(pull);
            machine.Play(pull);
            while (Time::SinceStart() < _turnBegan + 0.9) machine.Rest(1.0 / machine.rate);
            return Shoot(machine, lift);
        };
    }

    // While the opponent has his turn, and to the end of the stroke in which it becomes the player's.
    Try PlayAround(double strokeTime) {
        return [=, this](Machine& machine, int) {
            Begin(1 + unevenness.NextDouble());
            for (_shots.clear(); !CanShoot() && _shots.empty(); machine.Rest(IdlePause()))
                machine.Play(IdleStroke(strokeTime));
            return _shots.empty() ? "no shot" : "a shot";
        };
    }

    Try ClickOnSlider(float share) {
        return [=, this](Machine& machine, int) {
            Begin();
            const RectTransform& area = *Find("Slider/Area")->Rect();
            const float width = area.Width() * area.RootCanvas()->ScaleFactor();
            return Shoot(machine, Click(PlaceOf(area.object) + Vector2{(share - 0.5f) * width, 0}));
        };
    }

    std::string Shoot(Machine& machine, const Hand& hand) {
        _shots.clear();
        machine.Play(hand);
        machine.Rest(0.3);
        return _shots.empty() ? "no shot" : Concat("fires at ", std::lround(_shots[0] / 5) * 5);
    }

    // A duel that begins with the player's turn: into that, or to a little before it.
    void Begin(double early = 0) {
        if (_timeToTurn == 0)
            for (Load(); !CanShoot(); _timeToTurn += frameTime) Wait(frameTime);
        Load();
        Wait(_timeToTurn + (early > 0 ? -early - arrival / 1000 : 0.5));
    }

    void Load() {
        do {
            Scenes::UnloadAll();
            for (const char* scene : {"UIGameplayPVP", "GameplayPVP"}) Scenes::Load(scene);
        } while (Duel()->StartingPlayer() != Duel()->LocalPlayerController());
        _turnBegan = std::numeric_limits<double>::infinity();
        GameplayStateShoot::onTurnStarted.RemoveAll(&_listener);
        GameplayStateShoot::onTurnStarted.Add(&_listener,
                                              [this](PlayerController*) { _turnBegan = Time::SinceStart(); });
        Duel()->LocalPlayerController()->shootHandler->onMadeShoot.Add(
            &_listener, [this](float angle, PlayerType) { _shots.push_back(angle); });
    }
};

// ---- A mission

class Volleys : GameDriver, MissionDriver {
public:
    std::vector<Case> Cases() {
        return {{"Mission: a pull 0.45 s after the balls", "a shot", 12, PullAtOnce(0.45)},
                {"Mission: a pull 0.8 s after the balls", "a shot", 12, PullAtOnce(0.8)},
                {"Mission: idle strokes of 0.25 s", "no shot", 48, PlayAround(250)},
                {"Mission: idle strokes of 0.5 s", "no shot", 48, PlayAround(500), 3},
                {"Mission: idle strokes of 0.8 s", "no shot", 48, PlayAround(800), 24}};  // as in a duel
    }

private:
    static constexpr int turns = 6;  // in which no brick arrives

    static bool SeesBalls() { return Player()->ballsContainer->childCount() > 0; }

    // Nothing breaks. In every other mission there are many bricks, which take longer until the next turn.
    static void Shoot(int number) {
        if (number % turns == 0) {
            Scenes::UnloadAll();
            LevelWaveData wave;
            for (int x = 0; x < (number / turns % 2 ? 6 : 1); ++x)
                wave.objects.push_back({ObjectType::Brick, x, 0, 999});
            LevelData::current = std::make_shared<LevelData>(LevelData{std::vector(20, wave), 10});
            Scenes::Load("GameplayPVE");
        }
        WaitUntil(CanShoot, "the turn");
        Pass(1);
        Player()->shootHandler->MakeLocalShoot(float(unevenness.Next(-50, 50)));
        Pass(0.2);
    }

    std::string ShotsDuring(const std::function<void()>& play) {
        int shots = 0;
        Player()->shootHandler->onMadeShoot.Add(&_listener, [&](float, PlayerType) { ++shots; });
        play();
        Player()->shootHandler->onMadeShoot.RemoveAll(&_listener);
        return shots ? "a shot" : "no shot";
    }

    // He lets go as soon as he sees his aim.
    Try PullAtOnce(double pause) {
        return [=, this](Machine& machine, int number) {
            Shoot(number);
            WaitUntil([] { return !SeesBalls(); }, "the last ball", 60);
            machine.Rest(pause - arrival / 1000);
            Hand pull = Press({270, 400}, {{0, {}}, {300, {20, -130}}});
            const Hand lift = TakeLift(pull);
            return ShotsDuring([&] {
                machine.Play(pull);
                while (!CanShoot()) machine.Rest(1.0 / machine.rate);
                machine.Rest(0.1);
                machine.Play(lift);
                machine.Rest(0.2);
            });
        };
    }

    // While his balls fly and the bricks move, and to the end of the stroke in which his turn comes.
    Try PlayAround(double strokeTime) {
        return [=, this](Machine& machine, int number) {
            Shoot(number);
            return ShotsDuring([&] {
                for (; !CanShoot(); machine.Rest(IdlePause())) machine.Play(IdleStroke(strokeTime));
            });
        };
    }

    Referable _listener;
};
}  // namespace

int main(int count, char** arguments) try {
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    const std::string_view wanted = count > 1 ? arguments[1] : "";
    TemporaryFolder folder;
    const App::Options options{.headless = true, .dataFolder = folder.path, .cacheFolder = folder.path};
    App::Start(options);
    Input::SetScreen(540, 960);
    Resources::FindAsset<ArenaSet>("ArenaSet")->SelectArena("arena_1");
    bool isSound = PlayAll(Aiming().Cases(), wanted);
    isSound &= PlayAll(Volleys().Cases(), wanted);
    App::Stop();

    App::Start(options);
    TestServer server;
    server.ServeGame();
    isSound &= PlayAll(Menu(server).Cases(), wanted);
    App::Stop();
    return !isSound;
} catch (const std::exception& fault) {
    std::printf("FAILED. %s\n", fault.what());
    return 2;
}
