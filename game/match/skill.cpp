#include "match/skill.h"
#include "core/enum_conversions.h"
#include "base/random.h"
#include "match/objects/brick.h"
#include "match/gameplay_controller.h"
#include "match/board/grid_controller.h"
#include "match/player_controller.h"

Event<PlayerController*> SkillPVP::OnSkillUsed;

Skill::Skill(GameplayController* controller) : _gameplayController(controller) {}

PlayerController* Skill::CurrentPlayer() const { return _gameplayController->CurrentPlayer(); }

PlayerType Skill::CurrentPlayerType() const { return CurrentPlayer()->Type; }

GridController* Skill::Grid() const { return _gameplayController->Grid(); }

void Skill::SkillUsed() { onEffectComplete(); }

void Skill::HitBrick(Brick* brick, int damage) { brick->TakeDamage(damage, nullptr, true); }

void Skill::HealBrick(Brick* brick, int life, bool limitLife, bool increaseMaxLife) {
    brick->AddLife(life, limitLife, true);
    if (increaseMaxLife && brick->Life() > brick->MaxLife()) brick->SetMaxLife(brick->Life());
}

std::vector<std::vector<Brick*>> Skill::GetEnemyHorizontalLines() const {
    std::vector<std::vector<Brick*>> lines;
    for (int y = 0; y < Grid()->Height(); ++y) {
        std::vector<Brick*> line;
        for (GridCell* cell : Grid()->GetHorizontalLine(y))
            if (cell->ContainsBrick(EnemyPlayerType())) line.push_back(static_cast<Brick*>(cell->ArenaObject()));
        if (!line.empty()) lines.push_back(std::move(line));
    }
    if (CurrentPlayerType() == PlayerType::Bottom) std::reverse(lines.begin(), lines.end());
    return lines;
}

std::vector<std::vector<Brick*>> Skill::GetEnemyVerticalLines() const {
    std::vector<std::vector<Brick*>> lines;
    for (int x = 0; x < Grid()->Width(); ++x) {
        std::vector<Brick*> line;
        for (GridCell* cell : Grid()->GetVerticalLine(x))
            if (cell->ContainsBrick(EnemyPlayerType())) line.push_back(static_cast<Brick*>(cell->ArenaObject()));
        if (CurrentPlayerType() == PlayerType::Bottom) std::reverse(line.begin(), line.end());
        if (!line.empty()) lines.push_back(std::move(line));
    }
    return lines;
}

SkillPVP::SkillPVP(SkillDataPVP data, GameplayController* controller)
    : Skill(controller), _data(std::move(data)), _skillType(ToEnum<SkillType>(_data.SkillType)) {}

PlayerType SkillPVP::EnemyPlayerType() const { return Opponent(CurrentPlayerType()); }

void SkillPVP::Use() {
    PlayerController* player = CurrentPlayer();
    player->ClearEnergy();
    Level = player->PlayerProps().AvatarLevel;
    OnUse();
    OnSkillUsed(player);
    SkillUsed();
}

bool SkillPVP::OptimalMomentToUseSkill() const {
    return _data.Strategy == "Default" && SharedRandom::Value() * 100 < float(_data.StrategyValue);
}
