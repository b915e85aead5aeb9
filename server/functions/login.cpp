// The ways into an account, and what a game tells right after.
#include "protocol/functions/login.h"
#include <algorithm>
#include "base/log.h"
#include "protocol/functions/social.h"
#include "protocol/functions/startup.h"
#include "protocol/player/record_keys.h"
#include "protocol/wire/secret.h"
#include "server/backend/calls.h"
#include "server/backend/newcomers.h"
#include "server/backend/persons.h"
#include "server/backend/sessions.h"
#include "server/economy/waits.h"
#include "server/social/public_player.h"
#include "server/storage/database.h"

namespace {
constexpr size_t accountIdBytes = 8;
constexpr size_t longestLabel = 64;  // bytes of a group's name, a version, or the games service's id

// Admit is asked before anything is stored, so if it throws, no row has been inserted yet.
int64_t CreateAccount(ServerTransaction& transaction, const std::string& deviceHash) {
    transaction.newcomers.Admit("account", transaction.origin, transaction.now);
    std::string id = RandomHex(accountIdBytes);
    std::ranges::transform(id, id.begin(), [](char digit) { return char(std::toupper(digit)); });
    auto row = transaction.db.Number(
        "INSERT INTO accounts (id, device_hash, created_at) VALUES (?, ?, ?) RETURNING row", id, deviceHash,
        transaction.now);
    Account account(transaction, row.value());
    // The hooks need the row to exist, since they fill the account through it. They run before
    // LogIn, so the first login already finds what they wrote.
    for (auto fill : Calls::NewAccountHooks()) fill(account, transaction.now);
    LogInfo("New account ", id, " from ", transaction.origin.address);
    return account.Row();
}

// The last step of both ways in, by device and by social token. Its caller must have found or
// created the row already.
LoginResult LogIn(ServerTransaction& transaction, int64_t row) {
    Account account(transaction, row);
    SetWaitsRight(account, transaction.now);  // before the game reads them
    LoginResult result;
    result.PlayFabId = account.Id();
    result.SessionTicket = Sessions::Open(transaction, row);
    // Must be read before the update below. Otherwise the player would be told the time of this
    // very login as his last one.
    if (auto before = transaction.db.Number("SELECT logged_in_at FROM accounts WHERE row = ?", row))
        result.LastLoginTime = DateTime::UnixEpoch().AddMilliseconds(double(*before));
    transaction.db.Run("UPDATE accounts SET logged_in_at = ? WHERE row = ?", transaction.now, row);
    return result;
}

// Throws for an unknown token, so that its callers can go on with a row and need no check of their
// own.
int64_t PersonOf(Database& db, const std::string& token) {
    auto person = Persons::FindByKey(db, token);
    if (!person) throw Refusal("The access token is not valid", ErrorCode::InvalidSocialToken);
    return *person;
}

// Callers take an empty result to mean that the person has no account yet.
std::optional<int64_t> AccountOfPerson(Database& db, int64_t person) {
    return db.Number("SELECT account FROM persons WHERE row = ?", person);
}

LoginResult LoginWithDeviceId(ServerTransaction& transaction, const direct::LoginWithDeviceId& call) {
    // The form is checked before hashing, since a hash looks the same whatever went into it. Only
    // the hash is looked up and stored in the accounts, not the id itself.
    if (!HasFormOfSecret(call.DeviceId)) throw Refusal("A device id is 64 hexadecimal digits");
    std::string hash = HashOfSecret(call.DeviceId);
    auto account = transaction.db.Number("SELECT row FROM accounts WHERE device_hash = ?", hash);
    // A game that only wants to know whether the device has an account leaves CreateAccount off,
    // and gets AccountNotFound in place of a new account.
    if (!account && !call.CreateAccount)
        throw Refusal("This device has no account", ErrorCode::AccountNotFound);
    // The new account is stored under the same hash that was just looked up, so the next login
    // with this id finds it.
    return LogIn(transaction, account ? *account : CreateAccount(transaction, hash));
}

LoginResult LoginWithSocialToken(ServerTransaction& transaction, const direct::LoginWithSocialToken& call) {
    auto account = AccountOfPerson(transaction.db, PersonOf(transaction.db, call.AccessToken));
    if (!account) throw Refusal("This person has no account", ErrorCode::AccountNotFound);
    return LogIn(transaction, *account);
}

direct::ShowTicket::Response ShowTicket(ServerTransaction& transaction, const direct::ShowTicket& call) {
    // The session is dereferenced below, so this check has to come first.
    if (!Sessions::Resume(transaction, call.SessionTicket))
        throw Refusal("The session is over", ErrorCode::NoSession);
    const Session& session = *transaction.session;
    return {Sessions::IsCurrent(transaction.db, session), Sessions::HasPlayer(transaction.db, session)};
}

// Ties a person to this account, one to one: neither a person with another account nor an account
// with another person is accepted.
cloud::EmptyResponse LinkSocialToken(Account& account, const direct::LinkSocialToken& call, UnixTime) {
    int64_t person = PersonOf(account.Db(), call.AccessToken);
    std::optional<int64_t> linked = AccountOfPerson(account.Db(), person);
    // Must stand before the next check, which would refuse the repeat of a link that has
    // succeeded, as linked is set then too.
    if (linked == account.Row()) return {};  // the answer was lost, and he tries again
    if (linked) throw Refusal("The person has another account", ErrorCode::PersonHasAccount);
    if (account.Linked().SocialNetwork)
        throw Refusal("The account already has a person", ErrorCode::AccountHasPerson);
    account.Db().Run("UPDATE persons SET account = ? WHERE row = ?", account.Row(), person);
    return {};
}

cloud::EmptyResponse LinkGamesService(Account& account, const direct::LinkGamesService& call, UnixTime) {
    // The size is counted in bytes, so a name with characters beyond ASCII reaches the limit with
    // fewer than 64 of them.
    if (call.UserId.empty() || call.UserId.size() > longestLabel) throw Refusal("That is no user id");
    account.Db().Run("UPDATE accounts SET games_service_id = ? WHERE row = ?", call.UserId, account.Row());
    return {};
}

cloud::EmptyResponse UnlinkDevice(Account& account, const direct::UnlinkDevice&, UnixTime) {
    // Without a linked person nobody could log in again once the hash is gone.
    if (!account.Linked().SocialNetwork) throw Refusal("The device is the only way into this account");
    // A later login with the same device id finds no account, and makes a new one if CreateAccount
    // is set.
    account.Db().Run("UPDATE accounts SET device_hash = NULL WHERE row = ?", account.Row());
    return {};
}

direct::GetRoomToken::Response GetRoomToken(ServerTransaction& transaction, const direct::GetRoomToken&) {
    Account account = Calls::Caller(transaction);
    return {Sessions::IssueRoomToken(account.Db(), *transaction.session)};
}

direct::GetAddress::Response GetAddress(ServerTransaction& transaction, const direct::GetAddress&) {
    Calls::Caller(transaction);
    return {transaction.origin.address};
}

cloud::StatusResponse PostLoginUserUpdate(ServerTransaction& transaction,
                                          const cloud::PostLoginUserUpdate& call) {
    Account account = Calls::Caller(transaction);
    // Both lengths are checked before the first write, so a refusal has changed neither of them.
    if (call.GroupName.size() > longestLabel || call.AppVersionNew.size() > longestLabel)
        throw Refusal("The group or the version is too long");
    account.SetRecordText(PlayerDataType::ABTestGroupName, call.GroupName);
    NoteLogin(account, transaction.now);
    // CheckVersions compares this version with the oldest one allowed, and also returns the group
    // stored above. Both know only what this call has told them.
    Sessions::SetAppVersion(transaction.db, *transaction.session, call.AppVersionNew);
    return {};
}
}  // namespace

// A second run after a lost answer finds the account that the first one created under the same
// hash, so it makes no second account and only opens a session again.
REGISTER_CALL(LoginWithDeviceId, Repeat::RunsAgain);
REGISTER_CALL(LoginWithSocialToken, Repeat::RunsAgain);
REGISTER_CALL(ShowTicket, Repeat::RunsAgain);
REGISTER_CALL(LinkSocialToken);
REGISTER_CALL(LinkGamesService);
REGISTER_CALL(UnlinkDevice);
REGISTER_CALL(GetRoomToken, Repeat::RunsAgain);
REGISTER_CALL(GetAddress, Repeat::RunsAgain);
// Unlike the logins, this one calls NoteLogin, which would count the same login again if a repeat
// ran the function anew.
REGISTER_CALL(PostLoginUserUpdate, Repeat::GetsStoredAnswer);
