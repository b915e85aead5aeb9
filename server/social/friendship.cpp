/*
 * Keeps the friendships and answers who is whose friend. Direct ones are rows in the friends
 * table, written by MakeDirectFriends and deleted by DeleteFriend; the others aren't stored as
 * such but follow, in a view, from two persons having each entered the other's id. AreFriends and
 * FriendsOf read the view and so count both kinds. Code that begins or ends a friendship hands
 * both accounts to NoteChangedFriendship, which leaves their ids in the transaction's tidings.
 */
#include "server/social/friendship.h"
#include "protocol/functions/friends.h"
#include "protocol/player/record_keys.h"
#include "server/backend/calls.h"
#include "server/backend/transaction.h"
#include "server/social/challenges.h"
#include "server/social/notices.h"
#include "server/social/public_player.h"
#include "server/storage/schema.h"

// A friendship is two rows, one for each side. Friends of both kinds stand twice in the view.
// In a new database the view is made before the persons' table, and SQLite renames nothing in between.
REGISTER_TABLES("friends", R"(
    CREATE TABLE friends (
        account INTEGER NOT NULL REFERENCES accounts,
        friend INTEGER NOT NULL REFERENCES accounts CHECK (friend != account),
        PRIMARY KEY (account, friend)
    ) STRICT, WITHOUT ROWID;)",
                R"(
    CREATE TABLE entered_persons (
        account INTEGER NOT NULL REFERENCES accounts,
        person_id TEXT NOT NULL, -- of anybody, or of nobody
        PRIMARY KEY (account, person_id)
    ) STRICT, WITHOUT ROWID;
    CREATE VIEW all_friends (account, friend) AS
        SELECT account, friend FROM friends
        UNION ALL
        SELECT mine.account, his.account FROM entered_persons AS mine
            CROSS JOIN persons AS me ON me.account = mine.account
            CROSS JOIN persons AS he ON he.id = mine.person_id AND he.row != me.row
            CROSS JOIN entered_persons AS his ON his.account = he.account AND his.person_id = me.id;)");

namespace {
// The first column of the rows must be an account's row; any account will do to look up the
// others.
std::vector<Account> AccountsOf(const Account& any, Rows rows) {
    std::vector<Account> accounts;
    while (rows.Next()) accounts.push_back(any.Other(rows.Number(0)));
    return accounts;
}

std::vector<Account> DirectFriendsOf(const Account& account) {
    return AccountsOf(account,
                      account.Db().Query("SELECT friend FROM friends WHERE account = ?", account.Row()));
}

direct::GetFriendsList::Response GetFriendsList(Account& account, const direct::GetFriendsList& call,
                                                UnixTime) {
    direct::GetFriendsList::Response list;
    // The view holds both kinds, the table only direct friends.
    for (const Account& other : call.IncludeSocialFriends ? FriendsOf(account) : DirectFriendsOf(account)) {
        // 0 stands for no login yet and is sent as no value at all.
        int lastLogin = other.Statistic(PlayerStatisticName::LastLogin);
        list.Friends.push_back({PublicPlayerOf(other), other.Statistic(PlayerStatisticName::TotalCoinsWon),
                                other.Statistic(PlayerStatisticName::Trophies),
                                lastLogin ? std::optional(lastLogin) : std::nullopt});
    }
    return list;
}

cloud::StatusResponse DeleteFriend(ServerTransaction& transaction, const cloud::DeleteFriend& call) {
    Account account = Calls::Caller(transaction);
    auto other = account.Other(call.Id);
    // The count of deleted rows decides: two who are friends only by their ids have none here and
    // get the refusal. Friends of both kinds lose the direct rows and stay friends in the view.
    if (!other || !account.Db().Run("DELETE FROM friends WHERE (account = ?1 AND friend = ?2) "
                                    "OR (account = ?2 AND friend = ?1)",
                                    account.Row(), other->Row()))
        return {socialRefusal};
    RemoveChallenge(account, call.Id);
    Notices::OnParted(account, *other);
    NoteChangedFriendship(transaction, account, *other);
    return {};
}
}  // namespace

// A pair may stand twice in the view; only whether a row comes matters.
bool AreFriends(const Account& account, const Account& other) {
    return account.Db()
        .Number("SELECT 1 FROM all_friends WHERE account = ? AND friend = ?", account.Row(), other.Row())
        .has_value();
}

bool AreFriends(const Account& account, std::string_view otherId) {
    auto other = account.Other(otherId);
    return other && AreFriends(account, *other);
}

// Without DISTINCT, friends of both kinds would come twice and count twice towards mostFriends.
// The fixed order also settles ties in WithFriends.
std::vector<Account> FriendsOf(const Account& account) {
    return AccountsOf(
        account,
        account.Db().Query("SELECT DISTINCT friend FROM all_friends WHERE account = ? ORDER BY friend",
                           account.Row()));
}

// One statement writes both sides, and rows that stand already are left alone.
void MakeDirectFriends(const Account& account, const Account& other) {
    account.Db().Run("INSERT OR IGNORE INTO friends VALUES (?1, ?2), (?2, ?1)", account.Row(), other.Row());
}

void NoteChangedFriendship(ServerTransaction& transaction, const Account& one, const Account& other) {
    for (const Account* account : {&one, &other})
        transaction.tidings.withChangedFriends.push_back(account->Id());
}

REGISTER_CALL(GetFriendsList, Repeat::RunsAgain);
// Run again, it would find no rows and refuse what had succeeded.
REGISTER_CALL(DeleteFriend, Repeat::GetsStoredAnswer);
