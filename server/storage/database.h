#pragma once
#include <concepts>
#include <cstdint>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

struct DatabaseError : std::runtime_error {
    using runtime_error::runtime_error;
};

// SQL is always a literal; values are bound to its question marks.
struct Sql {
    const char* text;
    consteval Sql(const char* text) : text(text) {}
};

// The answer to a query: for (Rows rows = db.Query(...); rows.Next();) use(rows.Text(0), rows.Number(1));
class Rows {
public:
    Rows(Rows&& other) noexcept;
    ~Rows();

    bool Next();
    int64_t Number(int column) const;
    int Int(int column) const { return int(Number(column)); }
    std::string Text(int column) const;
    bool IsNull(int column) const;

private:
    friend class Database;
    sqlite3_stmt* _statement;
    std::vector<sqlite3_stmt*>* _idle;  // where the statement goes back to
    int _bound = 0;

    Rows(sqlite3_stmt* statement, std::vector<sqlite3_stmt*>* idle) : _statement(statement), _idle(idle) {}
    void Bind(int64_t number);
    void Bind(std::string_view text);
    void Bind(std::nullopt_t);
    template <class T>
    void Bind(const std::optional<T>& value) {
        value ? Bind(*value) : Bind(std::nullopt);
    }
};

// An SQLite file, for one thread at a time. Every failure throws DatabaseError, a broken constraint too.
class Database {
public:
    explicit Database(const std::string& path);
    ~Database();
    Database(const Database&) = delete;

    template <class... Values>
    [[nodiscard]] Rows Query(Sql sql, const Values&... values) {
        Rows rows = Prepare(sql);
        (rows.Bind(values), ...);
        return rows;
    }
    // Answers how many rows it changed.
    template <class... Values>
    int Run(Sql sql, const Values&... values) {
        for (Rows rows = Query(sql, values...); rows.Next();) {
        }
        return Changes();
    }
    // The first column of the first row; none without a row, or for NULL.
    template <class... Values>
    std::optional<int64_t> Number(Sql sql, const Values&... values) {
        Rows rows = Query(sql, values...);
        return rows.Next() && !rows.IsNull(0) ? std::optional(rows.Number(0)) : std::nullopt;
    }
    template <class... Values>
    std::optional<std::string> Text(Sql sql, const Values&... values) {
        Rows rows = Query(sql, values...);
        return rows.Next() && !rows.IsNull(0) ? std::optional(rows.Text(0)) : std::nullopt;
    }

    void RunScript(Sql statements);
    bool InTransaction() const;

private:
    sqlite3* _handle = nullptr;
    // Prepared once, by the text's address.
    std::unordered_map<const char*, std::vector<sqlite3_stmt*>> _idle;

    Rows Prepare(Sql sql);
    int Changes() const;
};
