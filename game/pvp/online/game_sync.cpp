/*
 * Carries a duel's board between two players through the properties of their room. Saving writes
 * the packed match and both damage totals. A property change is unpacked and held in _received,
 * and the match stays as it is until one of the two takes checks and applies it. A newer board
 * replaces the held one, and a take empties it, so SyncRecieved has to be asked first.
 */
#include "pvp/online/game_sync.h"
#include <boost/describe/enum_to_string.hpp>
#include "match/player_controller.h"
#include "pvp/gameplay_controller_pvp.h"
#include "pvp/room/zelmot_game_client.h"

namespace {
constexpr const char *gameKey = "game", *topChargeKey = "topDamageDone",
                     *bottomChargeKey = "bottomDamageDone";

std::optional<Game> GameIn(const rooms::Properties& room) {
    auto value = room.find(gameKey);
    if (value == room.end()) return {};
    return CustomTypes::DeserializeGame(ZelmotGameClient::BytesOf(value->second, CustomTypes::Code::Game));
}
}  // namespace

GameSync::GameSync(ZelmotGameClient& client, GameplayControllerPVP& match) : _client(client), _match(match) {
    client.On(rooms::propertiesChanged).Add(this, &GameSync::OnPropertiesChanged);
}

void GameSync::SaveBoardToProperties(rooms::Properties alongWith) {
    const Game game = Game::Save(_match);
    LogWarning("CurrentPlayer to send: ", boost::describe::enum_to_string(game.CurrentPlayer, ""));
    alongWith[gameKey] = ZelmotGameClient::Pack(CustomTypes::Code::Game, CustomTypes::SerializeGame(game));
    alongWith[topChargeKey] = _match.TopPlayer()->DamageDone();
    alongWith[bottomChargeKey] = _match.BottomPlayer()->DamageDone();
    _client.SetRoomProperties(alongWith);
}

void GameSync::Clear() { _client.SetRoomProperties({{gameKey, rooms::None{}}}); }

void GameSync::OnPropertiesChanged(const rooms::Message& event) {
    auto value = event.room.find(gameKey);
    if (value == event.room.end()) return;
    // None is what Clear writes, and it drops the snapshot held here as well.
    if (std::holds_alternative<rooms::None>(value->second)) return Reset();
    Receive(event.room);
}

void GameSync::Receive(const rooms::Properties& room) {
    auto charge = [&](const char* key) {
        // An absent or wrongly typed total becomes -1, which leaves the verdict to Take.
        const int32_t* damage = rooms::Find<int32_t>(room, key);
        return damage ? *damage : -1;
    };
    if (auto game = GameIn(room))
        _received = {std::move(*game), charge(topChargeKey), charge(bottomChargeKey)};
}

void GameSync::CorrectBoard() { Take(false); }

void GameSync::AdoptBoard() { Take(true); }

void GameSync::Take(bool evenIfEqual) {
    // Emptied before the checks, so a refused snapshot is gone too; with none held, value()
    // throws.
    const auto [game, topCharge, bottomCharge] = std::exchange(_received, std::nullopt).value();
    std::string fault = game.Fault(_match);
    if (!PlayerModel::IsCount(topCharge) || !PlayerModel::IsCount(bottomCharge))
        fault = "charges that can't be";
    if (!fault.empty()) return LogWarning("A snapshot of the other player was refused: ", fault);

    if (evenIfEqual) {
        game.ApplyTo(_match);
    } else if (game != Game::Save(_match)) {
        LogInfo("Game is not synced, syncing");
        game.ApplyTo(_match);
    }
    // Set even when the boards are equal, for the totals arrive beside the Game.
    _match.TopPlayer()->SetDamageDone(topCharge);
    _match.BottomPlayer()->SetDamageDone(bottomCharge);
}

std::optional<Game> GameSync::GetGameFromRoom() const { return GameIn(_client.RoomProperties()); }

void GameSync::LoadBoardFromProperties() {
    // Receive keeps the old snapshot when the room has no readable one, so it must go first.
    Reset();
    Receive(_client.RoomProperties());
}

const std::string& GameSync::RoomName() const { return _client.cachedRoomName; }
