/*
 * Runs two games as forked processes against one TestServer in the test's process, all in step on
 * simulated time. A socket pair joins each game to the test, and Channel carries parcels over it.
 * In each beat the test hears the games out, hands the server what has arrived, steps it and sends
 * back the answers, while a game blocks until it is told that the beat is over. Delays and cuts
 * act on the queues in Seat, between the two. Note sends a text from a game to the test, and Tell
 * one to both games.
 */
#include "testing/two_games.h"
#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>
#include <csignal>
#include <deque>
#include <ranges>
#include "backend/backend_client.h"
#include "backend/line/server_route.h"
#include "base/date_time.h"
#include "base/file.h"
#include "base/guid.h"
#include "base/random.h"
#include "engine/app/app.h"
#include "engine/app/time.h"
#include "testing/game_driver.h"
#include "testing/temporary_folder.h"
#include "testing/test_server.h"

namespace {
constexpr size_t shownLog = 2500;  // bytes

// What the processes tell each other. In each beat a game sends its parcels, and then gets the server's.
struct Parcel {
    // Open and EndOfScript come only from a game; Message, Close, Note and EndOfBeat go both ways.
    enum Kind : int32_t { Open, Message, Close, Note, Failure, EndOfBeat, EndOfScript } kind;
    // The number of the line or, in a Note, the length of the key.
    int32_t line = 0;
    std::string text = {};
};

// Frames parcels on a stream: three int32 as the head, then the text. It owns the socket, so it
// can't be copied.
class Channel {
public:
    explicit Channel(int socket) : _socket(socket) {}
    Channel(const Channel&) = delete;
    ~Channel() { close(_socket); }

    // Only gathers; nothing leaves before Flush.
    void Put(const Parcel& parcel) {
        const int32_t head[] = {parcel.kind, parcel.line, int32_t(parcel.text.size())};
        _unsent.append(reinterpret_cast<const char*>(head), sizeof head) += parcel.text;
    }
    void PutNote(const std::string& key, const std::string& value) {
        // "at" and "goal" travel as 2 and "atgoal", 12 bytes of head and 6 of text. KeepNote
        // splits them by the length, so no character is forbidden in a key.
        Put({Parcel::Note, int32_t(key.size()), key + value});
    }
    void Flush() {
        for (size_t sent = 0; sent < _unsent.size();) {
            // May take only a part, hence the loop. MSG_NOSIGNAL makes writing to an ended process
            // an error instead of a SIGPIPE, which would kill the test.
            ssize_t count = send(_socket, _unsent.data() + sent, _unsent.size() - sent, MSG_NOSIGNAL);
            if (count <= 0) break;
            sent += size_t(count);
        }
        _unsent.clear();
    }
    // Blocks until a whole parcel is there. When the stream ends, even within a parcel, the answer
    // is a Failure.
    Parcel Take() {
        int32_t head[3];
        if (!Fill(sizeof head)) return {Parcel::Failure, 0, "its process has ended"};
        _unread.copy(reinterpret_cast<char*>(head), sizeof head);
        if (!Fill(sizeof head + size_t(head[2]))) return {Parcel::Failure, 0, "its process has ended"};
        Parcel parcel{Parcel::Kind(head[0]), head[1], _unread.substr(sizeof head, size_t(head[2]))};
        _unread.erase(0, sizeof head + parcel.text.size());
        return parcel;
    }

private:
    int _socket;
    std::string _unsent, _unread;

    bool Fill(size_t size) {
        // One read may bring several parcels; what is left over stays in _unread for the next
        // Take.
        for (char bytes[4096]; _unread.size() < size;) {
            ssize_t count = read(_socket, bytes, sizeof bytes);
            if (count <= 0) return false;
            _unread.append(bytes, size_t(count));
        }
        return true;
    }
};

void KeepNote(TwoGames::Notes& notes, const Parcel& note) {
    notes[note.text.substr(0, size_t(note.line))] = note.text.substr(size_t(note.line));
}

// ---- In the process of a game

class GameEnd : public ServerRoute, public std::enable_shared_from_this<GameEnd> {
public:
    Channel channel;
    TwoGames::Notes told;

    explicit GameEnd(int socket) : channel(socket) {}

    std::unique_ptr<Line> Open(const std::string& service) override {
        // The line counts as open at once, without word from the server. If it can't be kept, a
        // Close arrives later.
        channel.Put({Parcel::Open, ++_lastLine, service});
        return std::make_unique<NearLine>(*this, _lastLine);
    }
    std::string Key() const override { return "test"; }

