/*
 * Holds the state of a duel as read-only properties, bound by name, which DuelScreen alone changes
 * as the match reports its events.
 */
#pragma once
#include "ui/binding/observable_behaviour.h"

class GameplayController;
class GameplayControllerPVP;
struct Sprite;
enum class MatchResult;

// What the duel's interface shows of the match itself: its round, and how it ended.
class DuelScreen : public ObservableBehaviour {
public:
    const std::string& Round() const { return _round; }    // "3/10"
    bool IsSuddenDeath() const { return _isSuddenDeath; }  // the last rounds, counted anew
    bool IsOver() const { return _isOver; }                // shows the end
    // Empty before the first result. A new match resets only IsOver, so the old title and emblem
    // stay until the next result replaces them.
    const std::string& ResultTitle() const { return _resultTitle; }
    const Sprite* ResultEmblem() const { return _resultEmblem; }
    // Becomes true with a result and false again through PlayAgain itself.
    bool CanPlayAgain() const { return _canPlayAgain; }
    void PlayAgain();

    void Awake() override;

private:
    Ref<GameplayControllerPVP> _match;
    std::string _round, _resultTitle;
    const Sprite* _resultEmblem = nullptr;
    bool _isSuddenDeath = false, _isOver = false, _canPlayAgain = false;

    void OnGameStarted(GameplayController* controller);
    // The argument goes unused: the round is read from _match, which has to be set first.
    void ShowRound(GameplayController* controller);
    void OnGameEnded(GameplayController* controller);
    Routine ShowResult();

    BOOST_DESCRIBE_CLASS(DuelScreen, (ObservableBehaviour),
                         (Round, IsSuddenDeath, IsOver, ResultTitle, ResultEmblem, CanPlayAgain, PlayAgain),
                         (), ())
};
