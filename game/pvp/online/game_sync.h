#pragma once
#include <optional>
#include "base/ref.h"
#include "protocol/rooms/room_messages.h"
#include "pvp/online/game.h"

class ZelmotGameClient;

// Publishes the snapshot of a duel in its room, and holds the one that the other player has published. The
// charges of both skills travel beside it.
class GameSync : public Referable {
public:
    GameSync(ZelmotGameClient& client, GameplayControllerPVP& match);

    void SaveBoardToProperties(rooms::Properties alongWith = {});  // in one request
    void Clear();                                                  // the room forgets its snapshot

    bool SyncRecieved() const { return _received.has_value(); }
    // Both use up the one received. One that can't be is logged, and changes nothing.
    void CorrectBoard();  // only if it differs
    void AdoptBoard();
    void Reset() { _received.reset(); }
    // Spare from here on: no caller in the game yet.
    std::optional<Game> GetGameFromRoom() const;  // as the room has it now
    void LoadBoardFromProperties();               // receives that one, as when it was published
    const std::string& RoomName() const;

private:
    struct Received {
        Game game;
        int topCharge, bottomCharge;
    };

    ZelmotGameClient& _client;
    GameplayControllerPVP& _match;
    std::optional<Received> _received;

    void OnPropertiesChanged(const rooms::Message& event);
    void Receive(const rooms::Properties& room);
    void Take(bool evenIfEqual);
};
