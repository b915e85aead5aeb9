// Lets duels end in a window and photographs each from a moment before the last blow until the walls have
// closed, to be looked at as a strip (`montage`):
//
//     trial_duel_ends FOLDER [turned] [won|lost|draw|surrender|left...]
#include <sanitizer/lsan_interface.h>
#include <cstdio>
#include "config/arena_set.h"
#include "engine/app/app.h"
#include "engine/draw/drawing.h"
#include "engine/scenes/resources.h"
#include "engine/scenes/scene.h"
#include "match/board/grid_controller.h"
#include "match/match_mode.h"
#include "match/objects/brick.h"
#include "match/player_controller.h"
#include "pvp/gameplay_controller_pvp.h"
#include "pvp/lineup.h"
#include "pvp/move_objects_pvp.h"

namespace {
constexpr double frame = 1.0 / 60;
// Twelve frames at 60 a second lie between two pictures, so they are 0.2 seconds apart, and 33 of
// them span 6.4 seconds.
constexpr int framesPerPicture = 12, pictures = 33;

// The local player's bricks are positive. He sees it so, whichever side is his.
constexpr int board[][9] = {{},
                            {0, 0, 0, 0, 6, 0, 0, 0, 0},
                            {0, -6, 4, 0, 8, -6, 0, 14, 0},
                            {3, 0, 7, 5, 0, -2, 6, 0, 0},
                            {0, 0, 3, 0, 0, 9, -5, 2, 0},
                            {0, 5, -6, 0, 7, 0, 0, 8, 4},
                            {-9, 0, 0, 0, 0, -3, -3, 0, 0},
                            {0, -4, 0, 0, -7, 0, 0, -3, 0},
                            {-8, 0, 0, -6, 0, 0, -8, 0, 0},
                            {0, -6, 0, 0, 0, -6, 0, 0, 0}};

void Frames(int count) {
    while (count-- > 0) App::Frame(frame);
}

// Lays the table above as the local player sees it. An entry of -6 becomes a brick of the opponent
// with a value of 6 and a greatest value of 12; a zero leaves the cell empty. The grid may be no
// wider than the nine columns of the table.
void LayBoard(GridController& grid, PlayerType local) {
    grid.Clear();
    for (int row = 0; row < int(std::size(board)); ++row)
        for (int x = 0; x < grid.Width(); ++x) {
            auto model = std::make_shared<BrickObjectModel>();
            model->Value = std::abs(board[row][x]);
            model->MaxValue = 2 * model->Value;
            // For a local player at the top the rows are counted from the other end: in a grid of
            // 12 rows, row 1 lands at 10.
            const int y = local == PlayerType::Bottom ? row : grid.Height() - 1 - row;
            if (model->Value)
                grid.CreateArenaObject(model, x, y, board[row][x] > 0 ? local : Opponent(local), false);
        }
}

// The first three ways end the duel directly. Any other word leads to the moving of the bricks,
// where Film has already settled whose turn it is, and so who strikes.
void End(GameplayControllerPVP& duel, const std::string& how) {
    if (how == "surrender") return duel.Surrender();
    if (how == "left") return duel.DisconnectAndEndGame(MatchResult::Win, PlayerQuitReason::Disconnected);
    if (how == "draw") return duel.EndWith(MatchResult::Draw);
    duel.GoToState<GameplayStateMoveObjectsPVP>();
}

void Film(const std::string& how, const std::string& path) {
    Resources::FindAsset<ArenaSet>("ArenaSet")->SelectArena("arena_1");
    Scenes::Load("UIGameplayPVP");
    Scenes::Load("GameplayPVP");
    auto* duel = Scenes::FindFirst<GameplayControllerPVP>();
    while (!duel->CurrentPlayer() || !duel->CurrentPlayer()->HasTurn()) Frames(1);
    Frames(250);  // of greetings
    duel->Grid()->Clear();
    duel->GoToState<GameplayStateMoveObjectsPVP>();
    PlayerController* local = duel->LocalPlayerController();
    // The player whose turn it is strikes, and the other is the victim, so for a defeat the turn
    // goes to the enemy.
    duel->SetCurrentPlayer(how == "lost" ? local->Enemy.Get() : local);
    PlayerController* victim = duel->CurrentPlayer()->Enemy;
    // Leaves the victim 5 health, so that little is needed for the last blow: from 100, it takes
    // 95.
    victim->DealDamage(victim->Health() - 5, DamageSourceType::Other, true);
    LayBoard(*duel->Grid(), local->Type);
    End(*duel, how);
    for (int count = 0; count < pictures; ++count) {
        // Counting from 100 keeps three digits in every name, so the pictures sort in the order in
        // which they were taken.
        Drawing::SaveScreenshot(Concat(path, "-", 100 + count, ".png"));
        Frames(framesPerPicture);
    }
    // The next film must find its own duel with FindFirst, not this one.
    Scenes::UnloadAll();
}
}  // namespace

int main(int count, char** arguments) {
    if (count < 2) return std::puts("trial_duel_ends FOLDER [turned] [won|lost|draw|surrender|left...]"), 2;
#ifdef __SANITIZE_ADDRESS__
    const __lsan::ScopedDisabler driversKeepSomeMemory;
#endif
    std::vector<std::string> ends(arguments + 2, arguments + count);
    App::Options options;
    options.width = 405, options.height = 720;
    App::Start(options);
    Lineup::local = Lineup{"felisko", 2};
    Lineup::opponent = Lineup{"wolvane", 2};
    // Takes the word out and tells whether it was there. This has to come before the check for an
    // empty list, so that "turned" alone still films all five ends.
    MatchMode::isRotated = std::erase(ends, "turned") > 0;
    if (ends.empty()) ends = {"won", "lost", "draw", "surrender", "left"};
    for (const std::string& how : ends)
        Film(how, Concat(arguments[1], "/", how, MatchMode::isRotated ? "-turned" : ""));
    App::Stop();
    return ErrorCount() > 0;
}
