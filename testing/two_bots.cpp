/*
 * Lets two game processes play PVP duels against one server, and finds where the three disagree.
 * In each game a Bot waits for the word "go", hooks into the duel's events and runs frames until
 * its matches are over, sending what it sees as notes. The test's process never touches the bots;
 * it reads their notes and the server's accounts. The constructor evens out both accounts before
 * it gives the word, so it must come first. Faults belongs after the end of both scripts, because
 * a bot notes its books last.
 */
#include "testing/two_bots.h"
#include "backend/backend_client.h"
#include "base/log_event.h"
#include "core/game_state_manager.h"
#include "engine/app/app.h"
#include "engine/app/time.h"
#include "engine/scenes/resources.h"
#include "match/aiming/ai.h"
#include "match/aiming/drag_handler.h"
#include "match/aiming/shoot_handler.h"
#include "match/player_controller.h"
#include "match/skill.h"
#include "profile/items/base_item_set.h"
#include "profile/user_profile.h"
#include "profile/user_profile_data.h"
#include "profile/user_profile_inventory.h"
#include "profile/user_profile_statistics.h"
#include "pvp/end_game_pvp.h"
#include "pvp/gameplay_controller_pvp.h"
#include "pvp/network_game_controller.h"
#include "pvp/online/online_duel.h"
#include "pvp/online/reconnect.h"
#include "pvp/online/shoot_online.h"
#include "pvp/room/zelmot_game_client.h"
#include "server/economy/arenas.h"
#include "social/friend_item.h"
#include "testing/game_driver.h"
#include "testing/test_server.h"

namespace {
// The server's account and the game's inventory both start from this sum, so their balances can be
// compared to the coin.
constexpr int coins = 100'000;
constexpr float longestThought = 1.5f;  // seconds before a bot aims

// Both sides of CompareBooks are made here because they are compared as text: (99500, 2, 1, 30)
// gives "99500 coins, 2 games, 1 wins, 30 trophies".
std::string Books(int balance, int games, int wins, int trophies) {
    return Concat(balance, " coins, ", games, " games, ", wins, " wins, ", trophies, " trophies");
}

// Plays one seat, in its process, and notes what happens.
class Bot : public Referable {
public:
    // The order matters. The id must be noted before the wait, since the test says "go" only when
    // it has both ids and has set up the accounts. Equip and Listen must be done before Play
    // enters the scene, or the creation of the controller goes unheard. Seed 1 gives the seats the
    // chances 2 and 3, seed 2 gives 4 and 5.
    Bot(const TwoBots::Options& options, int seat)
        : _options(options), _player(options.players[seat]), _chance(2 * options.seed + seat) {
        GameDriver::Launch();
        GameDriver::WaitForMenu();
        TwoGames::Note("id", Profile().PlayFabId);
        GameDriver::WaitUntil([] { return !TwoGames::Told("go").empty(); }, "the other game");
        Equip();
        Listen();
        if (options.prepare) options.prepare(seat);
    }

    void Play() {
        GameStateManager::GoToState(GameStateType::GamePVP);
        GameDriver::WaitUntil([this] { return bool(_duel); }, "the duel's scene");
        std::string noted;
        // The reference turns false when the duel's scene goes, which ends the loop without
        // IsDone. The phase is noted after the frame, so "gone" is still sent.
        while (_duel && !IsDone()) {
            App::Frame(_player.frameTime);
            if (std::string phase = Phase(); phase != noted) TwoGames::Note("phase", noted = phase);
        }
        // The request to end the game was made, but the duel went away before onGameEnded could
        // confirm it.
        if (_isReporting) AwaitResultInMenu();
        UserProfileStatistics& statistics = *Profile().Statistics;
        TwoGames::Note("books", Books(Profile().Inventory->SoftCurrency(), statistics.TotalGames(),
                                      statistics.TotalWins(), statistics.Trophies()));
    }

private:
    const TwoBots::Options& _options;
    const TwoBots::Player& _player;
    Random _chance;
    Ref<GameplayControllerPVP> _duel;
    bool _isReporting = false;
    // Kept for the time after the duel is gone, when its result may still have to be noted under
    // the right number.
    int _match = 0;
    // Empty except while results are shown. IsDone measures from it, and a rematch clears it.
    std::optional<double> _resultsSince;
    std::map<std::string, int> _counts;

    static UserProfile& Profile() { return *UserProfile::Current(); }
    // Sends the new total each time, because a note replaces the older one of the same key.
    void Count(const std::string& what) { TwoGames::Note(what, ToText(++_counts[what])); }
    void NoteOfMatch(const char* what, const std::string& value) {
        if (_duel) _match = _duel->RematchesCount();
        TwoGames::Note(Concat(what, " ", _match), value);
    }

