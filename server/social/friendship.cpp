#include "server/social/friendship.h"
#include "server/backend/account.h"
#include "server/storage/schema.h"

// A friendship is two rows, one for each side.
REGISTER_TABLES("friends", R"(
    CREATE TABLE friends (
        account INTEGER NOT NULL REFERENCES accounts,
        friend INTEGER NOT NULL REFERENCES accounts CHECK (friend != account),
        PRIMARY KEY (account, friend)
    ) STRICT, WITHOUT ROWID;)");

bool AreFriends(const Account& account, std::string_view otherId) {
    auto other = account.Other(otherId);
    return other && account.Db().Number("SELECT 1 FROM friends WHERE account = ? AND friend = ?",
                                        account.Row(), other->Row());
}
