/*
 * Books what a duel costs and brings, and keeps a report of it stored so that a duel broken off
 * midway can still be settled. ReportStart stores a provisional report before it asks for the
 * start; the answer, OnBegun and ReportEnd store fuller ones, and SendEnd sends the last. The free
 * functions book the backend's answers in the profile, with BookEnd and BookPayback handed to
 * MatchReports as handlers. A start time of 0 means that no start has been accepted.
 */
#include "pvp/duel_books.h"
#include <algorithm>
#include "backend/offline_manager.h"
#include "backend/requests/duel_requests.h"
#include "backend/untold.h"
#include "base/date_conversions.h"
#include "base/register.h"
#include "core/game_state_manager.h"
#include "core/store/prefs_keys.h"
#include "core/store/tamso_prefs.h"
#include "engine/app/prefs.h"
#include "engine/scenes/resources.h"
#include "match/gameplay_controller.h"
#include "profile/achievement_manager.h"
#include "profile/chests/brick_chest_system.h"
#include "profile/chests/chest_slots_system.h"
#include "profile/items/base_item_set.h"
#include "profile/quest/daily_quest_observable.h"
#include "profile/user_profile.h"
#include "profile/user_profile_data.h"
#include "profile/user_profile_inventory.h"
#include "profile/user_profile_settings.h"
#include "profile/user_profile_statistics.h"
#include "pvp/pvp_game_info.h"

