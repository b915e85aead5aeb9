#pragma once
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>
#include "base/json.h"
#include "base/text.h"
#include "protocol/functions/account.h"

class Configuration;
class Database;
class Random;
struct ServerTransaction;

using UnixTime = int64_t;  // milliseconds since 1970, UTC

// One player's books, within one call. It holds nothing itself: every read and write goes to the call's
// transaction. Amounts stop at the largest int; taking more than there is throws, so ask first.
class Account {
public:
    Account(ServerTransaction& transaction, int64_t row) : _transaction(&transaction), _row(row) {}

    std::string Id() const;               // as players know it: 16 hexadecimal digits
    int64_t Row() const { return _row; }  // for a theme's own tables: account INTEGER REFERENCES accounts
    std::string DisplayName() const;      // empty until one is chosen
    LinkedIds Linked() const;

    int Balance(std::string_view currency) const;
    void AddBalance(std::string_view currency, int64_t amount);
    [[nodiscard]] bool Spend(std::string_view currency, int64_t amount);  // false: too little, or below 0
    std::map<std::string, int> Balances() const;

    int Statistic(std::string_view name) const;  // 0 when it was never set
    void SetStatistic(std::string_view name, int64_t value);
    void AddStatistic(std::string_view name, int64_t amount) { SetStatistic(name, Statistic(name) + amount); }
    std::map<std::string, int> Statistics() const;

    // Instances come without a DisplayName, which is the catalogue's.
    std::optional<ItemInstance> Item(std::string_view itemId) const;  // also one that is used up
    int ItemCount(std::string_view itemId) const;
    ItemInstance AddItem(std::string_view itemId, int64_t count);  // tells the change in UsesIncrementedBy
    void SetItemData(std::string_view itemId, std::string_view key, std::string_view value);
    std::vector<ItemInstance> Items() const;  // oldest first, without those used up

    // What the player may read and only the server writes.
    std::optional<std::string> RecordText(std::string_view key) const;
    void SetRecordText(std::string_view key, std::string_view text);
    std::map<std::string, std::string> Records() const;
    template <class T>
    std::optional<T> Record(std::string_view key) const {  // kept as JSON
        std::optional<T> record;
        if (auto text = RecordText(key); text && !FromJson(*text, record)) FailOnRecord(key);
        return record;
    }
    template <class T>
    void SetRecord(std::string_view key, const T& record) {
        SetRecordText(key, ToJson(record));
    }

    // What the player writes himself. Never trust it.
    std::map<std::string, std::string> UserData() const;

    // Reaches the connections on which he is logged in, once the call is on disk. Lost when there is none.
    void Push(std::string_view name, std::string json) const;

    // What all accounts of a call share.
    std::optional<Account> Other(std::string_view id) const;
    Account Other(int64_t row) const { return {*_transaction, row}; }
    UnixTime Uptime() const;  // as in the transaction
    const std::string& ServerRun() const;
    const Configuration& Config() const;
    Random& Chance() const;  // the server's own generator
    Database& Db() const;
    void Log(std::string message, std::string data = {}) const;  // into the caller's log, with the answer

private:
    ServerTransaction* _transaction;
    int64_t _row;

    [[noreturn]] void FailOnRecord(std::string_view key) const;
};