    // He has given up on an absent player, and nobody knew yet who had won.
    void AwaitResultInMenu() {
        const std::vector<GameLog>& duels = Profile().Data->GameQueue;
        // Takes entry N + 1 as the end of match N: match 0 is booked when the size reaches 1,
        // match 2 when it reaches 3.
        GameDriver::WaitUntil([&] { return int(duels.size()) > _match; }, "the duel's end in the books", 90);
        NoteResult(duels.back().MatchResult);
        NoteOfMatch("booked", "yes");
    }

    void NoteResult(MatchResult result) {
        NoteOfMatch("result", result == MatchResult::Win    ? "Win"
                              : result == MatchResult::Lose ? "Lose"
                                                            : "Draw");
    }

    // The server takes the game's word for the avatar and the ball.
    void Equip() {
        Profile().Inventory->SetSoftCurrency(coins);
        Resources::FindAsset<ArenaSet>("ArenaSet")->SelectArena(_options.arena);
        NetworkGameController::onSearchForGameStarted.Add(this, [this](std::shared_ptr<PVPGameInfo> info) {
            const BaseItemSet& items = *Profile().BaseItemSet;
            PlayerProps& props = info->LocalPlayer;
            props.BallCount = 0;
            // The index counts round the list: of 12 balls, ball 14 is the one at index 2.
            props.SetBall(*items.Balls[size_t(_player.ball) % items.Balls.size()]);
            props.SetAvatar(*items.Avatars[size_t(_player.avatar) % items.Avatars.size()], _player.level);
            if (_options.health > 0) props.Health = _options.health;
        });
    }

    void Listen() {
        GameplayController::onControllerCreated.Add(this, [this](GameplayController* controller) {
            // The cast is unchecked, so a bot's process may create no other kind of controller
            // while this handler is attached.
            _duel = static_cast<GameplayControllerPVP*>(controller);
            if (!_options.challenge.empty())
                _duel->Network()->StartMatchConfig = {_options.challenge, UIFriendItem(), _options.arena};
        });
        GameplayStateShoot::onTurnStarted.Add(this, &Bot::OnTurnStarted);
        SkillPVP::OnSkillUsed.Add(this, [this](PlayerController* player) {
            if (player->IsLocal()) Count("skills");
        });
        for (Event<>* event :
             {&GameplayStateReconnect::onReconnected, &GameplayStateReconnect::onOpponentReconnected})
            event->Add(this, [this] { Count("resumes"); });
        for (Event<>* event :
             {&GameplayStateReconnect::onDisconnected, &GameplayStateReconnect::onOpponentDisconnected})
            event->Add(this, [this] {
                // The chance is drawn only while the duel runs. OnTurnStarted and Aim draw from
                // the same sequence, so one more draw anywhere changes all that follows for a
                // given seed.
                if (_duel->IsRunning() && _chance.Next(100) < _options.surrenderChance)
                    GameplayControllerPVP::onSurrender();
            });
        // First the end is requested, later onGameEnded confirms it, and _isReporting marks the
        // time between. An undecided result is not noted yet, because CompareResults would take it
        // for a final one.
        GameplayControllerPVP::OnEndGameRequestCall.Add(this, [this](GameplayController*) {
            const PVPGameInfo& info = *_duel->PvpGameInfo();
            if (!info.IsUndecided) NoteResult(info.LocalPlayerMatchResult);
            NoteOfMatch("last phase", PhaseOfTurn());
            _isReporting = true;
            if (info.PlayerQuit) NoteOfMatch("quit", "yes");
            if (info.BotGame) TwoGames::Note("bot", "yes");
        });
        GameplayController::onGameEnded.Add(this, [this](GameplayController*) {
            // Replaces the note made at the request, and fills it in when the duel was undecided
            // then.
            NoteResult(_duel->PvpGameInfo()->LocalPlayerMatchResult);
            NoteOfMatch("booked", "yes");
            _isReporting = false;
            _resultsSince = Time::SinceStart();
        });
        GameplayControllerPVP::onRematch.Add(this, [this] { _resultsSince.reset(); });
        for (Event<>* event :
             {&NetworkGameController::onSecondPlayerQuit, &NetworkGameController::onConnectionLost})
            event->Add(this, [this] {  // it was agreed, and then taken back
                // onRematch has cleared the time of the results. Without a new start here IsDone
                // would keep answering false, and the bot would wait for a match that is not
                // coming.
                if (!_resultsSince && _duel->HasEnded() && _duel->Online() && !_duel->Online()->MayGoOn())
                    _resultsSince = Time::SinceStart();
            });
        BackendClient::onConnectionLost.Add(this,
                                            [](const auto&) { TwoGames::Note("call given up", "yes"); });
        // These things are recognised by their log texts alone. If the wording of a message
        // changes, its check here has to follow, or it silently matches nothing.
        onLogLine.Add(this, [this](const LogLine& line) {
            if (line.text.starts_with("Game is not synced")) Count("corrections");
            if (line.text.starts_with("The opponent plays nothing")) Count("guards");
            if (line.text.starts_with("Room is already closed")) NoteOfMatch("room lost", "yes");
            const bool isTooEarly = line.text.ends_with("may still come back to this duel");
            if (!isTooEarly && line.text.find("other player") != line.text.npos)
                TwoGames::Note("refusal", line.text);
            const bool isOfLine =
                line.text.starts_with("Error on connection") || line.text.starts_with("PlayFab error");
            // The parcel's second hit.
            const bool isByRule = line.text == "Brick wants to be destroyed twice";
            // A cut line brings its own errors, which are no fault of the games. The key holds one
            // text, so Faults shows the last error of each game.
            if (line.level == LogLevel::Error && !isOfLine && !isByRule) TwoGames::Note("error", line.text);
        });
    }