namespace {
constexpr float delayBeforeRepeat = 2;  // seconds
constexpr int slotsAreFull = 1;         // a LootboxStatus

// Runs on the start's answer or, when that was missed, from an end report that carries a StartId.
// A duel takes just one of these ways, or its fee and ball would be booked twice.
void BookStart(UserProfile& profile, const Arena& arena, const std::string& ballId) {
    profile.Inventory->SubtractCurrency(CurrencyCode::Coins, arena.EntryFee());
    profile.Inventory->TryUseItemFromInventory(ballId, 1);
    profile.Statistics->SetTotalGames(AddClamped(profile.Statistics->TotalGames(), 1));
    profile.Settings->AddToBallHistory(ballId, 1);
}

// The wins and losses of this session decide whom the player meets next.
void NoteInSession(MatchResult result) {
    using namespace PlayerPrefsKeys;
    TamsoPrefs::SetInt(FIRSTGAMEINSESSIONPLAYED, 1);
    // A win, a draw and a loss add "10": the draw leaves no trace.
    if (result != MatchResult::Draw)
        TamsoPrefs::SetString(BATTLERESULTINSESSION, TamsoPrefs::GetString(BATTLERESULTINSESSION) +
                                                         (result == MatchResult::Win ? "1" : "0"));
    TamsoPrefs::Save();
}

// The tutorial's chest takes the first slot in any case. One that lay there has moved to a free slot.
void BookChest(const ChestSlotData& chest) {
    auto* slots = Resources::FindAsset<ChestSlotsSystem>("ChestSlotsSystem");
    const std::vector<ChestSlotData>& all = slots->ChestSlotsData();
    auto taken = std::ranges::find(all, chest.Id, &ChestSlotData::Id);
    auto free = std::ranges::find(all, "", &ChestSlotData::ChestId);
    // If slot 1 is taken and slot 3 is the first empty one, the old chest goes to slot 3 before
    // slot 1 is overwritten. If slot 1 is itself empty, both iterators meet there and nothing
    // moves.
    if (GameplayController::Tutorial() && taken < free && free != all.end())
        slots->UpdateChestSlotData({free->Id, taken->ChestId, taken->ChestTier, taken->StartedOpeningAt});
    slots->UpdateChestSlotData(chest);
}

// The arena with the duel's own stakes: those of the configuration may be older or newer.
ArenaPointer AsPlayed(const ArenaPointer& arena, const GameLog& duel) {
    return duel.Stakes ? std::make_shared<const Arena>(*arena, *duel.Stakes) : arena;
}

// Null when the arena is unknown and the log has no stakes either. BroughtBy then gives an empty
// grant, and BookInProfile books nothing.
ArenaPointer ArenaOf(const GameLog& duel) {
    const auto& arenas = Resources::FindAsset<ArenaSet>("ArenaSet")->ItemDictionary;
    auto found = arenas.find(duel.ArenaId);
    if (found != arenas.end()) return AsPlayed(found->second, duel);
    // Closed since. Only its fee still counts.
    return duel.Stakes ? std::make_shared<const Arena>(ArenaData{*duel.Stakes, duel.ArenaId}) : nullptr;
}

// By the backend's result, not by the game's own. A refused end brings nothing.
Grant BroughtBy(const cloud::EndGame::Response& response) {
    Grant grant;
    const ArenaPointer arena =
        response.Status == 0 && response.GameLog ? ArenaOf(*response.GameLog) : nullptr;
    if (!arena) return grant;
    grant.SoftCurrency = CoinsFor(response.GameLog->MatchResult, *arena);
    grant.Trophies = response.GameLog->RankChange;
    if (response.Lootbox) grant.ChestId = response.Lootbox->ChestId;
    if (response.ReturnedBall) grant.Items = {{.ItemId = *response.ReturnedBall, .UsesIncrementedBy = 1}};
    return grant;
}

void BookWin(UserProfile& profile, const Arena& arena, const cloud::EndGame::Response& response) {
    UserProfileStatistics& statistics = *profile.Statistics;
    statistics.SetTotalWins(AddClamped(statistics.TotalWins(), 1));
    statistics.SetTotalCoinsWon(AddClamped(statistics.TotalCoinsWon(), arena.Prize()));
    statistics.SetMaxRank(AddClamped(statistics.MaxRank(), response.GameLog->RankChange));
    if (response.Lootbox) BookChest(*response.Lootbox);
    if (!GameplayController::Tutorial()) AchievementManager::OnWin(arena, statistics.TotalWins());
}

void BookBricks(UserProfile& profile, int bricks, int64_t endTimeEpoch) {
    profile.Statistics->SetBricksDestroyed(AddClamped(profile.Statistics->BricksDestroyed(), bricks));
    const std::optional<BrickChestData>& chest = profile.Data->BrickChestData;
    // Measured by the duel's end, not by the present time: a report that arrives late still counts
    // for the chest only if the duel ended at or after NextAvailableAt.
    if (chest && endTimeEpoch >= chest->NextAvailableAt)
        Resources::FindAsset<BrickChestSystem>("BrickChestSystem")->UpdateProgress(bricks);
}

// Reads the trophies from the statistics, so BookInProfile must change them first. An unlocked
// arena stays so if they fall again.
void UnlockArenas(UserProfile& profile) {
    for (const ArenaPointer& arena : Resources::FindAsset<ArenaSet>("ArenaSet")->Items) {
        ArenaProgress* progress = profile.Data->FindArenaProgress(arena->Id());
        if (!progress || progress->Unlocked || profile.Statistics->Trophies() < arena->UnlockAtRating())
            continue;
        progress->Unlocked = true;
        DuelBooks::onArenaUnlocked(arena->Id());
    }
}

// An answer that comes late may follow that of a later duel: it takes its place in the list and in the
// streak.
void BookInOrder(UserProfile& profile, const GameLog& log) {
    auto& duels = profile.Data->GameQueue;
    // Needs the list sorted by end time. Of equal times, the new entry goes last.
    auto place = std::ranges::upper_bound(duels, log.EndTimeEpoch, {}, &GameLog::EndTimeEpoch);
    // Counted before the insert, which may invalidate the iterator. Duels that were never played
    // are left out, as they don't touch the streak.
    const int later = int(std::count_if(place, duels.end(), [](auto& duel) { return !duel.WasNeverPlayed; }));
    const int streak = profile.Statistics->WinStreak();
    duels.insert(place, log);
    if (log.WasNeverPlayed) return;
    // A loss or draw cuts the streak at its own place, so only later wins can remain: a streak of
    // 5 with 2 later duels becomes 2, and with none later 0. A win counts only if the streak
    // reaches back to it: 2 with 2 later duels becomes 3, but 1 with 3 later ones stays 1, because
    // one of those broke it.
    if (log.MatchResult != MatchResult::Win)
        profile.Statistics->SetWinStreak(std::min(streak, later));
    else if (streak >= later)
        profile.Statistics->SetWinStreak(AddClamped(streak, 1));
}

void BookInProfile(const cloud::EndGame& report, const cloud::EndGame::Response& response) {
    const GameLog& log = *response.GameLog;
    UserProfile* profile = UserProfile::Current();
    const ArenaPointer known = ArenaOf(log);
    if (!profile || !known) return;

    const Arena& arena = *known;
    // The report names the start by its request, so that answer was not booked: fee, ball and game
    // count are made up for here, before the prize is added.
    if (report.StartId) BookStart(*profile, arena, log.PlayerInfo.BallId);
    profile->Inventory->AddCurrency(CurrencyCode::Coins, BroughtBy(response).SoftCurrency);
    if (response.ReturnedBall)
        if (BallItem* ball = profile->BaseItemSet->GetBallItem(*response.ReturnedBall))
            profile->Inventory->AddBalls(*ball, 1);
    UserProfileStatistics& statistics = *profile->Statistics;
    statistics.SetTrophies(AddClamped(statistics.Trophies(), log.RankChange));
    if (log.MatchResult == MatchResult::Win) BookWin(*profile, arena, response);
    ArenaProgress& progress = profile->Data->ProgressIn(arena);
    progress.RankingPoints = AddClamped(progress.RankingPoints, log.RankChange);
    progress.GamesPlayed = AddClamped(progress.GamesPlayed, !log.WasNeverPlayed);
    // BookStart has counted this game, here or on the start's answer; taking it off leaves the
    // total as it was before the duel.
    if (log.WasNeverPlayed) statistics.SetTotalGames(statistics.TotalGames() - 1);
    for (const StatisticsChange& bricks : report.StatisticsList)
        BookBricks(*profile, bricks.Value, log.EndTimeEpoch);
    UnlockArenas(*profile);
    BookInOrder(*profile, log);
}

Untold BookEnd(const cloud::EndGame& report, const cloud::EndGame::Response& response) {
    if (response.Status != 0 || !response.GameLog) return {};
    const GameLog& log = *response.GameLog;
    NoteInSession(log.MatchResult);
    BookInProfile(report, response);
    if (GameStateManager::CurrentType() == GameStateType::MainMenu)
        DailyQuestObservable::GetNewDailyQuest();  // it may have counted there
    // Left between its fee and its beginning, it leaves him with what he had before.
    if (report.WasNeverPlayed == true && !report.IsUndecided && log.MatchResult == MatchResult::Draw)
        return {};
    // Needs Lose, Draw and Win to be -1, 0 and 1: a win plus 1 gives index 2.
    constexpr const char* reasons[] = {"DUEL_LOST", "DUEL_DRAWN", "DUEL_WON"};
    return {reasons[int(log.MatchResult) + 1], log.OpponentInfo.DisplayName, BroughtBy(response)};
}

// The handler is a free function, so an answer to a report sent much later can be booked without a
// DuelBooks object.
const MatchReports::Kind<cloud::EndGame> ends(BookEnd);

Untold BookPayback(const cloud::WatchAdRecoverCoins&, const cloud::WatchAdRecoverCoins::Response& response) {
    if (response.Status != 0) return {};
    LogInfo("Coins recovered: ", response.RecoveredCoins);
    Prefs::SetString(PrefsKeys::RecoveryAdTime, std::to_string(ToTimestamp(DateTime::UtcNow())));
    if (UserProfile* profile = UserProfile::Current())
        profile->Inventory->AddCurrency(CurrencyCode::Coins, response.RecoveredCoins);
    return {"PAYBACK_PAID", "", {{response.RecoveredCoins, 0, {}}}};
}

const MatchReports::Kind<cloud::WatchAdRecoverCoins> paybacks(BookPayback);
}  // namespace

