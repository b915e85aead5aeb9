#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>

class TestServer;

// Two whole games, each in a process of its own, and their server in this one. The three share one clock,
// which moves in beats and only as fast as both games make frames: a slow machine changes nothing.
//
//     auto script = [](int seat) {           // in the process of that game, whose app runs
//         GameDriver::Launch();
//         GameDriver::WaitForMenu();
//         GameDriver::Tap("Duel");
//         TwoGames::Note("seen", "yes");
//     };
//     TwoGames games(script);
//     games.RunUntil([&] { return games.NoteOf(0, "seen") == "yes"; });
//     games.Cut(0, 5, TwoGames::Silent);
//     games.RunToEnd();
//
// The app must not run in this process. A script that throws or crashes, and a wait in vain, throw
// std::runtime_error here, with the end of both games' logs.
class TwoGames {
public:
    static constexpr double beat = 0.05;  // seconds; a message to the server and its answer take one
    static constexpr double forGood = 1e9;
    enum Manner {
        Closed,  // both ends learn of it at once, and what is under way is lost
        Silent,  // nothing gets through; a line that neither end has given up then goes on
        Deaf,    // the same, but what the game sends arrives
        Mute,    // the same, but the game still hears
    };
    using Notes = std::map<std::string, std::string>;

    // A game whose script has ended quits. The seed is that of all chance in the three processes.
    explicit TwoGames(const std::function<void(int seat)>& script, int seed = 1);
    ~TwoGames();

    void RunUntil(const std::function<bool()>& isSo, double seconds = 60);  // asked after every beat
    void RunFor(double seconds);
    void RunToEnd(double seconds = 1200);
    void RunTo(const std::string& place);  // lets them pass every meeting before that one
    bool HasEnded(int seat) const;
    double Now() const;
    std::string LastLogs() const;

    TestServer& Server();
    void Cut(int seat, double seconds, Manner manner);  // all lines of that game, and every new one
    bool IsCut(int seat) const;
    void SetDelay(int seat, double seconds);  // each way
    // The machine of the server and game 0 sleeps: neither sees any time pass, until it is all over at once
    // for the server. The other game plays on.
    void Sleep(double seconds);
    // The machine of one game sleeps: no time passes for it, and all that it is sent waits there.
    void SleepAlone(int seat, double seconds);

    const Notes& NotesOf(int seat) const;
    std::string NoteOf(int seat, const std::string& key) const;   // empty when there is none
    void Tell(const std::string& key, const std::string& value);  // to both scripts

    // For the scripts.
    static void Note(const std::string& key, const std::string& value);
    static std::string Told(const std::string& key);
    static void Meet(const std::string& place, double seconds = 120);  // waits until both are there
    // Ends the game, and leaves an empty app on its data folder: to wait in, and to Launch.
    static void Quit();

private:
    struct State;
    std::unique_ptr<State> _state;
};
