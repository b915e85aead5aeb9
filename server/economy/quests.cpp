/*
 * Gives each player a daily quest, counts duels for its subquests, pays its prizes and swaps one
 * subquest on request. The quest is one stored record: each function loads a copy, and a change
 * lasts only once SetRecord has written it back. Prizes aren't tied to particular subquests, as
 * the number of finished ones decides how many prizes are open, from the first on. A quest is
 * replaced only when its time is over and no prize waits.
 */
#include "server/economy/quests.h"
#include "base/random.h"
#include "protocol/functions/quests.h"
#include "server/backend/calls.h"
#include "server/economy/arenas.h"
#include "server/economy/books.h"
#include "server/economy/economy_config.h"

using namespace DailySubquestType;

namespace {
constexpr int questLength = 20;  // hours, so that nobody has to come later each day to find a new one

std::optional<DailyQuest> QuestOf(const Account& account) {
    return account.Record<DailyQuest>(PlayerDataType::DailyQuest);
}

bool IsRunning(const DailyQuest& quest, UnixTime now) {
    return !IsDue(quest.StartedAtEpoch + quest.Length * hour, now);
}

// The pointers lead into the given quest, so it must outlive them and its prizes must not be moved
// meanwhile. With two of three subquests done and the first prize collected, only the second prize
// is returned, whichever two were done.
std::vector<DailyQuestPrize*> PrizesToClaim(DailyQuest& quest) {
    size_t done = std::ranges::count_if(quest.Subquests, &DailySubquest::IsDone);
    std::vector<DailyQuestPrize*> prizes;
    for (size_t i = 0; i < done && i < quest.Prizes.size(); ++i)
        if (!quest.Prizes[i].Collected) prizes.push_back(&quest.Prizes[i]);
    return prizes;
}

// A kind that the quest lacks, and that the player can fulfil.
DailySubquest DrawSubquest(Account& account, const DailyQuest& quest) {
    int tier = TierOfTrophies(account);
    std::vector<DailySubquest> choices;
    for (const auto& [kind, targets] : account.Config().File<EconomyConfig>().SubquestTargetsByTier) {
        int target = EntryFor(targets, tier);
        if (FindById(quest.Subquests, kind)) continue;
        // A target of 4 different arenas can't be reached with 3 unlocked, so this kind is left
        // out then.
        if (kind == WinXTimesDifferentArenas && std::ssize(UnlockedArenas(account)) < target) continue;
        choices.push_back({.Id = kind, .Target = target});
    }
    // There must be a choice left. In a reroll the old subquest is still in the quest, so its kind
    // can't come again, and the configuration needs a kind beyond those in the quest.
    return choices.at(account.Chance().Next(int(choices.size())));
}

cloud::GetNewDailyQuest::Response GetNewDailyQuest(Account& account, const cloud::GetNewDailyQuest&,
                                                   UnixTime now) {
    auto present = QuestOf(account);
    // An expired quest with open prizes is given back as it is, since a new one would overwrite
    // them.
    if (present && (IsRunning(*present, now) || !PrizesToClaim(*present).empty())) return {.Quest = present};

    DailyQuest quest{.StartedAtEpoch = now, .Length = questLength};
    for (const QuestPrizeConfig& prize : account.Config().File<EconomyConfig>().QuestPrizes) {
        // The quest is passed as far as it is built, so that no kind is drawn twice.
        quest.Subquests.push_back(DrawSubquest(account, quest));
        quest.Prizes.push_back({.Tier = int(quest.Subquests.size()),
                                .Amount = EntryFor(prize.AmountByTier, TierOfTrophies(account)),
                                .Currency = prize.Currency});
    }
    account.SetRecord(PlayerDataType::DailyQuest, quest);
    return {.Quest = quest};
}

cloud::ClaimDailyQuestReward::Response ClaimDailyQuestReward(Account& account,
                                                             const cloud::ClaimDailyQuestReward&, UnixTime) {
    cloud::ClaimDailyQuestReward::Response answer{.Quest = QuestOf(account)};
    if (!answer.Quest || PrizesToClaim(*answer.Quest).empty()) return {.Status = refused};
    // The list is made once, before the loop, so setting Collected doesn't disturb it. The quest's
    // time isn't checked: prizes can be claimed after its end.
    for (DailyQuestPrize* prize : PrizesToClaim(*answer.Quest)) {
        prize->Collected = true;
        account.AddBalance(prize->Currency, prize->Amount);
        // These sums only tell the game what it got. Any currency other than Coins goes into
        // HCReward.
        int& sum = prize->Currency == CurrencyCode::Coins ? answer.SCReward : answer.HCReward;
        sum = AddClamped(sum, prize->Amount);
    }
    account.SetRecord(PlayerDataType::DailyQuest, *answer.Quest);
    return answer;
}

cloud::RerollDailySubquest::Response RerollDailySubquest(Account& account,
                                                         const cloud::RerollDailySubquest& call,
                                                         UnixTime now) {
    auto quest = QuestOf(account);
    if (!quest || !IsRunning(*quest, now) || quest->RerollUsed) return {.Status = refused};
    DailySubquest* subquest = FindById(quest->Subquests, call.Id);
    // Refused, too, when the server has counted more than the game knew: 3 here against 2 in the
    // call. A call without a progress passes this test.
    if (!subquest || subquest->IsDone() || subquest->Progress > call.Progress.value_or(subquest->Progress))
        return {.Status = refused};
    *subquest = DrawSubquest(account, *quest);
    quest->RerollUsed = true;
    account.SetRecord(PlayerDataType::DailyQuest, *quest);
    return {.Quest = quest};
}
}  // namespace