void DuelBooks::ReportStart(std::shared_ptr<PVPGameInfo> info, std::function<void(bool)> done) {
    _startTimeEpoch = 0;  // or a refused rematch would end the duel before it once more
    UserProfile* profile = UserProfile::Current();
    if (!profile) return done(true);

    MatchReports::SendKept();  // first: the prize of the last match may be this one's fee
    ShortUserInfo player = profile->ToShortUserInfo();
    player.BallId = info->LocalPlayer.BallId;  // he may have selected one that the arena forbids
    auto request = std::make_shared<PlayFabStartGameRequest>(
        cloud::StartGame{info->Arena->Id(), player, info->RemotePlayer.GetShortUserInfo()});
    const std::string endId = _end.emplace().id, withoutStart = _endWithoutStart.emplace().id;
    const bool isFree = GameplayController::Tutorial();  // that one also begins anew
    // Stored before the call, so that a game closed while it waits leaves a report behind. The
    // start time is not known yet, hence the request's id and a separate report id.
    if (!isFree)
        MatchReports::Keep(withoutStart,
                           cloud::EndGame{.StartId = request->messageId, .WasNeverPlayed = true});
    request->Call(profile, [=, books = Ref(this)](const auto& response) {
        // He has left long ago, and start and end are booked.
        if (response && !isFree && !MatchReports::Forget(withoutStart)) return;
        const char* obstacle = nullptr;
        if (response && response->Status == 0 && response->GameLog) {
            const int64_t start = response->GameLog->StartTimeEpoch;
            if (books) books->_startTimeEpoch = start;
            // From here the duel can be named by its start time. Until OnBegun says more, it
            // counts as never played.
            if (!isFree)
                MatchReports::Keep(endId, cloud::EndGame{.StartTimeEpoch = start, .WasNeverPlayed = true});
            const ArenaPointer shown = std::exchange(info->Arena, AsPlayed(info->Arena, *response->GameLog));
            // Changed stakes stop the duel, but its start is still booked below, as the backend
            // has accepted it. The never played report stored above remains to settle it.
            if (info->Arena->Stakes() != shown->Stakes()) obstacle = "DUEL_STAKES_CHANGED";
            BookStart(*profile, *info->Arena, player.BallId);
        } else if (response) {
            LogError("OnStartGameResponse status: ", response->Status);
            obstacle = "DUEL_REFUSED";
        }
        // With the object gone no duel follows, so done is not called and the stored reports go
        // out at once.
        if (!books) return MatchReports::SendKept();
        books->_endWithoutStart.reset();
        // The tutorial goes on after a refusal or changed stakes; only a missing answer stops it.
        if (isFree) obstacle = nullptr;
        if (obstacle) Untold::Note({obstacle});
        done(response && !obstacle);
    });
}

