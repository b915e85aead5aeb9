#pragma once
#include <deque>
#include "base/ref.h"
#include "trials/monkey/diary.h"

struct LogLine;
class TestServer;

// Watches one run, writes into the diary what was reached, and knows what must not happen.
class Witness : public Referable {
public:
    Witness(const Plan& plan, Diary& diary, std::string name = "");

    double Played() const;  // seconds, in all runs
    void Tell(const std::string& deed, const std::string& detail = "");
    void Look();  // between two deeds; throws when the game is stuck

    void NoteTrouble();  // on the line, just now: calls may fail for a while, and their answers be lost
    void NoteAbsence(double seconds);  // about to pass; they don't count as played
    void NoteCall(const std::string& call) { ++_diary.calls[call]; }
    void NoteStuck(const std::string& fault);
    void NoteGift() { _areBooksKnown = false; }
    void CompareBooks(TestServer& server);
    void CloseDiary(bool isInASave = false);  // the run ends here

private:
    const Plan& _plan;
    Diary& _diary;
    std::string _name;  // of its game, when there are two
    double _playedBefore;
    double _lastTrouble = -1e9;
    bool _areBooksKnown = false;  // the game has read them, and has missed nothing since
    bool _hasStarted = false;
    double _startUpBegan = 0;
    std::deque<std::string> _lastDeeds;
    double _lastFree = 0, _lastMove = 0;
    std::string _matchState;

    bool IsTroubled() const;
    bool AreBooksAtRest() const;
    void Complain(const std::string& fault);
    void OnLogLine(const LogLine& line);
    void OnStarted();
    Diary::Notes Belongings() const;
};
