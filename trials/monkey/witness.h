#pragma once
#include <deque>
#include <optional>
#include <set>
#include "base/ref.h"
#include "engine/app/time.h"
#include "trials/monkey/diary.h"

class Account;
class GameplayControllerPVP;
struct GameLog;
struct LogLine;
class TestServer;

// As the server has it: none while it knows no end of that duel.
std::optional<GameLog> BookedDuel(Account& account, int64_t start);

// Watches one run, writes into the diary what was reached, and knows what must not happen.
class Witness : public Referable {
public:
    Witness(const Plan& plan, Diary& diary, std::string name = "");

    double Played() const;  // seconds, in all runs
    void Tell(const std::string& deed, const std::string& detail = "");
    void Look();  // between two deeds; throws when the game is stuck

    void NoteTrouble();  // on the line, just now: calls may fail for a while, and their answers be lost
    void NoteAbsence(double seconds);  // about to pass; they don't count as played
    void NoteNewClock();               // the program is about to end and to start again in this process
    void NoteCall(const std::string& call, const std::string& id);
    int Purchases() const { return int(_purchases.size()); }
    void Complain(const std::string& fault);
    // The duel that he plays: the server's name for it, or 0. It must not be settled yet.
    int64_t PresentDuel() const;
    void NoteStuck(const std::string& fault);
    bool WasAwayForLong() const { return Time::SinceStart() - _lastLongAbsence < 2 * longAbsence; }
    void NoteGift() { _areBooksKnown = false; }
    bool HasHeardAll() const { return Time::SinceStart() - _lastTrouble >= timeToHear; }
    void NoteTapAtRest() { _areBooksKnown = true; }  // once it has: the game reads anew what it has missed
    void CheckResults(TestServer& server);           // right after a start
    bool CompareBooks(TestServer& server);           // false while the game need not know them
    bool AreBooksAtRest() const;
    void CloseDiary(bool isInASave = false);  // the run ends here
    virtual bool IsTroubled() const;          // on the line, or it was a moment ago

    static constexpr double longAbsence = 35;  // seconds: the rest of the 40 may have passed before
    static constexpr double timeToHear = 4;    // seconds until a line that was cut has told what was missed

private:
    const Plan& _plan;
    Diary& _diary;
    std::string _name;  // of its game, when there are two
    double _playedBefore;
    double _lastTrouble = -1e9, _lastLongAbsence = -1e9, _lastAgreedRematch = -1e9;
    bool _areBooksKnown = false;  // the game has read them, and has missed nothing since
    bool _hasStarted = false;
    bool _hasSurrendered = false;  // by his own finger, the duel under way
    bool _hasJustStarted = false;
    double _startUpBegan = 0;
    int _duelsToCompare = 0;           // that he has ended since the last comparison of the books
    std::set<std::string> _purchases;  // the ids of their messages
    std::deque<std::string> _lastDeeds;
    double _lastFree = 0, _lastMove = 0;
    double _noticeBegan = 1e9, _lastTeller = -1e9;  // the one that floats now; a match or popup
    std::string _matchState;
    std::optional<ShownResult> _justDecided;  // a duel's; a kill within the same frame may still take it

    void OnLogLine(const LogLine& line);
    void OnStarted();
    void CheckUntold();
    void NoteResult(ShownResult result);
    bool IsBooked(Account& account, const ShownResult& shown) const;
    void OnDuelStarted(const GameplayControllerPVP& duel);
    Diary::Notes Belongings() const;
};
