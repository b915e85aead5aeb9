#pragma once
#include "server/backend/transaction.h"

// Secrets are stored only as this. They are long and random, so a plain digest can't be turned back.
std::string HashOfSecret(std::string_view secret);

// A session begins with a login, and ends a day after its last connection, or with the eighth newer one.
namespace Sessions {
// Becomes the connection's; answers its ticket.
std::string Open(ServerTransaction& transaction, int64_t account);
bool Resume(ServerTransaction& transaction, std::string_view ticket);

// Whether what its game has read can still be true: nobody has logged in to the account since, and the server
// has not started anew, perhaps with other figures or older books.
bool IsCurrent(Database& db, const Session& session);
void OutdateAll(Database& db);  // at the server's start

// Whether it is the one in which its player was last, of all his machines.
bool HasPlayer(Database& db, const Session& session);
void TakePlayer(Database& db, const Session& session);  // he goes on in an older one, and outdates all

std::optional<Session> Find(Database& db, const std::string& ticketHash);
void NoteConnected(Database& db, const std::string& ticketHash, UnixTime now);
void RemoveEnded(Database& db, UnixTime now);

void SetAppVersion(Database& db, const Session& session, std::string_view version);
std::string AppVersionOf(Database& db, const Session& session);  // empty until the game has told it

std::string IssueRoomToken(Database& db, const Session& session);
std::optional<Session> FindByRoomToken(Database& db, std::string_view token, UnixTime now);
}  // namespace Sessions