    void StartApp(const std::string& folder) {
        App::Start({.headless = true, .dataFolder = folder, .cacheFolder = folder + "/cache"});
        BackendClient::SetRoute(shared_from_this());
        // Goes back with the app's time at each start. Otherwise KeepTime would exchange nothing
        // until the new time had caught up with the old.
        _beats = 0;
        App::Post([this] { KeepTime(); });
    }

    void KeepTime() {
        App::Post([this] { KeepTime(); });
        // One exchange for each beat of the game's time: a frame that spans three beats makes
        // three in a row, a shorter one perhaps none.
        for (; double(_beats) * TwoGames::beat <= Time::SinceStart(); ++_beats) {
            channel.Put({Parcel::EndOfBeat});
            // Must come before Take, or the game and the test would wait for each other.
            channel.Flush();
            for (Parcel parcel; (parcel = channel.Take()).kind != Parcel::EndOfBeat;) Take(parcel);
        }
    }

private:
    // Enters itself in _lines and strikes itself out when destroyed, so no pointer there outlives
    // its line. The GameEnd must outlive them all.
    struct NearLine : Line {
        GameEnd& end;
        int number;
        std::deque<std::string> unread;
        bool isClosed = false;

        NearLine(GameEnd& end, int number) : end(end), number(number) { end._lines[number] = this; }
        ~NearLine() override {
            end.channel.Put({Parcel::Close, number});
            end._lines.erase(number);
        }
        State GetState() const override { return isClosed ? State::Closed : State::Open; }
        std::string Failure() const override { return "cut"; }
        void Send(std::string message) override {
            end.channel.Put({Parcel::Message, number, std::move(message)});
        }
        std::optional<std::string> Receive() override {
            // Looks at the queue and not at isClosed, so messages that came before the close can
            // still be read.
            if (unread.empty()) return {};
            std::string message = std::move(unread.front());
            unread.pop_front();
            return message;
        }
    };

    std::map<int, NearLine*> _lines;
    // Does not start again in StartApp, so a parcel for a line from before a restart finds no
    // match and is dropped.
    int _lastLine = 0;
    int64_t _beats = 0;

    void Take(const Parcel& parcel) {
        if (parcel.kind == Parcel::Failure) _exit(1);
        if (parcel.kind == Parcel::Note) return KeepNote(told, parcel);
        auto line = _lines.find(parcel.line);
        // The test may close a line twice, or one that the game has already destroyed; both are
        // ignored here.
        if (line == _lines.end() || line->second->isClosed) return;
        if (parcel.kind == Parcel::Close)
            line->second->isClosed = true;
        else
            line->second->unread.push_back(parcel.text);
    }
};

std::shared_ptr<GameEnd> gameEnd;

[[noreturn]] void BeGame(int socket, const std::string& folder, int64_t seed,
                         const std::function<void()>& script) {
    // A forked game also holds a copy of the test's end of its socket, so its read would not end
    // with the test. This signal ends the game instead.
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    // Seed 1 gives the games 3 and 4 and the server 5, and seed 2 begins at 6, so no two of them
    // share a sequence.
    Guid::SeedForTests(uint64_t(seed));
    SharedRandom::Seed(int32_t(seed));
    gameEnd = std::make_shared<GameEnd>(socket);
    try {
        gameEnd->StartApp(folder);
        script();
        App::Stop();
        BackendClient::SetRoute(nullptr);
        // Comes after App::Stop and the release of the route, because lines destroyed there still
        // put their Close, and Hear reads nothing past this parcel.
        gameEnd->channel.Put({Parcel::EndOfScript});
    } catch (const std::exception& error) {
        gameEnd->channel.Put({Parcel::Failure, 0, error.what()});
    }
    gameEnd->channel.Flush();
    // Runs no destructors. This process has a copy of the test's State, and in game 1 that holds
    // the process number of game 0, which ~Seat would kill.
    _exit(0);
}

// ---- In the process of the server

double now;  // seconds

// A game as seen from here, and the way between it and the server.
struct Seat {
    struct UnderWay {
        double arrivesAt;
        Parcel parcel;
    };

    pid_t process = 0;
    std::optional<Channel> channel;
    bool hasEnded = false;
    TwoGames::Notes notes;
    std::map<int, std::unique_ptr<Line>> lines;
    // Taken only from the front, so the order holds even when the delay shrinks: a parcel due at
    // 12 keeps back a later one due at 11.
    std::deque<UnderWay> toServer, toGame;
    double delay = 0, cutUntil = 0, sleepsUntil = 0;
    TwoGames::Manner manner = TwoGames::Closed;

