#pragma once
#include <map>
#include <optional>
#include "base/random.h"
#include "testing/chatter.h"
#include "testing/host.h"
#include "testing/two_games.h"
#include "trials/two_players/person.h"

// What befalls two friends around their duels, and its judge. He goes by the server's books and by what they
// read: a duel that is being played is not settled, nobody is taken out of one, a win pays its prize,
// trophies and chest, there are never two losers, and two who have said yes meet soon.
class Story {
public:
    using Moment = void (Story::*)();

    explicit Story(int seed);
    void Live(Moment moment);
    std::vector<std::string> Judge();  // ends it
    std::map<std::string, int> counts;

    void DeadLineAtTheFee();      // he gives up and begins another duel, and then the line is back
    void TwoFriendsChallenged();  // the second accepts while the first duel runs
    void LateYes();               // of either, held up by a line or by a notice, while he plays another duel
    void BothSayYes();            // to each other's challenge, over slow lines
    void BothClose();             // their games, one after the other
    void ClockJumps();            // that of the server's machine, and one of them closes his game
    void OneSleeps();             // his machine; the other one waits for him, or closes his game
    void OneGivesUp();            // on the other one, whose line is dead, or whose game is closed
    void OneIsKilled();           // his game; the other one closes his, too, and is soon back in the menu
    void DeadLineAtTheRematch();  // of either or both, or one way only, at the second yes; or one sleeps
    void HostChangesArena();      // once or twice, from the search to the rematch; fees may be on their way

private:
    Random _chance;
    TwoGames _games;
    Host _host;
    std::vector<std::string> _faults;
    std::string _logs;  // at the first fault
    std::string _ids[2];
    std::optional<TestPlayer> _third;  // a friend of the first
    std::optional<Chatter> _thirdsChat;
    int64_t _lastDuelBefore = 0;  // in the server's books
    int _coinsBefore[2] = {};
    bool _wasArenaClosed = false;  // then nobody wins there, but he whose end was booked before
    std::optional<int> _leaver;    // of a duel, before the other one
    int _orders = 0;
    std::string _lastOrder[2];
    double _waitsSince[2] = {}, _nextLook = 0, _nextSign = 0;

    bool Happens(int percent) { return _chance.Next(100) < percent; }
    double Between(double least, double most) { return least + _chance.NextDouble() * (most - least); }
    void Complain(std::string fault);
    void Try(const std::function<void()>& part);  // a failure is a fault

    void Order(int seat, const std::string& wish);
    void Do(int seat, const std::string& wish, double seconds = 60);
    bool IsAt(int seat, const std::string& screen) { return _games.NoteOf(seat, "screen") == screen; }
    void RunUntil(const std::function<bool()>& isSo, double seconds);
    void RunFor(double seconds);
    bool IsDone(int seat) const { return _games.NoteOf(seat, "done") == _lastOrder[seat]; }
    void AwaitScreen(int seat, const std::string& screen, double seconds = 60);
    void AwaitNotice(int seat, const std::string& notice);
    void MeetInADuel();
    void FinishDuels();

    std::vector<SeenDuel> DuelsOf(int seat) const;
    std::optional<GameLog> Booked(int seat, int64_t start);
    bool HasChest(int seat, int64_t start);
    void Look();
    void JudgeDuel(int seat, const SeenDuel& duel);
    void JudgeUnseen(int seat);
    int CoinsOf(int seat);
    void JudgeCoins(int seat);
    void JudgePair(const SeenDuel& first, const SeenDuel& second);
};
