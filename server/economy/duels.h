#pragma once
#include <cstdint>
#include <vector>

class Database;

// Both players of the duels between these accounts are away, or one of them is back.
void NoteDeserted(Database& db, const std::vector<int64_t>& players, bool isDeserted);
