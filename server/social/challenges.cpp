// A challenge that waits for a friend who is away, and the push that tells him.
#include "server/social/challenges.h"
#include "protocol/config/look_ups.h"
#include "protocol/functions/friends.h"
#include "protocol/functions/social.h"
#include "protocol/functions/startup.h"
#include "server/backend/calls.h"
#include "server/config/configuration.h"
#include "server/economy/books.h"
#include "server/social/friendship.h"
#include "server/storage/schema.h"

// The keys allow one challenge for each direction of a pair, and one remembered push.
REGISTER_TABLES("challenges", R"(
    CREATE TABLE challenges (
        challenged INTEGER NOT NULL REFERENCES accounts,
        challenger INTEGER NOT NULL REFERENCES accounts,
        arena TEXT NOT NULL,
        created_at INTEGER NOT NULL,
        PRIMARY KEY (challenged, challenger)
    ) STRICT, WITHOUT ROWID;
    CREATE TABLE challenge_pushes ( -- apart from the challenges, which their maker can remove
        challenged INTEGER NOT NULL REFERENCES accounts,
        challenger INTEGER NOT NULL REFERENCES accounts,
        pushed_at INTEGER NOT NULL,
        PRIMARY KEY (challenged, challenger)
    ) STRICT, WITHOUT ROWID;)");

namespace {
// A challenge exactly this old still counts, both when StartChallenge clears and when
// ReportChallenges reads.
constexpr UnixTime challengeLife = 24 * hour;
constexpr UnixTime pushPause = minute;  // from one friend
constexpr size_t longestVersion = 32;   // bytes

// Pushes at most once per pushPause from one challenger to one player, however often challenges
// are made and removed. The pause runs from the last push sent, since an ignored insert doesn't
// renew pushed_at: after a push at 0 s, a call at 30 s sends none and one at 60 s sends again.
void PushChallenge(const Account& challenger, const Account& challenged, const cloud::StartChallenge& call,
                   UnixTime now) {
    if (StoredRecord<NotificationsData>(challenged, PlayerDataType::NotificationsData).PushToken.empty())
        return;
    Database& db = challenger.Db();
    // abs also drops a row from the future, left when the clock was set back, which would
    // otherwise hold up pushes until then.
    db.Run("DELETE FROM challenge_pushes WHERE challenged = ? AND abs(pushed_at - ?) >= ?", challenged.Row(),
           now, pushPause);
    // No row is written while an earlier push stands, and then nothing is sent.
    if (!db.Run("INSERT OR IGNORE INTO challenge_pushes VALUES (?, ?, ?)", challenged.Row(), challenger.Row(),
                now))
        return;
    challenged.Push(
        ChallengePush::name,
        ToJson(ChallengePush{.FromId = challenger.Id(), .ArenaId = call.ArenaId, .Version = call.Version}));
}

cloud::StatusResponse StartChallenge(Account& account, const cloud::StartChallenge& call, UnixTime now) {
    auto challenged = account.Other(call.PlayerId);
    const ArenaData* arena = FindById(account.Config().ArenaConfig.ArenaData, call.ArenaId);
    if (!challenged || !AreFriends(account, *challenged) || !arena || !arena->IsEnabled ||
        !arena->IsVisible || call.Version.size() > longestVersion)
        return {socialRefusal};

    // Takes away a challenge in either direction, so at most one stands between the two, and the
    // plain INSERT below can't meet a row with its own key.
    RemoveChallenge(account, call.PlayerId);
    Database& db = account.Db();
    db.Run("DELETE FROM challenges WHERE challenged = ? AND created_at < ?", challenged->Row(),
           now - challengeLife);
    db.Run("INSERT INTO challenges VALUES (?, ?, ?, ?)", challenged->Row(), account.Row(), arena->Id, now);
    PushChallenge(account, *challenged, call, now);
    return {};
}

// Answers alike whether a challenge stood or not.
cloud::StatusResponse DeleteChallenge(Account& account, const cloud::DeleteChallenge& call, UnixTime) {
    RemoveChallenge(account, call.PlayerId);
    return {};
}

cloud::StatusResponse UpdateNotificationsData(Account& account, const cloud::UpdateNotificationsData& call,
                                              UnixTime) {
    // PushChallenge reads this token back; an empty one means no pushes.
    account.SetRecord(PlayerDataType::NotificationsData,
                      NotificationsData{call.PushToken, call.Language, call.TimeZoneOffsetInSeconds});
    return {};
}

// Filters by age itself, because expired rows can stay until somebody challenges the same player
// again. Without challenges it still writes an empty list.
void ReportChallenges(Account& account, CombinedInfo& info, UnixTime now) {
    Rows rows = account.Db().Query(R"(SELECT created_at, challenger, arena FROM challenges
                                      WHERE challenged = ? AND created_at >= ? ORDER BY created_at)",
                                   account.Row(), now - challengeLife);
    std::vector<Challenge> challenges;
    while (rows.Next())
        challenges.push_back({rows.Number(0), account.Other(rows.Number(1)).Id(), rows.Text(2)});
    info.ReadOnlyData[PlayerDataType::Challenges] = ToJson(challenges);
}
}  // namespace

// An unknown id does nothing. DeleteFriend calls this too, so the challenge goes with the
// friendship.
void RemoveChallenge(const Account& account, std::string_view otherId) {
    if (auto other = account.Other(otherId))
        account.Db().Run(
            "DELETE FROM challenges WHERE (challenged = ?1 AND challenger = ?2) "
            "OR (challenged = ?2 AND challenger = ?1)",
            account.Row(), other->Row());
}

REGISTER_CALL(StartChallenge);
REGISTER_CALL(DeleteChallenge);
REGISTER_CALL(UpdateNotificationsData);
REGISTER_COMBINED_INFO(ReportChallenges);
