/*
 * Puts together what other players see of an account: id, name, avatar and linked person, in full
 * or as the short form built from it. It also keeps the login before the latest one, since
 * NoteLogin overwrites the LastLogin statistic.
 */
#include "server/social/public_player.h"
#include "server/backend/calls.h"
#include "server/economy/books.h"
#include "server/economy/economy_config.h"
#include "server/storage/schema.h"

REGISTER_TABLES("logins", R"(
    CREATE TABLE previous_logins (
        account INTEGER PRIMARY KEY REFERENCES accounts,
        minutes INTEGER NOT NULL -- Unix time
    ) STRICT;)");

namespace {
constexpr size_t digitsInGuestName = 6;

// The setting is his own word, so it counts only for an avatar that he has.
std::string AvatarOf(const Account& account) {
    auto chosen = account.Db().Text(
        "SELECT value FROM user_data WHERE account = ? AND key = 'SelectedAvatar'", account.Row());
    // An id that isn't an avatar, or isn't owned, falls back to the configured default.
    bool isHis =
        chosen && ClassOf(FindItem(account.Config(), *chosen)) == ItemClass::Avatar && account.Item(*chosen);
    return isHis ? *chosen : account.Config().GameConfigs.DefaultAvatarId;
}

void ReportPreviousLogin(Account& account, CombinedInfo& info, UnixTime) {
    // Reports the earlier login in place of the latest one; after a first login there is no row,
    // and the statistic stays as it was.
    if (auto before =
            account.Db().Number("SELECT minutes FROM previous_logins WHERE account = ?", account.Row()))
        info.Statistics[PlayerStatisticName::LastLogin] = int(*before);
}
}  // namespace

PublicPlayer PublicPlayerOf(const Account& account) {
    Rows row = account.Db().Query(R"(SELECT accounts.id, display_name, persons.id, persons.name FROM accounts
                                     LEFT JOIN persons ON persons.account = accounts.row WHERE accounts.row = ?)",
                                  account.Row());
    row.Next();
    PublicPlayer player{row.Text(0), row.Text(1), {}, AvatarOf(account)};
    // A guest name is made only without a person, so an empty DisplayName means that Person is
    // set, and ShortInfoOf relies on it. The id "ABCDEF123456" gives "Guest_ABCDEF".
    if (!row.IsNull(2))
        player.Person = LinkedPerson{row.Text(2), row.Text(3)};
    else if (player.DisplayName.empty())
        player.DisplayName = "Guest_" + player.PlayFabId.substr(0, digitsInGuestName);
    return player;
}

ShortUserInfo ShortInfoOf(const Account& account) {
    PublicPlayer player = PublicPlayerOf(account);
    return {.Id = player.PlayFabId,
            .DisplayName = player.DisplayName.empty() ? player.Person->Name : player.DisplayName,
            .AvatarId = player.AvatarId};
}

void NoteLogin(Account& account, UnixTime now) {
    // 0 means no earlier login, and leaves no row.
    if (int before = account.Statistic(PlayerStatisticName::LastLogin))
        account.Db().Run("REPLACE INTO previous_logins VALUES (?, ?)", account.Row(), before);
    account.SetStatistic(PlayerStatisticName::LastLogin, now / minute);
}

REGISTER_COMBINED_INFO(ReportPreviousLogin);