// These are the kinds that CountForQuest handles, so a new kind must be added in both places.
bool IsCountedSubquest(std::string_view kind) {
    return std::ranges::count(
               std::array{WinXTimes, WinXTimesRow, WinXTimesStarterBall, WinXTimesDifferentArenas, PlayXTimes,
                          CollectCoinsXTimes, DestroyXBlocks},
               kind) > 0;
}

void CountForQuest(Account& account, const GameLog& duel, int bricks, int prizeCoins) {
    auto quest = QuestOf(account);
    // The duel's own end counts, not the time of its report.
    if (!quest || !IsRunning(*quest, duel.EndTimeEpoch)) return;
    bool won = duel.MatchResult == MatchResult::Win;
    for (DailySubquest& subquest : quest->Subquests) {
        // Without this, a lost duel would undo a finished row of wins.
        if (subquest.IsDone()) continue;
        const std::string& kind = subquest.Id;
        int gain = 0;
        if (kind == PlayXTimes) gain = 1;
        if (kind == DestroyXBlocks) gain = bricks;
        if (kind == CollectCoinsXTimes) gain = prizeCoins;
        if (kind == WinXTimes) gain = won;
        // Anything but a win takes back the whole progress: at 2 the gain is -2, which leaves 0.
        if (kind == WinXTimesRow) gain = won ? 1 : -subquest.Progress;
        if (kind == WinXTimesStarterBall)
            gain = won && duel.PlayerInfo.BallId == account.Config().GameConfigs.DefaultBallId;
        if (kind == WinXTimesDifferentArenas && won &&
            !std::ranges::count(subquest.ProgressHelpers, duel.ArenaId)) {
            // The arena is remembered so that a second win there brings nothing.
            subquest.ProgressHelpers.push_back(duel.ArenaId);
            gain = 1;
        }
        // Progress stops at the target: 8 of 10 with a gain of 5 becomes 10.
        subquest.Progress = std::min(AddClamped(subquest.Progress, gain), subquest.Target);
    }
    account.SetRecord(PlayerDataType::DailyQuest, *quest);
}

REGISTER_CALL(GetNewDailyQuest, Repeat::RunsAgain);  // it may have changed since
REGISTER_CALL(ClaimDailyQuestReward);
REGISTER_CALL(RerollDailySubquest);
