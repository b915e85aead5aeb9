#pragma once
#include <initializer_list>
#include "base/register.h"
#include "server/storage/database.h"

// The tables of one theme, as the steps that made them. A database remembers how many steps of each theme it
// has taken, so a released step is never changed: add another.
//
//     REGISTER_TABLES("matches", R"(CREATE TABLE matches (account INTEGER NOT NULL REFERENCES accounts,
//     ...);)",
//                     "ALTER TABLE matches ADD COLUMN ...;");
#define REGISTER_TABLES(theme, ...) \
    [[maybe_unused]] static const bool REGISTER_NAME(tables, __COUNTER__) = Schema::Add(theme, {__VA_ARGS__})

namespace Schema {
bool Add(const char* theme, std::initializer_list<Sql> steps);
// Takes all missing steps, or none. Throws for a database that a newer server has written.
void Migrate(Database& db);
}  // namespace Schema