    ~Seat() {
        // Neither 0 nor -1 may reach kill, where they mean the whole process group and every
        // process it may signal.
        if (process <= 0) return;
        kill(process, SIGKILL);
        waitpid(process, nullptr, 0);
    }

    bool IsCut() const { return now < cutUntil; }
    // Names the manner of cut that leaves a direction open: Deaf the one to the server, Mute the
    // one to the game. Parcels held back stay queued until the cut is over.
    bool Lets(TwoGames::Manner through) const { return !IsCut() || manner == through; }

    // Waits for the end of the game's beat. Answers why it has failed, if it has.
    std::optional<std::string> Hear() {
        // A game that has ended is not read again, so its closed socket does not count as a
        // failure.
        while (!hasEnded) {
            Parcel parcel = channel->Take();
            switch (parcel.kind) {
                case Parcel::EndOfBeat: return {};
                case Parcel::EndOfScript: hasEnded = true; break;
                case Parcel::Failure: hasEnded = true; return parcel.text;
                case Parcel::Note: KeepNote(notes, parcel); break;
                default: toServer.push_back({now + delay, std::move(parcel)});
            }
        }
        return {};
    }

    void CarryToServer(TestServer& server) {
        // Repeated in each beat of the cut, so that a line opened meanwhile is closed too, before
        // the server hears of it.
        if (IsCut() && manner == TwoGames::Closed) CloseAll();
        for (; Lets(TwoGames::Deaf) && !toServer.empty() && toServer.front().arrivesAt <= now;
             toServer.pop_front()) {
            Parcel& parcel = toServer.front().parcel;
            if (parcel.kind == Parcel::Open)
                lines[parcel.line] = server.Route()->Open(parcel.text);
            else if (parcel.kind == Parcel::Close)
                lines.erase(parcel.line);
            else if (auto line = lines.find(parcel.line); line != lines.end())
                line->second->Send(std::move(parcel.text));
        }
    }

    void CarryToGame() {
        std::erase_if(lines, [this](const auto& each) {
            const auto& [number, line] = each;
            // Emptied before the state is asked, so the last answers of a closing line still go
            // out ahead of its Close.
            while (auto message = line->Receive())
                toGame.push_back({now + delay, {Parcel::Message, number, *message}});
            if (line->GetState() != Line::State::Closed) return false;
            toGame.push_back({now + delay, {Parcel::Close, number}});
            return true;
        });
        for (; Lets(TwoGames::Mute) && !toGame.empty() && toGame.front().arrivesAt <= now; toGame.pop_front())
            channel->Put(toGame.front().parcel);
        // Sent during a cut as well, since the game stands still in KeepTime until it comes.
        channel->Put({Parcel::EndOfBeat});
        channel->Flush();
    }

    void CloseAll() {
        for (const auto& [number, line] : std::exchange(lines, {})) channel->Put({Parcel::Close, number});
        // A line whose Open is still queued is not in `lines` yet, so the line of each lost parcel
        // is closed too.
        for (auto* way : {&toServer, &toGame})
            for (const UnderWay& lost : std::exchange(*way, {}))
                channel->Put({Parcel::Close, lost.parcel.line});
    }
};
}  // namespace

struct TwoGames::State {
    // Declared first and so destroyed last, after the seats have killed the processes that write
    // into it.
    TemporaryFolder folder;
    std::optional<TestServer> server;
    Seat seats[2];
    std::string lastMeeting;
    double serverSleepsUntil = 0;
};

TwoGames::TwoGames(const std::function<void(int)>& script, int seed) : _state(std::make_unique<State>()) {
    // Text still buffered would be copied into each child and could be printed again there.
    std::fflush(nullptr);
    for (int number : {0, 1}) {
        Seat& seat = _state->seats[number];
        int sockets[2];
        if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, sockets) != 0 || (seat.process = fork()) < 0)
            throw std::runtime_error("Can't start a game");
        if (seat.process == 0)
            BeGame(sockets[1], Concat(_state->folder.path, "/", number), 3 * int64_t(seed) + number,
                   [&] { script(number); });
        // Has to happen before the next fork. If game 1 inherited this end, the test would not see
        // the stream of game 0 end.
        close(sockets[1]);
        seat.channel.emplace(sockets[0]);
    }
    // The clock is shared by the whole process, so only one TwoGames can run at a time.
    now = 0;
    const DateTime start = DateTime::UtcNow();
    DateTime::SetRunClock([] { return now; }, true);
    DateTime::SetClock(start, {});
    Guid::SeedForTests(uint64_t(3 * int64_t(seed) + 2));
    _state->server.emplace(TestServer::Options{.seed = seed});
}

TwoGames::~TwoGames() = default;

