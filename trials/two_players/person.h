#pragma once
#include "base/describe.h"
#include "base/ref.h"
#include "testing/duel_driver.h"
#include "testing/game_driver.h"
#include "testing/menu_driver.h"

// A duel as its player has lived it.
struct SeenDuel {
    int64_t start = 0;  // the server's name for it
    std::string room;   // empty against the bot
    // "won", "lost", "drawn", "given up", "taken away", "closed" or "cut off"; empty until then.
    std::string end;
    std::string read;  // the word on the screen after it
    BOOST_DESCRIBE_CLASS(SeenDuel, (), (start, room, end, read), (), ())
};

// One who plays by what he sees, and goes on as the screen leads him: he shoots when it is his turn, reads
// how a duel has ended and goes home, tries again when there is no connection, and puts away mere notices.
// What else he does, the story orders. He notes his "screen", his "coins", the "notice" that asks him
// something, and each "duel N".
class Person : public Referable, GameDriver, MenuDriver {
public:
    explicit Person(int seat);
    void Live();  // until the story is over

private:
    int _seat;
    std::string _lastOrder, _wish;
    DuelDriver _hands;
    SeenDuel _duel;
    int _duels = 0;
    bool _isClosed = false, _givesUp = false, _wantsRematch = false;
    double _waitsSince = 0, _resultsSince = 0, _felledAt = 0;

    void GoOn();
    bool Fulfil();  // his wish; false while it isn't yet
    bool FindADuel();
    bool Challenge(const std::string& friendId);
    bool GiveUp();
    bool FellOne();
    bool AskForRematch();
    void Close();
    bool AnswerNotice(bool wantsToPlay);
    void LeaveResults();
    void Listen();
    void NoteDuel();
    void NoteCoins();
};
