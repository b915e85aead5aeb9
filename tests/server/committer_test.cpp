/*
 * Puts two jobs into one commit, lets the first one spoil it, and checks that the second is told
 * whether its own row is really stored.
 */
#include "server/storage/committer.h"
#include <gmock/gmock.h>
#include "server/storage/database.h"

TEST(Committer, TellsEachJobTheTruthWhateverBecomesOfAnotherInItsCommit) {
    struct Case {
        const char* name;
        // A job is its work and a callback that hears whether the work is on disk; the callback
        // may be null.
        Committer::Job first;
        bool isOnDisk;
    } cases[] = {
        {"SQLite has dropped the transaction, as it does on a full disk",
         {[](Database& db) { db.Run("ROLLBACK"); }, nullptr},
         false},
        {"the other one's end fails",
         {[](Database&) {}, [](bool) { throw std::runtime_error("Broken"); }},
         true},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        Database db(":memory:");
        db.Run("CREATE TABLE notes (text TEXT)");
        Committer committer(db, nullptr);
        // Empty until the callback runs, so a job that is told nothing fails the test too.
        std::optional<bool> told;
        committer.Add(each.first);
        committer.Add({[](Database& db) { db.Run("INSERT INTO notes VALUES ('x')"); },
                       [&](bool isOnDisk) { told = isOnDisk; }});
        committer.Step();
        EXPECT_EQ(told, each.isOnDisk);
        EXPECT_EQ(db.Number("SELECT count(*) FROM notes"), each.isOnDisk);
    }
}
