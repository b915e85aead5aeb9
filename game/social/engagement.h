#pragma once
#include <optional>
#include <string>
#include <vector>
#include "base/event.h"
#include "core/singleton.h"

class GameplayController;

// The one thing that the player is engaged in: nothing, the friends who may still say yes to him, or a duel.
// Whatever begins ends what was before, and those who wait are told. All that arrives is held against it.
class Engagement : public Singleton<Engagement> {
public:
    static inline Event<const std::string&> onLeft;      // the id of a friend who now waits in vain
    static inline Event<const std::string&> onNoAnswer;  // the id of one who has let his time pass

    // A duel: from the moment when its opponent is found, or a friend's room is known, until its scene is
    // left. Its search is a part of it, but ends nothing yet.
    static bool IsInDuel() { return Instance() && Instance()->_opponentId; }
    static bool IsWith(const std::string& playerId) {
        return IsInDuel() && Instance()->_opponentId == playerId;
    }
    static bool IsFetched() { return Instance() && Instance()->_isFetched; }
    static bool IsAtRest();  // he stays in the menu, holds and types nothing, and no popup or advert is open

    void Start() override;
    void Update() override;

    // The player's word that he will play with a friend in an arena: he has asked for it, or has said yes. It
    // holds for a minute. Only an accept that matches one may take him away.
    void GiveWord(const std::string& friendId, const std::string& arenaId);
    void TakeWordBack(const std::string& friendId);
    void RenewWord(const std::string& friendId);  // the friend has answered, and waits in turn
    bool HasWord(const std::string& friendId, const std::string& arenaId) const;
    float TimeLeft(const std::string& friendId) const;  // seconds; 0 without a word to him

    void GoToRoomOf(const std::string& friendId);  // from wherever he is, by way of the menu
    void StayHere();                               // he can't go, after all

private:
    struct Word {
        std::string friendId, arenaId;
        double givenAt;
        Ref<GameplayController> match;  // in which he gave it: he has read there what a duel ends
        float TimeLeft() const;
    };

    std::vector<Word> _words;
    std::optional<std::string> _opponentId;  // empty in a search
    bool _isFetched = false;                 // and not yet on the last part of the way

    void BeginDuel(const std::string& opponentId);
    void LeaveAll();  // who still wait for him

    BOOST_DESCRIBE_CLASS(Engagement, (Singleton<Engagement>), (), (), ())
};
