// trial_kills [ROUNDS [SEED]]
// Kills the real server at random moments while players buy, claim and duel. After each kill their books must
// hold every answered call once, and of the unanswered ones the first few, whole. Then all are sent again,
// and must be in the books once. This tries the end of the process, not a loss of power.
//
// In every test run: 4
#include <cstdio>
#include <deque>
#include <random>
#include <thread>
#include "backend/line/server_route.h"
#include "base/file.h"
#include "protocol/functions/chests.h"
#include "protocol/functions/duels.h"
#include "protocol/functions/login.h"
#include "protocol/functions/missions.h"
#include "protocol/functions/shop.h"
#include "protocol/functions/store.h"
#include "protocol/wire/messages.h"
#include "protocol/wire/secret.h"
#include "server/economy/economy_config.h"
#include "testing/record_of.h"
#include "testing/server_process.h"
#include "testing/temporary_folder.h"
#include "testing/test_server.h"

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

namespace {
constexpr int playerCount = 4;
constexpr size_t callsInFlight = 8;    // of one player
constexpr size_t answeredRepeats = 4;  // answered calls that are sent again after a kill
constexpr int longestRound = 60'000;   // microseconds from the first answer to the kill
constexpr int fortune = 500'000'000;   // coins and bucks of each player
constexpr auto patience = 60s;
constexpr auto pollTime = 100us;

std::mt19937 chance;
int Below(int end) { return std::uniform_int_distribution(0, end - 1)(chance); }

void Require(bool holds, const std::string& fault) {
    if (!holds) throw std::runtime_error(fault);
}

// The condition is asked before the first sleep and may do work itself, as the trade in Run does.
// If it does not hold in time, this throws and main reports it.
void Await(const char* what, const std::function<bool()>& isThere) {
    for (auto end = Clock::now() + patience; !isThere(); std::this_thread::sleep_for(pollTime))
        Require(Clock::now() < end, Concat("Waited in vain for ", what));
}

// Balances, items, games and chests, each under its name; without those that are 0.
struct Ledger {
    std::map<std::string, int64_t> amounts;

    void Add(const std::string& name, int64_t amount) {
        // A sum of 0 is erased, so that a power-up bought and used (1 - 1) leaves the ledger equal
        // to one that has not heard of it. The comparison below rests on this.
        if ((amounts[name] += amount) == 0) amounts.erase(name);
    }
    void Add(const ChestReward& reward) {
        Add("SC", reward.SoftCurrency);
        Add("HC", reward.HardCurrency);
        for (const ItemInstance& item : reward.Items) Add(item.ItemId, item.UsesIncrementedBy.value());
    }
    bool operator==(const Ledger&) const = default;
};

Ledger LedgerOf(CombinedInfo info) {
    Ledger ledger;
    for (const char* currency : {"SC", "HC"}) ledger.Add(currency, info.Balances[currency]);
    for (const char* statistic : {"GamesPlayed", "GamesWon"})
        ledger.Add(statistic, info.Statistics[statistic]);
    for (const ItemInstance& item : info.Inventory) ledger.Add(item.ItemId, item.RemainingUses.value());
    // A filled slot counts 1 and an empty one 0, which leaves no entry. This matches the +1 of a
    // won chest and the -1 of an opened one.
    for (const ChestSlotData& slot : RecordOf<std::vector<ChestSlotData>>(info, "ChestSlotsData"))
        ledger.Add(Concat("slot ", slot.Id), !slot.ChestId.empty());
    return ledger;
}

// Summed over all players and rounds. A refusal counts as answered but not as booked, and calls
// settled only in Audit raise booked without raising answered.
struct Tally {
    int answered = 0, booked = 0;
    int unansweredWhole = 0, unansweredAbsent = 0;  // as the books had them after the kill
} tally;

// Keeps his own ledger from the answers, as the game does.
class Trader {
public:
    Trader(const Configuration& config, std::string ticket, Ledger ledger)
        : _config(config), _ticket(std::move(ticket)), _ledger(std::move(ledger)) {}

    // Each server process gets a new line, and the ticket goes first. Calls left in _waiting from
    // the old line stay there until Audit sends them again.
    void Connect(ServerRoute& route) {
        _line = route.Open(wire::backendService);
        Ask(Write(direct::ShowTicket{_ticket}));
    }

    // Answers whether an answer came.
    bool Trade() {
        bool heard = TakeAnswers();
        while (_waiting.size() < callsInFlight) SendSomething();
        return heard;
    }

    // After the kill: what the server had sent by then still counts as answered.
    void HearOut() {
        // Answers may still be under way when the process dies. If such a call passed for
        // unanswered, its loss from the books would go unnoticed, so the line is first read to its
        // end.
        Await("the line to close", [&] { return _line->GetState() == Line::State::Closed; });
        TakeAnswers();
    }

