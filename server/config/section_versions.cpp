/*
 * Keeps a version number for the text of each section and raises it when the text's digest differs
 * from the stored one. Update writes in a single transaction, so the numbers change together or
 * not at all.
 */
#include "server/config/section_versions.h"
#include "base/codec/digest.h"
#include "base/guid.h"
#include "server/config/configuration.h"
#include "server/storage/schema.h"

REGISTER_TABLES("configuration", R"(
    CREATE TABLE section_versions (
        section TEXT PRIMARY KEY,
        digest TEXT NOT NULL,
        version INTEGER NOT NULL
    ) STRICT, WITHOUT ROWID;
)");

namespace {
// Chance keeps a new database, or one restored from a backup, from giving a number that a game has cached for
// another text.
constexpr uint32_t largestFirstVersion = 1'000'000'000;
// After a first version of 1,000,000,000 an int still has room for more than 1,147,000 such rises.
constexpr uint32_t largestRise = 1000;

// From 1 to largest: with 1000, a hash of 999 gives 1000 and one of 1000 gives 1. As 0 can't come
// up, a changed text gets a higher number.
int64_t UpTo(uint32_t largest) { return 1 + uint32_t(Guid::New().Hash()) % largest; }
}  // namespace

void SectionVersions::Update(Database& db, const Configuration& config) {
    db.Run("BEGIN IMMEDIATE");
    for (const auto& [section, text] : config.SectionTexts())
        db.Run(
            "INSERT INTO section_versions VALUES (?1, ?2, ?3) "
            "ON CONFLICT DO UPDATE SET digest = ?2, version = version + ?4 WHERE digest != ?2",
            section, ToHex(Sha256(text)), UpTo(largestFirstVersion), UpTo(largestRise));
    db.Run("COMMIT");
}

std::map<std::string, int> SectionVersions::Read(Database& db) {
    std::map<std::string, int> versions;
    for (Rows rows = db.Query("SELECT section, version FROM section_versions"); rows.Next();)
        versions[rows.Text(0)] = rows.Int(1);
    return versions;
}
