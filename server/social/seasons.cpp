/*
 * Numbers weeks from Monday to Monday in UTC, and counts seasons from the week that the database
 * keeps as its first.
 */
#include "server/social/seasons.h"
#include "server/economy/books.h"
#include "server/storage/schema.h"

REGISTER_TABLES("seasons", "CREATE TABLE first_season (week INTEGER NOT NULL) STRICT;");

namespace {
constexpr UnixTime day = 24 * hour, week = 7 * day;
constexpr UnixTime firstMonday = -3 * day;  // 1970 began on a Thursday

// Time 0 gives 3 days / 7 days = 0, and Monday the 5th of January 1970 gives 7 / 7 = 1.
int64_t WeekOf(UnixTime time) { return (time - firstMonday) / week; }
}  // namespace

void Seasons::NoteServerStart(Database& db, UnixTime now) {
    db.Run("INSERT INTO first_season SELECT ? WHERE NOT EXISTS (SELECT 1 FROM first_season)", WeekOf(now));
}

int Seasons::At(Database& db, UnixTime time) {
    NoteServerStart(db, time);  // in case the disk refused it then
    // A time before the first week counts as season 0.
    return int(std::max<int64_t>(0, WeekOf(time) - db.Number("SELECT week FROM first_season").value()));
}

UnixTime Seasons::NextTurn(UnixTime now) { return firstMonday + (WeekOf(now) + 1) * week; }
