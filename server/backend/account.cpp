/*
 * Reads and writes one player's account in SQL tables. An Account is just a transaction pointer
 * and a row number, so nothing is cached, and a read sees what earlier writes of the same call
 * have left in the database. Changes to amounts read the old value, add to it within the range of
 * int and write the sum back. Pushes and log lines are only gathered in the transaction;
 * Backend::Deliver sends the pushes once the commit has succeeded.
 */
#include "server/backend/account.h"
#include "protocol/player/currency.h"
#include "protocol/wire/messages.h"
#include "server/backend/transaction.h"
#include "server/storage/schema.h"

// The CHECKs make a write fail when an amount or count would leave 0 to 2147483647, so reading it
// as int loses nothing. device_hash is UNIQUE but may be NULL, which SQLite allows for many
// accounts at once. Tables WITHOUT ROWID are stored in the order of their primary key, which keeps
// the entries of one account together.
REGISTER_TABLES("accounts", R"(
    CREATE TABLE accounts (
        row INTEGER PRIMARY KEY,
        id TEXT NOT NULL UNIQUE,
        display_name TEXT NOT NULL DEFAULT '',
        device_hash TEXT UNIQUE,
        games_service_id TEXT,
        created_at INTEGER NOT NULL,
        logged_in_at INTEGER
    ) STRICT;
    CREATE TABLE balances (
        account INTEGER NOT NULL REFERENCES accounts,
        currency TEXT NOT NULL,
        amount INTEGER NOT NULL CHECK (amount BETWEEN 0 AND 2147483647),
        PRIMARY KEY (account, currency)
    ) STRICT, WITHOUT ROWID;
    CREATE TABLE statistics (
        account INTEGER NOT NULL REFERENCES accounts,
        name TEXT NOT NULL,
        value INTEGER NOT NULL,
        PRIMARY KEY (account, name)
    ) STRICT, WITHOUT ROWID;
    CREATE TABLE items (
        row INTEGER PRIMARY KEY,
        account INTEGER NOT NULL REFERENCES accounts,
        item TEXT NOT NULL,
        count INTEGER NOT NULL CHECK (count BETWEEN 0 AND 2147483647),
        data TEXT NOT NULL DEFAULT '{}',
        UNIQUE (account, item)
    ) STRICT;
    CREATE TABLE records (
        account INTEGER NOT NULL REFERENCES accounts,
        key TEXT NOT NULL,
        value TEXT NOT NULL,
        UNIQUE (account, key)
    ) STRICT;
    CREATE TABLE user_data (
        account INTEGER NOT NULL REFERENCES accounts,
        key TEXT NOT NULL,
        value TEXT NOT NULL,
        PRIMARY KEY (account, key)
    ) STRICT, WITHOUT ROWID;
)");

namespace {
// The query must give the name first and the number second. emplace would keep the first of two
// equal names, but the primary keys rule those out within one account.
std::map<std::string, int> NumbersByName(Rows rows) {
    std::map<std::string, int> numbers;
    while (rows.Next()) numbers.emplace(rows.Text(0), rows.Int(1));
    return numbers;
}

std::map<std::string, std::string> TextsByName(Rows rows) {
    std::map<std::string, std::string> texts;
    while (rows.Next()) texts.emplace(rows.Text(0), rows.Text(1));
    return texts;
}

// Expects item, count and data in this order, and a row that Next has already reached.
ItemInstance InstanceOf(const Rows& row) {
    ItemInstance instance;
    instance.ItemId = row.Text(0);
    instance.RemainingUses = row.Int(1);
    FromJson(row.Text(2), instance.CustomData);
    return instance;
}
}  // namespace

// The account's row must exist: value() throws on an empty result.
std::string Account::Id() const { return Db().Text("SELECT id FROM accounts WHERE row = ?", _row).value(); }

std::string Account::DisplayName() const {
    return Db().Text("SELECT display_name FROM accounts WHERE row = ?", _row).value();
}

// Gets all three links in one query. The inner SELECT yields NULL when no person belongs to the
// account, so a NULL column means not linked.
LinkedIds Account::Linked() const {
    Rows rows = Db().Query(
        "SELECT device_hash, (SELECT row FROM persons WHERE account = ?1), games_service_id "
        "FROM accounts WHERE row = ?1",
        _row);
    rows.Next();
    return {.Device = !rows.IsNull(0), .SocialNetwork = !rows.IsNull(1), .GamesService = !rows.IsNull(2)};
}

int Account::Balance(std::string_view currency) const {
    auto amount =
        Db().Number("SELECT amount FROM balances WHERE account = ? AND currency = ?", _row, currency);
    // An account has no row for a currency until its first change, which counts as 0.
    return int(amount.value_or(0));
}

// REPLACE serves for both the first amount and later ones, as account and currency form the
// primary key. With 2147483000 in hand, adding 1000 stops at 2147483647.
void Account::AddBalance(std::string_view currency, int64_t amount) {
    Db().Run("REPLACE INTO balances VALUES (?, ?, ?)", _row, currency, AddClamped(Balance(currency), amount));
}

