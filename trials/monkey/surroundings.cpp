#include "trials/monkey/surroundings.h"
#include "backend/line/server_route.h"
#include "base/guid.h"
#include "engine/app/app.h"
#include "engine/app/input.h"
#include "engine/app/time.h"
#include "profile/user_profile.h"
#include "profile/user_profile_statistics.h"
#include "protocol/functions/missions.h"
#include "protocol/player/currency.h"
#include "protocol/player/record_keys.h"
#include "server/economy/arenas.h"
#include "server/economy/economy_config.h"
#include "trials/monkey/witness.h"

namespace {
constexpr int neighbours = 4;
constexpr std::pair<int, int> shapes[] = {{540, 960}, {1080, 2400}, {768, 1024}, {1280, 720}, {200, 300}};
constexpr double pauses[] = {0.2, 3, 20, 50, 70};  // seconds; after a minute the game reloads
constexpr Fault faults[] = {Fault::ErrorBefore, Fault::ErrorAfter,  Fault::LostBefore,
                            Fault::LostAfter,   Fault::ScriptError, Fault::NoSession};
constexpr const char* avatars[] = {"sandrel", "wolvane"};

auto AnyOf(const auto& choices, Random& chance) { return choices[chance.Next(int(std::size(choices)))]; }

void AddTrophies(Account& account, int trophies) {
    account.AddStatistic(PlayerStatisticName::Trophies, trophies);
    std::vector<ArenaProgress> arenas = ArenasOf(account);
    for (const ArenaData& arena : account.Config().ArenaConfig.ArenaData)
        if (arena.IsEnabled && arena.UnlockAtRating <= account.Statistic(PlayerStatisticName::Trophies))
            std::ranges::find(arenas, arena.Id, &ArenaProgress::Id)->Unlocked = true;
    account.SetRecord(PlayerDataType::ArenasProgress, arenas);
}
}  // namespace

Surroundings::Surroundings(TestServer& server, Witness& witness, int seed)
    : _server(server), _witness(witness), _chance(seed) {}

void Surroundings::Hide(double seconds) {
    _witness.Tell("hide", ToText(seconds));
    App::SetFocused(false);
    App::SetPaused(true);
    DateTime::SetClock(DateTime::UtcNow().AddSeconds(seconds), {});
    App::SetPaused(false);
    App::SetFocused(true);
}

void Surroundings::DisturbWindow() {
    if (_chance.Next(2) == 0) {
        double seconds = AnyOf(pauses, _chance);
        if (seconds > 10) _witness.NoteTrouble();  // the server drops silent lines
        return Hide(seconds);
    }
    auto [width, height] = AnyOf(shapes, _chance);
    _witness.Tell("resize", Concat(width, " x ", height));
    Input::SetScreen(width, height);
}

void Surroundings::DisturbLine() {
    MendLine();
    _witness.NoteTrouble();
    _troubleEnd = Time::SinceStart() + (_chance.Next(2) ? _chance.Next(1, 5) : _chance.Next(5, 60));
    switch (_chance.Next(5)) {
        case 0: _witness.Tell("kill server"); return _server.Kill();
        case 1: _witness.Tell("cut lines"); return _server.CutLines();
        case 2: _witness.Tell("slow line"); return _server.Delay("", 0.2 + 4 * _chance.NextDouble());
    }
    Fault fault = AnyOf(faults, _chance);
    _witness.Tell("fail calls", ToText(int(fault)));
    _server.Delay("", 0.4);
    _server.chooseFault = [this, fault](const std::string&) {
        return _chance.Next(3) == 0 ? std::optional(fault) : std::nullopt;
    };
}

void Surroundings::MendLine() {
    if (!std::exchange(_troubleEnd, {})) return;
    _witness.Tell("mend line");
    _server.Mend();
    _server.Route()->StartServer();
}

void Surroundings::Step() {
    if (IsLineGood()) return;
    _witness.NoteTrouble();
    if (Time::SinceStart() > *_troubleEnd) MendLine();
}

void Surroundings::Calm() {
    MendLine();
    _neighbour.reset();
    Input::SetScreen(shapes[0].first, shapes[0].second);
}

TestPlayer Surroundings::Neighbour(int number) {
    return TestPlayer(_server, std::string(64, char('1' + number)));
}

// He challenges, answers and goes offline as he likes, and never comes to the room.
void Surroundings::LetNeighbourSpeak() {
    using enum chat::FriendEvent;
    using enum chat::Key;
    if (!IsLineGood() || !UserProfile::Current()) return;
    TestPlayer other = Neighbour(_chance.Next(neighbours));
    const std::string own = UserProfile::Current()->PlayFabId;
    const std::string room = ToText(Guid::New());
    const chat::Body bodies[] = {
        {Challenge, {{ArenaId, "arena_1"}}},
        {ChallengeResponse, {{ArenaId, "arena_1"}}},
        {ChallengeAccept, {{RoomName, room}, {ArenaId, "arena_1"}, {PlayerA, own}, {PlayerB, other.id}}},
        {CantPlayRightNow, {}}};
    const chat::Body body = AnyOf(bodies, _chance);
    _witness.Tell("neighbour", ToText(int(body.type)));
    _neighbour.emplace(_server, other).Send(own, body);
}

void Surroundings::PassANight() {
    UserProfile* player = UserProfile::Current();
    if (!IsLineGood() || !player) return;
    _witness.NoteGift();
    int stars = 0;
    _server.WithAccount(player->PlayFabId, [&](Account& account) {
        account.AddBalance(CurrencyCode::Coins, _chance.Next(5000));
        account.AddBalance(CurrencyCode::Bucks, _chance.Next(200));
        AddTrophies(account, _chance.Next(200));
        stars = account.Statistic(PlayerStatisticName::MissionStars);
        account.AddItem(AnyOf(avatars, _chance), _chance.Next(1, 20));
    });
    TestPlayer own(_server, player->DeviceId), other = Neighbour(_chance.Next(neighbours));
    for (int level = 1 + stars / 3, last = level + _chance.Next(12); level < last; ++level) {
        own.Try(cloud::StartPVEGame{});
        own.Try(cloud::UpdatePVEProgress{Concat("Level", level), 3});
    }
    if (own.id == player->PlayFabId && own.Try(cloud::StartGame{"arena_1", {}, {.Id = other.id}}).result) {
        other.Try(cloud::InviteFriend{{}, {.Id = own.id}});
        if (_chance.Next(2) == 0) own.Try(cloud::AcceptFriend{other.id});
    }
    _witness.NoteTrouble();
    Hide(3600 * _chance.Next(1, 40));
}
