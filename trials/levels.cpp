// The game's own bot plays the missions, without power-ups, and tells how they went. Or an ordinary person
// does: he sees three hits ahead and misses by 3 degrees. Or they are all drawn.
//
//     trial_levels [person] GAMES [LEVEL...]
//     trial_levels sheet FILE.svg
//
// It proposes thresholds: the second star at the middle of the winning scores, the third at their best
// tenth. The first missions, which a newcomer wins at once, are to please him: there the second star comes
// with the win, and the third with the best third of the scores. From 20 games on it fails for a level that
// is not won once in twenty tries, or one of the first ten that is not nearly always won; from 100 on also
// for a third star that is out of reach or a gift. In a release build, 100 games of every level take a minute
// or two.
//
// In every test run: 20 1 6 30
#include <algorithm>
#include <array>
#include <boost/describe/enum_to_string.hpp>
#include <cstdio>
#include <fstream>
#include "base/guid.h"
#include "base/log.h"
#include "base/random.h"
#include "base/text.h"
#include "engine/app/app.h"
#include "engine/scenes/resources.h"
#include "match/level_data.h"
#include "pve/pve_data.h"
#include "testing/mission_bot.h"
#include "trials/tournament/aim.h"

namespace {
constexpr int triesForAWin = 20, gamesToJudgeStars = 100, firstLevels = 10;
constexpr double nearlyAlways = 0.9;  // of all games

struct Stars {
    double second, third;  // where their thresholds lie among the winning scores
    double gift;           // the third must not come in more of all games
};
constexpr int welcomes = 3;  // so many missions are to please a newcomer
constexpr Stars StarsOf(int number) { return number <= welcomes ? Stars{0, 0.7, 0.6} : Stars{0.5, 0.9, 0.3}; }

const char* NameOf(LevelDifficutly difficulty) { return boost::describe::enum_to_string(difficulty, "?"); }

// ---- The games

BotGame::Aim* aim = nullptr;  // the bot's own
float AimAsAPerson(PlayerController& player) { return ChooseAngle(Aim::Ordinary, player); }

struct Results {
    int games = 0, turns = 0;  // the turns of all wins
    std::vector<int> winningScores;
    std::array<int, Campaign::mostStars + 1> winsByStars{};