bool Account::Spend(std::string_view currency, int64_t amount) {
    // A negative amount is refused, since subtracting it would add to the balance. Spending 0
    // succeeds without writing a row.
    if (amount < 0 || amount > Balance(currency)) return false;
    if (amount > 0) AddBalance(currency, -amount);
    return true;
}

std::map<std::string, int> Account::Balances() const {
    return NumbersByName(Db().Query("SELECT currency, amount FROM balances WHERE account = ?", _row));
}

int Account::Statistic(std::string_view name) const {
    return int(
        Db().Number("SELECT value FROM statistics WHERE account = ? AND name = ?", _row, name).value_or(0));
}

void Account::SetStatistic(std::string_view name, int64_t value) {
    // Adding 0 only brings the 64-bit value into the range of int. Unlike a balance, a statistic
    // may be negative, as its table has no CHECK.
    Db().Run("REPLACE INTO statistics VALUES (?, ?, ?)", _row, name, AddClamped(value, 0));
}

std::map<std::string, int> Account::Statistics() const {
    return NumbersByName(Db().Query("SELECT name, value FROM statistics WHERE account = ?", _row));
}

std::optional<ItemInstance> Account::Item(std::string_view itemId) const {
    Rows rows =
        Db().Query("SELECT item, count, data FROM items WHERE account = ? AND item = ?", _row, itemId);
    return rows.Next() ? std::optional(InstanceOf(rows)) : std::nullopt;
}

int Account::ItemCount(std::string_view itemId) const {
    return int(
        Db().Number("SELECT count FROM items WHERE account = ? AND item = ?", _row, itemId).value_or(0));
}

// Updates on conflict instead of using REPLACE, which would delete the old row and with it the
// item's data and its place in the order of Items. UsesIncrementedBy is the change after clamping:
// 10 more on top of 2147483640 gives 7.
ItemInstance Account::AddItem(std::string_view itemId, int64_t count) {
    int before = ItemCount(itemId), after = AddClamped(before, count);
    Db().Run(
        "INSERT INTO items (account, item, count) VALUES (?1, ?2, ?3) ON CONFLICT DO UPDATE SET count = ?3",
        _row, itemId, after);
    ItemInstance instance = Item(itemId).value();
    instance.UsesIncrementedBy = after - before;
    return instance;
}

void Account::SetItemData(std::string_view itemId, std::string_view key, std::string_view value) {
    // The item must have a row, even if its count is 0, or value() throws. The whole map is read
    // and written back, so the other keys stay as they were.
    std::map<std::string, std::string> data = Item(itemId).value().CustomData;
    data[std::string(key)] = value;
    Db().Run("UPDATE items SET data = ? WHERE account = ? AND item = ?", ToJson(data), _row, itemId);
}

std::vector<ItemInstance> Account::Items() const {
    std::vector<ItemInstance> items;
    Rows rows =
        Db().Query("SELECT item, count, data FROM items WHERE account = ? AND count > 0 ORDER BY row", _row);
    while (rows.Next()) items.push_back(InstanceOf(rows));
    return items;
}

std::optional<std::string> Account::RecordText(std::string_view key) const {
    return Db().Text("SELECT value FROM records WHERE account = ? AND key = ?", _row, key);
}

void Account::SetRecordText(std::string_view key, std::string_view text) {
    Db().Run("INSERT INTO records VALUES (?1, ?2, ?3) ON CONFLICT DO UPDATE SET value = ?3", _row, key, text);
}

std::map<std::string, std::string> Account::Records() const {
    return TextsByName(Db().Query("SELECT key, value FROM records WHERE account = ?", _row));
}

// Called by Record when the stored text doesn't parse. Throwing keeps an unreadable record from
// passing for one that was never set.
void Account::FailOnRecord(std::string_view key) const {
    throw std::runtime_error(Concat("The record ", key, " of ", Id(), " can't be read"));
}

std::map<std::string, std::string> Account::UserData() const {
    return TextsByName(Db().Query("SELECT key, value FROM user_data WHERE account = ?", _row));
}

void Account::Push(std::string_view name, std::string json) const {
    // The row, not the public id, goes along, because Deliver finds the player's connections by
    // it.
    _transaction->tidings.pushes.push_back({_row, wire::WritePush(name, json)});
}

// Turns a public id into a row; an unknown id gives nullopt. The result works in the same
// transaction as this account.
std::optional<Account> Account::Other(std::string_view id) const {
    auto row = Db().Number("SELECT row FROM accounts WHERE id = ?", id);
    return row ? std::optional(Other(*row)) : std::nullopt;
}

// These hand out parts of the transaction, so the references must not be kept beyond the call.
UnixTime Account::Uptime() const { return _transaction->uptime; }
const std::string& Account::ServerRun() const { return _transaction->run; }
const Configuration& Account::Config() const { return _transaction->config; }
Random& Account::Chance() const { return _transaction->chance; }
Database& Account::Db() const { return _transaction->db; }

void Account::Log(std::string message, std::string data) const {
    _transaction->logs.push_back({std::move(message), std::move(data)});
}
