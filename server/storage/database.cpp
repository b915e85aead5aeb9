/*
 * Wraps an SQLite connection whose prepared statements are used again. Prepare takes an idle
 * statement for a text or makes one, Query binds the values in the order given, and Rows steps
 * through the answer and hands the statement back when it is destroyed. A Rows must therefore go
 * before its Database.
 */
#include "server/storage/database.h"
#include <sqlite3.h>
#include <utility>

namespace {
constexpr int busyTime = 5000;  // milliseconds to wait for a backup, or somebody's shell, to let go

void Check(sqlite3* handle, int code) {
    if (code != SQLITE_OK) throw DatabaseError(sqlite3_errmsg(handle));
}
}  // namespace

// The other one is left without a statement, so that its destructor hands none back.
Rows::Rows(Rows&& other) noexcept
    : _statement(std::exchange(other._statement, nullptr)), _idle(other._idle), _bound(other._bound) {}

Rows::~Rows() {
    if (!_statement) return;
    // Ends a query that was left half-way, which would otherwise keep its read transaction open.
    sqlite3_reset(_statement);
    sqlite3_clear_bindings(_statement);
    _idle->push_back(_statement);
}

bool Rows::Next() {
    // Not to be called again after false: SQLite would run the statement anew.
    int code = sqlite3_step(_statement);
    if (code != SQLITE_ROW && code != SQLITE_DONE) Check(sqlite3_db_handle(_statement), code);
    return code == SQLITE_ROW;
}

int64_t Rows::Number(int column) const { return sqlite3_column_int64(_statement, column); }

std::string Rows::Text(int column) const {
    auto* text = reinterpret_cast<const char*>(sqlite3_column_text(_statement, column));
    return text ? std::string(text, size_t(sqlite3_column_bytes(_statement, column))) : std::string();
}

bool Rows::IsNull(int column) const { return sqlite3_column_type(_statement, column) == SQLITE_NULL; }

void Rows::Bind(int64_t number) {
    // SQLite counts question marks from 1, hence the increment first.
    Check(sqlite3_db_handle(_statement), sqlite3_bind_int64(_statement, ++_bound, number));
}

void Rows::Bind(std::string_view text) {
    const char* bytes = text.empty() ? "" : text.data();  // no pointer would mean NULL
    // SQLITE_TRANSIENT makes SQLite copy the bytes, so the text may go before the rows do.
    Check(sqlite3_db_handle(_statement),
          sqlite3_bind_text64(_statement, ++_bound, bytes, text.size(), SQLITE_TRANSIENT, SQLITE_UTF8));
}

void Rows::Bind(std::nullopt_t) {
    Check(sqlite3_db_handle(_statement), sqlite3_bind_null(_statement, ++_bound));
}

Database::Database(const std::string& path) {
    int flags = SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_NOMUTEX;
    try {
        int code = sqlite3_open_v2(path.c_str(), &_handle, flags, nullptr);
        // Even a failed open leaves a handle, which holds the message and has to be closed below:
        // no destructor runs after a constructor throws.
        Check(_handle, code);
        sqlite3_busy_timeout(_handle, busyTime);
        RunScript(
            "PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL; PRAGMA foreign_keys = ON;"
            "PRAGMA temp_store = MEMORY; PRAGMA cache_size = -32000;"
            "BEGIN IMMEDIATE; ROLLBACK");  // fails when it can't be written
    } catch (const DatabaseError& error) {
        sqlite3_close(_handle);
        throw DatabaseError(path + ": " + error.what());
    }
}

Database::~Database() {
    // SQLite refuses to close a connection that still has statements.
    for (const auto& [text, statements] : _idle)
        for (sqlite3_stmt* statement : statements) sqlite3_finalize(statement);
    sqlite3_close(_handle);
}

void Database::RunScript(Sql statements) {
    Check(_handle, sqlite3_exec(_handle, statements.text, nullptr, nullptr, nullptr));
}

bool Database::InTransaction() const { return !sqlite3_get_autocommit(_handle); }

// A query may be run again inside its own loop, so each use takes a statement for itself.
Rows Database::Prepare(Sql sql) {
    // The map may grow while a Rows is out: its lists stay at their addresses.
    std::vector<sqlite3_stmt*>& idle = _idle[sql.text];
    sqlite3_stmt* statement = nullptr;
    if (idle.empty()) {
        Check(_handle,
              sqlite3_prepare_v3(_handle, sql.text, -1, SQLITE_PREPARE_PERSISTENT, &statement, nullptr));
    } else {
        statement = idle.back();
        idle.pop_back();
    }
    return {statement, &idle};
}

int Database::Changes() const { return sqlite3_changes(_handle); }
