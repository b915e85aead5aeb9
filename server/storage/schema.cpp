/*
 * Brings a database's tables up to date. Add collects the steps of each theme while static objects
 * are initialized, and Migrate later compares their number with the version stored per theme and
 * runs the missing ones in one transaction.
 */
#include "server/storage/schema.h"
#include <map>
#include "base/text.h"

namespace {
// By name, so that every build takes them in the same order.
std::map<std::string, std::vector<Sql>>& Themes() {
    // Made at the first call, as static objects of different files register in no set order.
    static std::map<std::string, std::vector<Sql>> themes;
    return themes;
}

void TakeMissingSteps(Database& db) {
    db.Run("CREATE TABLE IF NOT EXISTS schema_versions (theme TEXT PRIMARY KEY, version INTEGER NOT NULL)");
    std::map<std::string, size_t> taken;
    for (Rows rows = db.Query("SELECT theme, version FROM schema_versions"); rows.Next();)
        taken[rows.Text(0)] = size_t(rows.Number(1));
    for (const auto& [theme, version] : taken)
        if (!Themes().contains(theme) || version > Themes().at(theme).size())
            throw DatabaseError(
                Concat("A newer server has written this database: ", theme, " is at version ", version));

    for (const auto& [theme, steps] : Themes()) {
        if (taken[theme] == steps.size()) continue;
        // A theme at version 1 with three steps runs steps[1] and steps[2] and is then at version
        // 3; one that isn't in the table yet starts from 0.
        for (size_t step = taken[theme]; step < steps.size(); ++step) db.RunScript(steps[step]);
        db.Run("REPLACE INTO schema_versions VALUES (?, ?)", theme, int64_t(steps.size()));
    }
}
}  // namespace

bool Schema::Add(const char* theme, std::initializer_list<Sql> steps) {
    if (!Themes().emplace(theme, steps).second)
        throw std::logic_error(Concat("Two themes are named ", theme));
    return true;
}

void Schema::Migrate(Database& db) {
    db.Run("BEGIN IMMEDIATE");
    try {
        TakeMissingSteps(db);
        db.Run("COMMIT");
    } catch (...) {
        // SQLite may have ended the transaction by itself; a ROLLBACK would then throw and hide
        // the first error.
        if (db.InTransaction()) db.Run("ROLLBACK");
        throw;
    }
}
