/*
 * Creates persons and finds them again by their secret key. Create stores only the key's hash and
 * returns the key itself in Issued, so it can't be read back from the table later; FindByKey
 * hashes what it is given and compares hashes.
 */
#include "server/backend/persons.h"
#include <boost/algorithm/string/case_conv.hpp>
#include <boost/algorithm/string/trim.hpp>
#include "protocol/wire/secret.h"
#include "server/backend/sessions.h"
#include "server/storage/schema.h"

REGISTER_TABLES("persons", R"(
    CREATE TABLE persons (
        row INTEGER PRIMARY KEY,
        id TEXT NOT NULL UNIQUE,
        name TEXT NOT NULL,
        key_hash TEXT NOT NULL UNIQUE,
        account INTEGER UNIQUE REFERENCES accounts -- once linked
    ) STRICT;
)",
                R"(
    ALTER TABLE persons ADD COLUMN maker INTEGER REFERENCES accounts;
    CREATE INDEX persons_by_maker ON persons (maker);
)");

namespace {
constexpr size_t idBytes = 4;  // short enough to tell a friend
}

Persons::Issued Persons::Create(Database& db, std::string_view name) {
    // Four random bytes give about 4.3 billion ids, so a clash is possible: the insert then
    // returns no row, and the loop tries a new id and key.
    while (true) {
        std::string id = RandomHex(idBytes), key = NewSecret();
        if (auto row = db.Number("INSERT INTO persons (id, name, key_hash) VALUES (?, ?, ?) "
                                 "ON CONFLICT (id) DO NOTHING RETURNING row",
                                 id, name, HashOfSecret(key)))
            return {*row, id, key};
    }
}

std::optional<int64_t> Persons::FindByKey(Database& db, std::string_view key) {
    return db.Number("SELECT row FROM persons WHERE key_hash = ?", HashOfSecret(key));
}

std::optional<std::string> Persons::CheckedId(const std::string& text) {
    std::string id = boost::to_lower_copy(boost::trim_copy(text));
    // Eight digits, two for each byte: " 00AB12CD " passes as "00ab12cd".
    if (id.size() != 2 * idBytes || id.find_first_not_of("0123456789abcdef") != id.npos) return {};
    return id;
}
