#pragma once
#include "base/ref.h"
#include "trials/monkey/diary.h"

struct LogLine;
class TestServer;

// Watches one run, writes into the diary what was reached, and knows what must not happen.
class Witness : public Referable {
public:
    Witness(const Plan& plan, Diary& diary, TestServer& server);

    double Played() const;  // seconds, in all runs
    void Tell(const std::string& deed, const std::string& detail = "");
    void Look();  // between two deeds; throws when the game is stuck

    void NoteTrouble();  // on the line, just now: calls may fail for a while, and their answers be lost
    void NoteGift() { _areBooksKnown = false; }
    void CompareBooks();
    void CloseDiary(bool isInASave = false);  // the run ends here

private:
    const Plan& _plan;
    Diary& _diary;
    TestServer& _server;
    const double _playedBefore;
    double _lastTrouble = -1e9;
    bool _areBooksKnown = false;  // the game has read them, and has missed nothing since
    bool _hasStarted = false;
    double _lastFree = 0, _lastMove = 0;
    std::string _matchState;

    bool IsTroubled() const;
    bool AreBooksAtRest() const;
    void Complain(const std::string& fault);
    void OnLogLine(const LogLine& line);
    void OnStarted();
    Diary::Notes Belongings() const;
};
