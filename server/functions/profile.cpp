// What a player reads of his account, and what he may write himself.
#include <boost/describe/enum_from_string.hpp>
#include "protocol/functions/account.h"
#include "protocol/functions/startup.h"
#include "protocol/player/record_keys.h"
#include "server/backend/calls.h"
#include "server/backend/names.h"
#include "server/storage/database.h"

namespace {
// Gathers the account's parts into one answer. The hooks run last, so they see it complete and may
// change what the game gets to read.
CombinedInfo GetCombinedInfo(Account& account, const direct::GetCombinedInfo&, UnixTime now) {
    CombinedInfo info{.PlayFabId = account.Id(),
                      .Linked = account.Linked(),
                      .DisplayName = account.DisplayName(),
                      .UserData = account.UserData(),
                      .ReadOnlyData = account.Records(),
                      .Inventory = account.Items(),
                      .Balances = account.Balances(),
                      .Statistics = account.Statistics()};
    for (auto amend : Calls::InfoHooks()) amend(account, info, now);
    return info;
}

// The value's limit of 4 KB is that of every text in arguments.
cloud::EmptyResponse UpdateUserData(Account& account, const direct::UpdateUserData& call, UnixTime) {
    PlayerSettingsType key{};
    // c_str() ends at the first zero byte, so a key with one inside could match a setting by its
    // beginning while the whole text was stored. The enumerators are the list of permitted keys;
    // the parsed value itself isn't used further.
    if (call.Key.find('\0') != std::string::npos || !boost::describe::enum_from_string(call.Key.c_str(), key))
        throw Refusal("There is no such setting");
    // Replaces an earlier value of the same setting. The values are given without column names, so
    // they must follow the order of the table's columns.
    account.Db().Run("REPLACE INTO user_data VALUES (?, ?, ?)", account.Row(), call.Key, call.Value);
    return {};
}

direct::UpdateDisplayName::Response UpdateDisplayName(Account& account, const direct::UpdateDisplayName& call,
                                                      UnixTime) {
    // The result of CheckedName is what gets stored and returned, not the text that came in, so
    // the game can show the name as others will see it.
    auto name = CheckedName(call.DisplayName);
    if (!name) throw Refusal("A name has 3 to 16 characters, and no control characters");
    account.Db().Run("UPDATE accounts SET display_name = ? WHERE row = ?", *name, account.Row());
    return {*name};
}

// Anybody can say so of himself, so it must never grant anything.
cloud::StatusResponse SetTester(Account& account, const cloud::SetTester&, UnixTime) {
    // The text is fixed, so this call can set the mark but not take it away.
    account.SetRecordText(PlayerDataType::IsTester, "True");
    return {};
}
}  // namespace

REGISTER_CALL(GetCombinedInfo, Repeat::RunsAgain);
REGISTER_CALL(UpdateUserData);
REGISTER_CALL(UpdateDisplayName);
REGISTER_CALL(SetTester);