    int Wins() const { return int(winningScores.size()); }
    int ScoreAt(double share) const { return Wins() ? winningScores[size_t(share * (Wins() - 1) + 0.5)] : 0; }
};

Results Play(const LevelData& level, int number, int games) {
    Results results{.games = games};
    for (int i = 0; i < games; ++i) {
        SharedRandom::Seed(number * 1000 + i);
        Guid::SeedForTests(uint64_t(number * 1000 + i));  // a mission's turns take their seeds from there
        BotGame game = BotGame::Play(level, aim);
        if (!game.isWon) continue;
        results.turns += game.turns;
        results.winningScores.push_back(game.score);
        ++results.winsByStars[size_t(game.stars)];
    }
    std::ranges::sort(results.winningScores);
    return results;
}

const char* FaultOf(const Results& results, int number) {
    if (aim || results.games < triesForAWin) return "";  // the limits are the bot's
    if (results.Wins() * triesForAWin < results.games) return "too hard";
    if (number <= firstLevels && results.Wins() < nearlyAlways * results.games) return "too hard a start";
    if (results.games < gamesToJudgeStars) return "";
    if (results.winsByStars.back() == 0) return "three stars are out of reach";
    if (results.winsByStars.back() > StarsOf(number).gift * results.games) return "three stars are a gift";
    return "";
}

bool Prove(const PVEData& campaign, const std::vector<int>& numbers, int games) {
    bool isSound = true;
    std::puts(
        "                                proposed            present             wins with\n"
        "level        wins  of  turns    2nd star  3rd star  2nd star  3rd star  1, 2, 3 stars");
    for (int number : numbers) {
        auto level = LevelData::Load(campaign.GetLevelIdByLevel(number));
        if (!level) return false;
        Results results = Play(*level, number, games);
        const Stars stars = StarsOf(number);
        const char* fault = FaultOf(results, number);
        isSound = isSound && !*fault;
        std::printf("%-3d %-7s %5d %3d %6.1f %11d %9d %9d %9d %6d %3d %3d  %s\n", number,
                    NameOf(campaign.GetDifficultyForLevel(number)), results.Wins(), games,
                    double(results.turns) / std::max(results.Wins(), 1), results.ScoreAt(stars.second),
                    results.ScoreAt(stars.third), level->ScorePerRank.at(1), level->ScorePerRank.at(2),
                    results.winsByStars[1], results.winsByStars[2], results.winsByStars[3], fault);
        std::fflush(stdout);
    }
    return isSound;
}

// ---- The sheet

constexpr int cell = 16, boardWidth = 9 * cell, gap = 14, captionHeight = 22, levelsInALine = 12;

// Later waves stand above the first, in the order in which they come down.
int RowsOf(const LevelData& level) {
    int firstRows = 1;
    for (const LevelObjectData& object : level.Waves.at(0).objects)
        firstRows = std::max(firstRows, object.y + 1);
    return firstRows + int(level.Waves.size()) - 1;
}

// Around the origin. The tougher a brick is among those of its level, the redder.
std::string Shape(const LevelObjectData& object, int mostLife) {
    const double toughness = double(object.health) / mostLife;
    const std::string paint =
        Concat("rgb(255,", int(215 - 170 * toughness), ",", int(70 + 30 * toughness), ")");
    auto path = [](std::string_view outline, std::string_view color) {
        return Concat("<path d='", outline, "' fill='", color, "'/>");
    };
    auto disc = [](std::string_view color) { return Concat("<circle r='6' fill='", color, "'/>"); };
    constexpr const char *square = "M-7-7h14v14h-14z", *across = "M-6-1.5h12v3h-12z",
                         *upright = "M-1.5-6h3v12h-3z";
    // An outline for each quarter turn: some converters turn a shape the wrong way round.
    constexpr const char* halves[] = {"M-7-7h14l-14 14z", "M-7-7v14h14z", "M7-7v14h-14z", "M-7-7h14v14z"};
    constexpr const char* arrows[] = {"M0-5l3 9h-6z", "M-5 0l9 3v-6z", "M0 5l3-9h-6z", "M5 0l-9 3v-6z"};
    const int turns = object.rotation / 90 & 3;
    switch (object.type) {
        case ObjectType::HalfBrick: return path(halves[turns], paint);
        case ObjectType::DiamondBrick: return path("M0-8l8 8-8 8-8-8z", paint);
        case ObjectType::ShieldedBrick: return path(square, paint) + path("M-8 3h16v5h-16z", "#d5e6ff");
        case ObjectType::BombBrick: return path(square, "#c07aff") + disc("#0d1238");
        case ObjectType::LaserBrickHorizontal: return path(square, "#8a44ec") + path(across, "#fff");
        case ObjectType::LaserBrickVertical: return path(square, "#8a44ec") + path(upright, "#fff");
        case ObjectType::LaserBrickCross:
            return path(square, "#8a44ec") + path(Concat(across, upright), "#fff");
        case ObjectType::PlusBonus: return disc("#36bf46") + path(Concat(across, upright), "#fff");
        case ObjectType::HorizontalBonus: return disc("#1f7df2") + path(across, "#fff");
        case ObjectType::VerticalBonus: return disc("#1f7df2") + path(upright, "#fff");
        case ObjectType::BounceBonus: return disc("#1f7df2") + path(arrows[turns], "#fff");
        case ObjectType::Skull: return disc("#17b39a") + path("M-5-1h10a5 5 0 0 1-10 0z", "#0d1238");
        default: return path(square, paint);
    }
}

std::string Picture(const LevelData& level) {
    int mostLife = 1;
    for (const LevelWaveData& wave : level.Waves)
        for (const LevelObjectData& object : wave.objects) mostLife = std::max(mostLife, object.health);
    std::string svg =
        Concat("<rect width='", boardWidth, "' height='", RowsOf(level) * cell, "' fill='#232c75'/>");
    for (int top = int(level.Waves.size()) - 1; const LevelWaveData& wave : level.Waves) {
        for (const LevelObjectData& object : wave.objects)
            svg += Concat("<g transform='translate(", object.x * cell + cell / 2, " ",
                          (top + object.y) * cell + cell / 2, ")'>", Shape(object, mostLife), "</g>\n");
        --top;
    }
    return svg;
}

bool DrawSheet(const PVEData& campaign, const char* path) {
    std::string svg;
    int top = gap, bottom = 0;
    for (int number = 1; number <= campaign.LevelsCount(); ++number) {
        auto level = LevelData::Load(campaign.GetLevelIdByLevel(number));
        if (!level) return false;
        int column = (number - 1) % levelsInALine;
        if (column == 0) top = bottom + captionHeight + gap;
        bottom = std::max(bottom, top + RowsOf(*level) * cell);
        svg += Concat("<g transform='translate(", gap + column * (boardWidth + gap), " ", top,
                      ")'><text y='-6' fill='#fff' font-family='sans-serif' font-size='14'>", number, " ",
                      NameOf(campaign.GetDifficultyForLevel(number)), ", ", level->Balls, " balls</text>",
                      Picture(*level), "</g>\n");
    }
    const std::string size =
        Concat("width='", gap + levelsInALine * (boardWidth + gap), "' height='", bottom + gap, "'");
    std::ofstream file(path);
    file << "<svg xmlns='http://www.w3.org/2000/svg' stroke='none' " << size << "><rect " << size
         << " fill='#0d1238'/>\n"
         << svg << "</svg>\n";
    return file.flush().good();
}
}  // namespace

int main(int count, char** arguments) {
    if (count > 1 && std::string_view(arguments[1]) == "person") aim = AimAsAPerson, --count, ++arguments;
    const bool isSheet = count == 3 && std::string_view(arguments[1]) == "sheet";
    const int games = count > 1 ? std::atoi(arguments[1]) : 0;
    if (!isSheet && games < 1) return std::puts("trial_levels [person] GAMES [LEVEL...] | sheet FILE.svg"), 2;

    App::Start({.headless = true});
    const PVEData& campaign = *Resources::FindAsset<PVEData>("PVEData");
    std::vector<int> numbers;
    for (int i = 2; i < count; ++i) numbers.push_back(std::atoi(arguments[i]));
    for (int number = 1; count == 2 && number <= campaign.LevelsCount(); ++number) numbers.push_back(number);
    bool isSound = isSheet ? DrawSheet(campaign, arguments[2]) : Prove(campaign, numbers, games);
    App::Stop();
    return !isSound || ErrorCount() > 0;
}