    // Before a skill can fire. A turn may be played again after a resume, so that is a part of its name.
    void OnTurnStarted(PlayerController* player) {
        // Both games note the board under the same key, such as "board of match 0, turn 3, resume
        // 0", and CompareBoards compares the texts. The damage of the player whose turn it is
        // comes first, not that of the local one, so the order is the same in both games.
        if (OnlineDuel* online = _duel->Online()) {
            const int32_t* resume = rooms::Find<int32_t>(online->Client().RoomProperties(), "resume");
            TwoGames::Note(Concat("board of match ", _duel->RematchesCount(), ", turn ", _duel->CurrentTurn(),
                                  ", resume ", resume ? *resume : 0),
                           Concat(ToJson(Game::Save(*_duel)), " ", player->DamageDone(), " ",
                                  player->Enemy->DamageDone()));
        }
        // Turns of both players arrive here, but each bot counts and plays only its own, so adding
        // up the seats counts no turn twice.
        if (!player->IsLocal()) return;
        Count("turns");
        // With an idleChance of 25, a draw below 25 leaves the turn without a shot.
        if (_chance.Next(100) >= _options.idleChance) _duel->CurrentState()->StartRoutine(Aim(player));
    }

    Routine Aim(Ref<PlayerController> player) {
        // A draw of 0.4 makes a pause of 0.6 s. The player may not be able to shoot by then, so
        // the status is asked in each frame, and the angle is computed only afterwards, for the
        // board as it then is.
        co_await Seconds{float(_chance.NextDouble()) * longestThought};
        while (player->shootHandler->Status() != ShootState::CanShoot) co_await NextFrame{};
        co_await player->dragHandler->AimAndShoot(player->autoShooter->ComputeShootAngle());
    }

    // More than a question: when the results have been shown long enough and matches remain, it
    // asks for a rematch and answers false.
    bool IsDone() {
        if (!_resultsSince || Time::SinceStart() - *_resultsSince < _player.timeInResults) return false;
        if (OnlineDuel* online = _duel->Online(); online && online->AwaitsRematch()) return false;
        // With 3 matches, the last one has 2 rematches behind it, and 2 + 1 ends the series. A
        // missing opponent ends it early, as he can't agree to another.
        if (_duel->RematchesCount() + 1 == _options.matches || _duel->Network()->IsOpponentMissing())
            return true;
        _duel->OnBallSelected();
        NoteOfMatch("asks", "yes");
        return false;
    }

    // The first test that fits decides, and the later ones rely on the earlier: the duel and then
    // its info may still be null.
    std::string Phase() const {
        if (!_duel) return "gone";
        if (!_duel->PvpGameInfo()) return "search";
        if (_resultsSince) return "results";
        if (_isReporting) return "report";
        return _duel->IsRunning() ? PhaseOfTurn() : "handshake";
    }

    std::string PhaseOfTurn() const {
        GameplayState* state = _duel->CurrentState();
        // The skill is asked for before the shot, so a skill that runs after the shot is "skill"
        // and not "volley".
        if (auto* turn = dynamic_cast<GameplayStateShoot*>(state))
            return turn->SkillInProgress() ? "skill" : turn->PlayerShot() ? "volley" : "aiming";
        if (dynamic_cast<GameplayStateReconnect*>(state)) return "resting";
        if (dynamic_cast<GameplayStateSync*>(state)) return "sync";
        return dynamic_cast<GameplayStateEndGamePVP*>(state) ? "end" : "moving";
    }
};
}  // namespace

