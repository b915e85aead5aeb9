/*
 * Keeps a copy of the game's figures for the server and changes it on demand. The constructor
 * makes the copy unless its folder exists. Change draws a kind and a percentage, reads the shipped
 * files afresh, alters them in memory and writes both over the copy. So changes never add up: a
 * new one also takes back the last. Closed arenas are noted in the diary, which is held by
 * reference and must outlive the object.
 */
#include "trials/monkey/figures.h"
#include <algorithm>
#include <filesystem>
#include <fstream>
#include "base/codec/digest.h"
#include "base/file.h"
#include "base/json.h"
#include "base/random.h"
#include "base/text.h"
#include "protocol/config/sections.h"
#include "server/economy/arenas.h"
#include "trials/monkey/diary.h"

namespace fs = std::filesystem;

namespace {
constexpr int percents[] = {50, 75, 125, 150};  // of the shipped figure
constexpr const char* kinds[] = {"fees and prizes", "rounds", "bricks", "health", "closed arenas"};

template <class Section>
Section Shipped(const std::string& name) {
    Section section;
    if (!FromJson(ReadFile(BesideProgram("content/data/" + name)), section))
        throw std::runtime_error(name + " can't be read");
    return section;
}
}  // namespace

Figures::Figures(std::string contentFolder, Diary& diary) : _folder(std::move(contentFolder)), _diary(diary) {
    if (fs::exists(_folder)) return;
    fs::create_directories(_folder);
    fs::copy(BesideProgram("content/data"), _folder + "/data");
}

// The first duel's arena keeps its figures, for its lesson is made for them.
std::string Figures::Change(Random& chance, int64_t now) {
    const std::string kind = kinds[chance.Next(int(std::size(kinds)))];
    const int percent = percents[chance.Next(int(std::size(percents)))];
    auto change = [&](const char* which, int& figure) {
        // Whole numbers, rounded down but never below 1: 3 at 50 % gives 1, and so does 1.
        if (kind == which) figure = std::max(1, figure * percent / 100);
    };
    auto arenas = Shipped<ArenaConfigs>("ArenaConfig.json");
    for (ArenaData& arena : arenas.ArenaData) {
        if (arena.Id == tutorialArena) continue;
        for (int* coins : {&arena.EntryFee, &arena.Prize}) change("fees and prizes", *coins);
        for (int* turns : {&arena.BaseGameplayMaxTurns, &arena.SuddenDeathMaxTurns}) change("rounds", *turns);
        change("bricks", arena.InitialBrickHealth);
        // 75 and 125 are odd and leave the odd tiers open, 50 and 150 the even ones. An arena that
        // is shipped closed stays closed.
        arena.IsEnabled &= kind != "closed arenas" || arena.Tier % 2 == percent % 2;
        if (!arena.IsEnabled) _diary.closures.push_back({arena.Id, now});
    }
    auto avatars = Shipped<AvatarStatConfig>("AvatarStats.json");
    for (AvatarStat& avatar : avatars.AvatarStats)
        for (int& health : avatar.HPPerLevel) change("health", health);
    std::ofstream(_folder + "/data/ArenaConfig.json") << ToJson(arenas);
    std::ofstream(_folder + "/data/AvatarStats.json") << ToJson(avatars);
    return Concat(kind, " ", percent, " %");
}

std::string Figures::DigestOf(const Sections& figures) { return ToHex(Sha256(ToJson(figures))).substr(0, 8); }
