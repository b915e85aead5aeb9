/*
 * Takes a snapshot of a duel, checks one against the local match and writes one back into it. Save
 * and ApplyTo mirror each other: both players' models, the turn, and the state of the generators
 * for rows and bonuses. ApplyTo tests nothing itself and relies on Fault having found nothing. A
 * value added to the snapshot therefore needs its place in all three.
 */
#include "pvp/online/game.h"
#include <boost/describe/enum_to_string.hpp>
#include "match/balls/balls_container.h"
#include "match/board/grid_controller.h"
#include "match/player_controller.h"
#include "match/states/create_bonuses.h"
#include "match/states/generate_objects.h"
#include "pvp/gameplay_controller_pvp.h"

Game Game::Save(const GameplayControllerPVP& match) {
    // The match must own both generating states, since their pointers are used without a test,
    // here as in Fault and ApplyTo.
    const auto* rows = match.GetState<GameplayStateGenerateObjects>();
    return {.TopPlayer = match.TopPlayer()->Model(),
            .BottomPlayer = match.BottomPlayer()->Model(),
            .CurrentTurn = match.CurrentTurn(),
            .CurrentWave = match.CurrentWave(),
            .CurrentPlayer = match.CurrentPlayer()->Type,
            .BrickTypes = rows->GetObjectTypes(),
            .BrickTypesCurrent = rows->GetObjectTypesCurrent(),
            .BonusTypes = match.GetState<GameplayStateCreateBonuses>()->GetObjectTypes(),
            .TurnsWithoutShootingBricks = rows->TurnsWithoutShootingBricks,
            .TurnsWithoutKnightBricks = rows->TurnsWithoutKnightBricks,
            .TurnsWithoutTankBricks = rows->TurnsWithoutTankBricks};
}

std::string Game::Fault(const GameplayControllerPVP& match) const {
    for (const std::string& fault :
         {TopPlayer.Fault(*match.TopPlayer()), BottomPlayer.Fault(*match.BottomPlayer())})
        if (!fault.empty()) return fault;
    // Each object of one side is held against each of the other, since no two may share a cell.
    for (const ArenaObjectModelPtr& top : TopPlayer.Board.objects)
        for (const ArenaObjectModelPtr& bottom : BottomPlayer.Board.objects)
            if (top->PositionX == bottom->PositionX && top->PositionY == bottom->PositionY)
                return Concat("objects of both sides at ", top->PositionX, ", ", top->PositionY);

    const Arena& arena = *match.PvpGameInfo()->Arena;
    // With 20 base turns and 10 of sudden death, turns 1 to 30 are possible. A wave is one turn of
    // each side: turns 1 and 2 give wave 1, turns 3 and 4 wave 2, and turn 5 gives (5 + 1) / 2 =
    // 3.
    if (CurrentTurn < 1 || CurrentTurn > arena.BaseGameplayMaxTurns() + arena.SuddenDeathMaxTurns() ||
        CurrentWave != (CurrentTurn + 1) / 2)
        return Concat("turn ", CurrentTurn, " in wave ", CurrentWave);
    const PlayerType first = match.StartingPlayer()->Type;
    // The starting player has the odd turns and his opponent the even ones, so the side follows
    // from the turn and any other value is a fault.
    if (CurrentPlayer != (CurrentTurn % 2 == 1 ? first : Opponent(first)))
        return Concat("side ", int(CurrentPlayer), " in turn ", CurrentTurn);

    const auto* rows = match.GetState<GameplayStateGenerateObjects>();
    if (!rows->ArePossible(BrickTypes) || !rows->ArePossible(BrickTypesCurrent)) return "rows that can't be";
    if (!match.GetState<GameplayStateCreateBonuses>()->ArePossible(BonusTypes))
        return "bonuses that can't be";
    for (int count : {TurnsWithoutShootingBricks, TurnsWithoutKnightBricks, TurnsWithoutTankBricks})
        if (!PlayerModel::IsCount(count)) return Concat(count, " rows without a special brick");
    return "";
}

void Game::ApplyTo(GameplayControllerPVP& match) const {
    // Board and balls are cleared before the models are set; done afterwards, it would wipe out
    // what the snapshot has just brought.
    match.Grid()->Clear();
    match.BottomPlayer()->ballsContainer->Reset(true);
    match.TopPlayer()->ballsContainer->Reset(true);
    match.TopPlayer()->SetModel(TopPlayer);
    match.BottomPlayer()->SetModel(BottomPlayer);
    match.ForceWave(CurrentTurn, CurrentWave, CurrentPlayer);
    LogWarning("CurrentPlayer from sync: ", boost::describe::enum_to_string(CurrentPlayer, ""));
    match.GetState<GameplayStateCreateBonuses>()->SetObjectTypes(BonusTypes);
    auto* rows = match.GetState<GameplayStateGenerateObjects>();
    rows->SetObjectTypes(BrickTypes);
    rows->SetObjectTypesCurrent(BrickTypesCurrent);
    rows->TurnsWithoutShootingBricks = TurnsWithoutShootingBricks;
    rows->TurnsWithoutKnightBricks = TurnsWithoutKnightBricks;
    rows->TurnsWithoutTankBricks = TurnsWithoutTankBricks;
}

int Game::CompareTo(const Game* other) const {
    if (!other) return 1;
    // The difference of two comparisons gives the sign: waves 5 and 3 make 1 - 0 = 1, waves 3 and
    // 5 make 0 - 1 = -1. Turns 3 and 4 share wave 2 and so compare as 0, although operator== tells
    // them apart.
    return (CurrentWave > other->CurrentWave) - (CurrentWave < other->CurrentWave);
}

bool Game::operator==(const Game& other) const {
    return TopPlayer == other.TopPlayer && BottomPlayer == other.BottomPlayer &&
           CurrentTurn == other.CurrentTurn && CurrentWave == other.CurrentWave &&
           CurrentPlayer == other.CurrentPlayer && BrickTypes == other.BrickTypes;
}