// The base constructor forks, and the script runs only in the children, which never return from
// it. The references that Bot keeps to the options therefore hold for the whole script.
TwoBots::TwoBots(const Options& options)
    : TwoGames([&](int seat) { Bot(options, seat).Play(); }, options.seed), _matches(options.matches) {
    RunUntil([this] { return !NoteOf(0, "id").empty() && !NoteOf(1, "id").empty(); });
    for (int seat : {0, 1})
        Server().WithAccount(NoteOf(seat, "id"), [](Account& account) {
            // Adds the difference, so an account that starts with 500 gets 99500 and ends at the
            // same sum as any other.
            account.AddBalance(CurrencyCode::Coins, coins - account.Balance(CurrencyCode::Coins));
            std::vector<ArenaProgress> arenas = ArenasOf(account);
            for (ArenaProgress& arena : arenas) arena.Unlocked = true;
            account.SetRecord(PlayerDataType::ArenasProgress, arenas);
        });
    Tell("go", "yes");
}

void TwoBots::RunUntilPhase(int seat, const std::string& phase, double seconds) {
    // The condition is looked at once in a beat, so a phase that comes and goes within one beat is
    // not seen.
    RunUntil([&] { return NoteOf(seat, "phase") == phase; }, seconds);
}

int TwoBots::Count(const std::string& what) const {
    // A seat without such a note gives "", which atoi reads as 0.
    return std::atoi(NoteOf(0, what).c_str()) + std::atoi(NoteOf(1, what).c_str());
}

std::vector<std::string> TwoBots::Faults() {
    std::vector<std::string> faults;
    for (const char* what : {"corrections", "guards"})
        if (Count(what) > 0) faults.push_back(Concat(Count(what), " ", what));
    for (int seat : {0, 1}) {
        for (const char* what : {"error", "refusal", "bot"})
            if (std::string note = NoteOf(seat, what); !note.empty())
                faults.push_back(Concat("game ", seat, ", ", what, ": ", note));
        // A game that gave up a call may not know what the server did with it, so its books are
        // left out.
        if (NoteOf(seat, "call given up").empty()) CompareBooks(seat, faults);
    }
    CompareResults(faults);
    CompareBoards(faults);
    return faults;
}

// Nobody loses unless the other wins, and nobody wins unless the other loses, has never begun, or had no room
// left to learn it from. A rematch that only one has begun brings nothing.
void TwoBots::CompareResults(std::vector<std::string>& faults) const {
    for (int match = 0; match < _matches; ++match) {
        auto both = [&](const char* what) {
            const std::string key = Concat(what, " ", match);
            return NoteOf(0, key) + NoteOf(1, key);
        };
        // Seat 0 comes first in the joined text. "WinLose" and "DrawDraw" pass, "WinWin" and
        // "LoseDraw" are faults. A lone "Win" passes in match 0, where the other may never have
        // begun; in match 1 it is a fault unless one of them noted a lost room.
        const std::string results = both("result");
        const bool isWon = results.find("Win") != results.npos, isLost = results.find("Lose") != results.npos,
                   hasOnlyOneBegun = results == "Draw" || (results == "Win" && match == 0);
        if (results == "WinWin" || (isLost && !isWon) ||
            (isWon && !isLost && !hasOnlyOneBegun && both("room lost").empty()))
            faults.push_back(Concat("result ", match, ": ", results));
    }
}

void TwoBots::CompareBoards(std::vector<std::string>& faults) const {
    // A board that only one game has noted is passed over. The first difference ends the search,
    // so it adds one fault at most.
    for (const auto& [key, board] : NotesOf(0))
        if (std::string other = NoteOf(1, key); key.starts_with("board") && !other.empty() && other != board)
            return faults.push_back(Concat("the ", key, " differs:\n", board, "\n", other));
}

void TwoBots::CompareBooks(int seat, std::vector<std::string>& faults) {
    using namespace PlayerStatisticName;
    Server().WithAccount(NoteOf(seat, "id"), [&](Account& account) {
        std::string books = Books(account.Balance(CurrencyCode::Coins), account.Statistic(TotalGames),
                                  account.Statistic(TotalWins), account.Statistic(Trophies));
        if (books != NoteOf(seat, "books"))
            faults.push_back(Concat("game ", seat, " has ", NoteOf(seat, "books"), ", the server ", books));
        int ends = 0;
        for (int match = 0; match < _matches; ++match)
            ends += !NoteOf(seat, Concat("result ", match)).empty();
        // Each noted result must have been paid once: with results for matches 0 and 1, ends is 2,
        // and a TotalGames of 3 is a fault.
        if (ends != account.Statistic(TotalGames))
            faults.push_back(
                Concat("game ", seat, " has paid ", account.Statistic(TotalGames), " times for ", ends));
    });
}