    // Needs a fresh line on which nothing is pending. The books are read before any repeat, since
    // sending the unanswered calls again may change them.
    void Audit() {
        Ledger found = Books();
        for (const Call& call : _answered)
            Require(Ask(call.message) == call.result, "A repeat got another answer: " + call.message);

        // Calls are handled in order, so the books must be as they are after some of the unanswered ones.
        int absent = found == _ledger ? int(_waiting.size()) : -1, unanswered = int(_waiting.size());
        // absent is -1 until the ledger first equals the books as found. With 8 calls waiting and
        // the first 3 in the books, they match after the third is booked: 5 are absent and 8 - 5 =
        // 3 were whole. A payment without its goods is what would leave absent at -1.
        while (!_waiting.empty()) {
            // The ledger needs the answer even if the call was carried out before the kill, since
            // only the answer tells such things as the reward of a chest.
            Book(Ask(_waiting.front().message));
            if (absent < 0 && found == _ledger) absent = int(_waiting.size());
        }
        Require(absent >= 0, "After the kill the books were " + ToJson(found.amounts));
        tally.unansweredAbsent += absent;
        tally.unansweredWhole += unanswered - absent;

        // Every call has now been answered, so nothing may differ any more; a repeat that was
        // carried out a second time would show here.
        found = Books();
        Require(found == _ledger,
                Concat("The books are ", ToJson(found.amounts), ", not ", ToJson(_ledger.amounts)));
    }

private:
    struct Call {
        std::string message;
        std::function<void(const std::string& result)> book;
        std::string result;
    };

    const Configuration& _config;
    std::string _ticket;
    Ledger _ledger;
    std::unique_ptr<Line> _line;
    std::deque<Call> _waiting, _answered;
    std::vector<int64_t> _runningDuels;

    static std::string Write(const auto& call) {
        // The random hex is drawn once, here, so the stored message sent again carries the same
        // one and is a repeat, not a new call.
        return wire::WriteRequest(RandomHex(16), call.name, ToJson(call));
    }
    // Throws on a message that cannot be read or has no result. A refusal by status passes, and
    // the callback made in Send deals with it.
    static std::string ResultOf(const std::string& answer) {
        auto result = wire::ReadFromServer(answer).value().result.value;
        Require(result.has_value(), "A call failed: " + answer);
        return *result;
    }

    // Takes the next message as its answer, so it must not be used while other calls are pending
    // on the line. Run keeps to this: trading starts only after Connect and Audit.
    std::string Ask(const std::string& message) {
        _line->Send(message);
        std::optional<std::string> answer;
        Await("an answer", [&] { return (answer = _line->Receive()).has_value(); });
        return ResultOf(*answer);
    }

    Ledger Books() {
        CombinedInfo info;
        FromJson(Ask(Write(direct::GetCombinedInfo{})), info);
        return LedgerOf(info);
    }

    // Takes whatever has come, without waiting. Answers are matched to calls by order alone: the
    // first belongs to the oldest waiting call.
    bool TakeAnswers() {
        int before = tally.answered;
        for (std::optional<std::string> answer; (answer = _line->Receive()); ++tally.answered)
            Book(ResultOf(*answer));
        return tally.answered > before;
    }

    // The call moves to _answered before its callback runs. The reference stays good, because at
    // most the oldest entry is dropped, and that is another one.
    void Book(const std::string& result) {
        Call& call = _answered.emplace_back(std::move(_waiting.front()));
        _waiting.pop_front();
        call.book(call.result = result);
        if (_answered.size() > answeredRepeats) _answered.pop_front();
    }

    // `book` gets the answer unless it is a refusal.
    template <class Arguments>
    void Send(const Arguments& call, auto book) {
        _waiting.push_back({Write(call), [book](const std::string& result) {
                                typename Arguments::Response answer;
                                cloud::StatusResponse status;
                                Require(FromJson(result, answer) && FromJson(result, status),
                                        "Unreadable: " + result);
                                if (status.Status != 0) return;
                                ++tally.booked;
                                book(answer);
                            }});
        _line->Send(_waiting.back().message);
    }

    void Pay(const std::string& itemId, int count) {
        StorePrice price = PriceOf(_config, itemId).value();
        _ledger.Add(price.currency, -price.amount * count);
        _ledger.Add(itemId, count);
    }

