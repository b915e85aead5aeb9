/*
 * Keeps the logins of accounts, and the room tokens that hang on them. Open and Resume set the
 * transaction's session, whose row tells the other functions what to work on. Tickets and tokens
 * leave here in plain text once, and are looked up by hash afterwards. Age is measured from
 * connected_at, and Resume and FindByRoomToken turn down a session that is too old even before
 * RemoveEnded deletes it.
 */
#include "server/backend/sessions.h"
#include "base/codec/digest.h"
#include "protocol/wire/secret.h"
#include "server/storage/schema.h"

REGISTER_TABLES("sessions", R"(
    CREATE TABLE sessions (
        row INTEGER PRIMARY KEY,
        account INTEGER NOT NULL REFERENCES accounts,
        ticket_hash TEXT NOT NULL UNIQUE,
        connected_at INTEGER NOT NULL, -- when it last had a connection
        app_version TEXT NOT NULL DEFAULT ''
    ) STRICT;
    CREATE INDEX sessions_by_account ON sessions (account);
    CREATE TABLE room_tokens (
        row INTEGER PRIMARY KEY,
        session INTEGER NOT NULL REFERENCES sessions ON DELETE CASCADE,
        token_hash TEXT NOT NULL UNIQUE
    ) STRICT;
    CREATE INDEX room_tokens_by_session ON room_tokens (session);
)",
                "ALTER TABLE sessions ADD COLUMN is_current INTEGER NOT NULL DEFAULT 0;",
                R"(ALTER TABLE sessions ADD COLUMN has_player INTEGER NOT NULL DEFAULT 0;
                   UPDATE sessions SET has_player = is_current;)");

namespace {
constexpr int sessionsPerAccount = 8;
constexpr int tokensPerSession = 32;  // a game asks for one or two
constexpr UnixTime afterlife = 24 * 3600 * 1000;
}  // namespace

std::string HashOfSecret(std::string_view secret) { return ToHex(Sha256(secret)); }

std::string Sessions::Open(ServerTransaction& transaction, int64_t account) {
    Database& db = transaction.db;
    std::string ticket = NewSecret(), hash = HashOfSecret(ticket);
    db.Run("INSERT INTO sessions (account, ticket_hash, connected_at) VALUES (?, ?, ?)", account, hash,
           transaction.now);
    // SQLite numbers a new row above the existing ones, so the order by row is the order of
    // logins. LIMIT -1 sets no limit and OFFSET skips the eight newest: a ninth login deletes the
    // oldest, and its room tokens go with it by the cascade.
    db.Run(
        "DELETE FROM sessions WHERE row IN "
        "(SELECT row FROM sessions WHERE account = ? ORDER BY row DESC LIMIT -1 OFFSET ?)",
        account, sessionsPerAccount);
    transaction.session = Find(db, hash);
    // TakePlayer clears is_current for the whole account, the new session included, so the mark
    // must be set after it.
    TakePlayer(db, *transaction.session);
    db.Run("UPDATE sessions SET is_current = 1 WHERE row = ?", transaction.session->row);
    return ticket;
}

bool Sessions::Resume(ServerTransaction& transaction, std::string_view ticket) {
    std::string hash = HashOfSecret(ticket);
    // One statement both checks the age and renews it. With now at 100,000,000, a session last
    // connected at 13,600,001 resumes and one at 13,600,000 doesn't, which is just what
    // RemoveEnded would delete.
    if (!transaction.db.Run("UPDATE sessions SET connected_at = ? WHERE ticket_hash = ? AND connected_at > ?",
                            transaction.now, hash, transaction.now - afterlife))
        return false;
    transaction.session = Find(transaction.db, hash);
    return true;
}

// A session whose row is gone gives no number, which counts as false.
bool Sessions::IsCurrent(Database& db, const Session& session) {
    return db.Number("SELECT is_current FROM sessions WHERE row = ?", session.row) == 1;
}

bool Sessions::HasPlayer(Database& db, const Session& session) {
    return db.Number("SELECT has_player FROM sessions WHERE row = ?", session.row) == 1;
}

void Sessions::TakePlayer(Database& db, const Session& session) {
    db.Run("UPDATE sessions SET is_current = 0, has_player = (row = ?) WHERE account = ?", session.row,
           session.account);
}

void Sessions::OutdateAll(Database& db) { db.Run("UPDATE sessions SET is_current = 0"); }

std::optional<Session> Sessions::Find(Database& db, const std::string& ticketHash) {
    Rows rows = db.Query("SELECT row, account FROM sessions WHERE ticket_hash = ?", ticketHash);
    if (!rows.Next()) return {};
    return Session{rows.Number(0), rows.Number(1), ticketHash};
}

// max keeps a late note from putting the time back when a newer connection has already moved it
// on.
void Sessions::NoteConnected(Database& db, const std::string& ticketHash, UnixTime now) {
    db.Run("UPDATE sessions SET connected_at = max(connected_at, ?) WHERE ticket_hash = ?", now, ticketHash);
}

void Sessions::RemoveEnded(Database& db, UnixTime now) {
    db.Run("DELETE FROM sessions WHERE connected_at <= ?", now - afterlife);
}

void Sessions::SetAppVersion(Database& db, const Session& session, std::string_view version) {
    db.Run("UPDATE sessions SET app_version = ? WHERE row = ?", version, session.row);
}

std::string Sessions::AppVersionOf(Database& db, const Session& session) {
    return db.Text("SELECT app_version FROM sessions WHERE row = ?", session.row).value_or("");
}

std::string Sessions::IssueRoomToken(Database& db, const Session& session) {
    std::string token = NewSecret();
    db.Run("INSERT INTO room_tokens (session, token_hash) VALUES (?, ?)", session.row, HashOfSecret(token));
    // The 33rd token of a session deletes its oldest.
    db.Run(
        "DELETE FROM room_tokens WHERE row IN "
        "(SELECT row FROM room_tokens WHERE session = ? ORDER BY row DESC LIMIT -1 OFFSET ?)",
        session.row, tokensPerSession);
    return token;
}

std::optional<Session> Sessions::FindByRoomToken(Database& db, std::string_view token, UnixTime now) {
    // The join checks the session's age as well, because an ended session may still be in the
    // table with its tokens.
    auto ticketHash = db.Text(
        "SELECT ticket_hash FROM room_tokens JOIN sessions ON sessions.row = session "
        "WHERE token_hash = ? AND connected_at > ?",
        HashOfSecret(token), now - afterlife);
    return ticketHash ? Find(db, *ticketHash) : std::nullopt;
}