void DuelBooks::OnBegun(bool areBothThere) {
    // What a duel left undecided counts as: a loss once both were there, a draw before.
    _worth = areBothThere ? MatchResult::Lose : MatchResult::Draw;
    // Stored at the beginning, so that a game closed in mid-duel leaves a report with this result.
    // Without an accepted start there is nothing to report on.
    if (_startTimeEpoch != 0 && !GameplayController::Tutorial())
        MatchReports::Keep(_end->id, cloud::EndGame{.StartTimeEpoch = _startTimeEpoch,
                                                    .MatchResult = int(_worth),
                                                    .IsUndecided = true,
                                                    .WasNeverPlayed = !areBothThere});
}

void DuelBooks::ReportEnd(std::shared_ptr<PVPGameInfo> info, int bricksDestroyed,
                          std::function<void(bool)> done) {
    // What it should bring him, until the backend has said what it does.
    info->CoinsBrought = CoinsFor(info->LocalPlayerMatchResult, *info->Arena);
    info->TrophiesChange = TrophiesFor(info->LocalPlayerMatchResult, *info->Arena);
    info->OpponentTrophiesChange.reset();
    info->ChestData.reset();
    info->AreChestsFull = false;
    if (!UserProfile::Current()) return done(true);

    cloud::EndGame report{_startTimeEpoch,
                          int(info->LocalPlayerMatchResult),
                          {{PlayerStatisticName::BricksDestroyed, bricksDestroyed}}};
    // The game's own result doesn't count here, but the worth set in OnBegun. WasCutOff is set for
    // undecided duels only: true for a lost connection, false for another reason, which SendEnd
    // takes as giving up. Left unset, it does not equal false there.
    if (info->IsUndecided) {
        report.MatchResult = int(_worth);
        report.IsUndecided = true;
        report.WasCutOff = info->PlayerQuitReason == PlayerQuitReason::Disconnected;
        report.WasNeverPlayed = _worth == MatchResult::Draw;
    }
    if (!_end) _end.emplace();
    info->ReportId = _end->id;
    MatchReports::Keep(_end->id, report);
    SendEnd(_end->id, report, info, done);
}

void DuelBooks::SendEnd(const std::string& id, const cloud::EndGame& report,
                        std::shared_ptr<PVPGameInfo> info, std::function<void(bool)> done) {
    MatchReports::Send(id, report, [=, books = Ref(this)](const auto& response) {
        if (!response) {
            LogInfo("Response is null");
            const bool hasGivenUp = report.WasCutOff == false;
            const bool mayHaveWon = report.MatchResult == int(MatchResult::Win) || report.IsUndecided;
            // Repeating is worth it only where the answer may bring a win. A decided loss or draw
            // ends at once with done(false), and the estimates in info stand.
            if (mayHaveWon && books && !hasGivenUp && !OfflineManager::OfflineMode) {
                books->StartRoutine(books->SendEndAgain(id, report, info, done));
                return;
            }
        } else {
            if (response->Status != 0) LogError("OnEndGameResponse status: ", response->Status);
            // A refusal gives an empty grant, which replaces the estimates from ReportEnd with
            // zero.
            const Grant brought = BroughtBy(*response);
            info->CoinsBrought = brought.SoftCurrency;
            info->TrophiesChange = brought.Trophies;
            info->ChestData = response->Lootbox;
            info->AreChestsFull = response->LootboxStatus == slotsAreFull;
            if (response->GameLog) {
                info->LocalPlayerMatchResult = response->GameLog->MatchResult;
                info->OpponentTrophiesChange = response->GameLog->OpponentRankChange;
            }
        }
        if (!books) return;
        books->_end.reset();
        // True for a refusal, too: it tells only whether an answer came.
        done(response.has_value());
    });
}

// Takes id and report by value, because it goes on after the caller's references have ended.
Routine DuelBooks::SendEndAgain(std::string id, cloud::EndGame report, std::shared_ptr<PVPGameInfo> info,
                                std::function<void(bool)> done) {
    co_await RealSeconds{delayBeforeRepeat};
    // The repeats have no limit: each failed attempt leads back here after the delay, until an
    // answer arrives or SendEnd's conditions no longer hold.
    SendEnd(id, report, info, done);
}

REGISTER(DuelBooks);