    void SendSomething() {
        const ArenaData& arena = _config.ArenaConfig.ArenaData.front();
        const Lootbox& chest = *FindLootbox(_config, _config.LootboxConfigs.LootboxesInShop.front(), 1);
        const char* powerUp = "PowerUp_StepBack";
        StorePrice price = PriceOf(_config, powerUp).value();
        int count = 1 + Below(20), slot = Below(2);
        // Cases 6 and 7 both fall to the default, so about a quarter of the calls concern duels.
        switch (Below(8)) {
            case 0:
                return Send(cloud::BuyBalls{"Ball_Yarn", count},
                            [=, this](auto&) { Pay("Ball_Yarn", count); });
            case 1:
                return Send(direct::PurchaseItem{"1.0.0", powerUp, price.amount, price.currency},
                            [=, this](auto&) { Pay(powerUp, 1); });
            case 2: return Send(cloud::UsePowerUp{powerUp}, [=, this](auto&) { _ledger.Add(powerUp, -1); });
            case 3:
                return Send(cloud::BuyChest{chest.Id, chest.Tier}, [&chest, this](auto& answer) {
                    _ledger.Add(chest.Currency, -chest.Price);
                    _ledger.Add(answer.Reward.value());
                });
            case 4:
                return Send(cloud::ClaimFreeChest{},
                            [this](auto& answer) { _ledger.Add(answer.Reward.value()); });
            case 5:
                return Send(cloud::OpenSlotChestWithHC{slot}, [=, this](auto& answer) {
                    _ledger.Add("HC", -answer.HardCurrency);
                    _ledger.Add(Concat("slot ", slot), -1);
                    _ledger.Add(answer.Reward.value());
                });
            default: return _runningDuels.empty() ? StartDuel(arena) : WinDuel(arena);
        }
    }

    void StartDuel(const ArenaData& arena) {
        Send(cloud::StartGame{arena.Id}, [&arena, this](auto& answer) {
            _ledger.Add("SC", -arena.EntryFee);
            _ledger.Add("GamesPlayed", 1);
            _runningDuels.push_back(answer.GameLog.value().StartTimeEpoch);
        });
    }

    void WinDuel(const ArenaData& arena) {
        Send(cloud::EndGame{_runningDuels.back(), int(MatchResult::Win)}, [&arena, this](auto& answer) {
            _ledger.Add("SC", arena.Prize);
            _ledger.Add("GamesWon", 1);
            if (answer.Lootbox) _ledger.Add(Concat("slot ", answer.Lootbox->Id), 1);
        });
        // Taken off when the call is sent, not when it is answered, so that no second EndGame goes
        // out for the same duel.
        _runningDuels.pop_back();
    }
};

std::deque<Trader> RichTraders(const Configuration& config, const std::string& folder) {
    // Lives only in this function, so that it has let go of the folder before Run starts a process
    // on it.
    TestServer server({.dataFolder = folder});
    // A deque does not move its elements as it grows, which matters because the callbacks of
    // pending calls hold pointers to their trader.
    std::deque<Trader> traders;
    for (int i = 0; i < playerCount; ++i) {
        TestPlayer player(server);
        server.WithAccount(player.id, [](Account& account) {
            for (const char* currency : {"SC", "HC"}) account.AddBalance(currency, fortune);
        });
        traders.emplace_back(config, player.ticket, LedgerOf(player.Call(direct::GetCombinedInfo{})));
    }
    return traders;
}

void Run(int rounds) {
    TemporaryFolder folder;
    Configuration config(BesideProgram("content/data"));
    auto route = ServerRoute::ToLocal(folder.path);
    std::deque<Trader> traders = RichTraders(config, folder.path);
    // One start more than there are kills: the last only audits what the last kill left. With 200
    // rounds each player is audited 201 times.
    for (int round = 0; round <= rounds; ++round) {
        ServerProcess server(folder.path);
        for (Trader& trader : traders) {
            trader.Connect(*route);
            trader.Audit();
        }
        if (round == rounds) break;

        // This counts instead of using any_of, which would stop at the first trader with an answer
        // and leave the others without a turn.
        auto trade = [&] { return std::ranges::count_if(traders, &Trader::Trade) > 0; };
        Await("the first answer", trade);
        auto doom = Clock::now() + std::chrono::microseconds(Below(longestRound));
        Await("the kill", [&] { return trade(), Clock::now() >= doom; });
        // SIGKILL cannot be caught, so the server gets no chance to finish or write anything more.
        server.Stop(SIGKILL);
        for (Trader& trader : traders) trader.HearOut();
    }
}
}  // namespace

int main(int count, char** arguments) {
    // Text that is no number gives 0 rounds: then the books are audited once and nothing is
    // killed.
    int rounds = count > 1 ? std::atoi(arguments[1]) : 200;
    chance.seed(count > 2 ? std::atoi(arguments[2]) : 1);
    try {
        Run(rounds);
    } catch (const std::exception& error) {
        std::printf("%s\n", error.what());
        return 1;
    }
    std::printf(
        "%d kills. %d calls answered before their kill; of the unanswered, %d were in the books and %d not. "
        "%d calls booked in all, each once.\n",
        rounds, tally.answered, tally.unansweredWhole, tally.unansweredAbsent, tally.booked);
}