void TwoGames::RunUntil(const std::function<bool()>& isSo, double seconds) {
    for (const double limit = now + seconds; !isSo(); now += beat) {
        if (now > limit) throw std::runtime_error(Concat("Waited in vain for ", seconds, " s", LastLogs()));
        // Made anew in each beat, because a filter view may remember its first element. A seat
        // left out gets no end of beat, so its game stands still, and its time with it.
        auto awake = std::views::filter(_state->seats, [](Seat& seat) { return now >= seat.sleepsUntil; });
        for (Seat& seat : awake)
            if (auto failure = seat.Hear())
                throw std::runtime_error(
                    Concat("Game ", &seat - _state->seats, " has failed: ", *failure, LastLogs()));
        // While the server sleeps, parcels pile up in toServer, and the games that are awake still
        // get their beats.
        if (now >= _state->serverSleepsUntil) {
            for (Seat& seat : awake) seat.CarryToServer(Server());
            Server().Step();
        }
        for (Seat& seat : awake) seat.CarryToGame();
    }
}

void TwoGames::RunFor(double seconds) {
    RunUntil([end = now + seconds] { return now >= end; }, seconds + 1);
}

void TwoGames::RunToEnd(double seconds) {
    RunUntil([this] { return HasEnded(0) && HasEnded(1); }, seconds);
}

void TwoGames::RunTo(const std::string& place) {
    auto isThere = [&] {
        if (HasEnded(0) && HasEnded(1)) return true;
        const std::string at = NoteOf(0, "at");
        if (at != NoteOf(1, "at")) return false;
        // Games that meet at an earlier place are sent on, once for each meeting. At the wanted
        // place nothing is told, so both stay there until the next RunTo finds them at a place it
        // doesn't want.
        if (at != place && std::exchange(_state->lastMeeting, at) != at) Tell("both at", at);
        return at == place;
    };
    RunUntil(isThere, 1200);
}

bool TwoGames::HasEnded(int seat) const { return _state->seats[seat].hasEnded; }

double TwoGames::Now() const { return now; }

std::string TwoGames::LastLogs() const {
    std::string logs;
    for (int number : {0, 1}) {
        std::string log = ReadFile(Concat(_state->folder.path, "/", number, "/logs/game.log"));
        logs += Concat("\n---- game ", number, "\n", log.substr(log.size() - std::min(log.size(), shownLog)));
    }
    return logs;
}

TestServer& TwoGames::Server() { return *_state->server; }

void TwoGames::Cut(int seat, double seconds, Manner manner) {
    // With 0 seconds a running cut ends at once, as now < now is false.
    _state->seats[seat].cutUntil = now + seconds;
    _state->seats[seat].manner = manner;
}

bool TwoGames::IsCut(int seat) const { return _state->seats[seat].IsCut(); }

// Counts for parcels from now on and in each direction, so 0.2 adds at least 0.4 s to a question
// with its answer.
void TwoGames::SetDelay(int seat, double seconds) { _state->seats[seat].delay = seconds; }

void TwoGames::Sleep(double seconds) {
    // Halts the server and game 0 while game 1 goes on, and lets the time pass. SleepAlone only
    // sets the mark and returns.
    _state->serverSleepsUntil = now + seconds;
    SleepAlone(0, seconds);
    RunFor(seconds);
}

void TwoGames::SleepAlone(int seat, double seconds) { _state->seats[seat].sleepsUntil = now + seconds; }

const TwoGames::Notes& TwoGames::NotesOf(int seat) const { return _state->seats[seat].notes; }

std::string TwoGames::NoteOf(int seat, const std::string& key) const {
    auto note = NotesOf(seat).find(key);
    return note == NotesOf(seat).end() ? "" : note->second;
}

void TwoGames::Tell(const std::string& key, const std::string& value) {
    for (Seat& seat : _state->seats) seat.channel->PutNote(key, value);
}

void TwoGames::Note(const std::string& key, const std::string& value) {
    // Works only in a game's process, where gameEnd is set. The note leaves with the next beat.
    gameEnd->channel.PutNote(key, value);
}

std::string TwoGames::Told(const std::string& key) { return gameEnd->told[key]; }

void TwoGames::Meet(const std::string& place, double seconds) {
    // Waits until the test has seen both games here and sends them on. Two meetings in a row need
    // different names, as the last "both at" stays in force.
    Note("at", place);
    GameDriver::WaitUntil([&] { return Told("both at") == place; }, place, seconds);
}

void TwoGames::Quit() {
    // Asked before the stop, so that the app starts again on the same data.
    const std::string folder = App::DataFolder();
    App::Stop();
    gameEnd->StartApp(folder);
}
