/*
 * Runs a skill as a rule that changes the board at once and an effect that shows the change
 * afterwards. Use calls the rule, which works through the helpers here and ends with Show or
 * ShowNothing. Hitting and healing register the brick with the effect, which owes it its final
 * look. When the effect is done, its event comes back through OnEffectComplete to
 * onEffectComplete. In duels, a completion that comes during the rule is held back until
 * OnSkillUsed has been raised.
 */
#include "match/skill.h"
#include <algorithm>
#include <boost/describe/enum_from_string.hpp>
#include "base/log.h"
#include "base/random.h"
#include "engine/scenes/resources.h"
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"
#include "match/objects/brick.h"
#include "match/player_controller.h"

namespace {
std::vector<Brick*> BricksIn(const std::vector<GridCell*>& cells, PlayerType owner) {
    std::vector<Brick*> bricks;
    for (GridCell* cell : cells)
        if (cell->ContainsBrick(owner)) bricks.push_back(static_cast<Brick*>(cell->ArenaObject()));
    return bricks;
}

bool IsEmpty(const std::vector<Brick*>& line) { return line.empty(); }
}  // namespace

Skill::Skill(const SkillData& data, GameplayController* controller) : _gameplayController(controller) {
    Object* model = Resources::Template(RESOURCESPATH + data.Id);
    if (!model || !model->Get<SkillEffect>()) {
        LogInfo("Effect ", data.Id, " doesn't exist");
        return;
    }
    Object* copy = model->CopyAsleep(nullptr, controller->object->GetScene());
    // Switched off before it wakes, so that nothing of it shows until SkillEffect::Use switches it
    // on.
    copy->SetActive(false);
    copy->Wake();
    _effect = copy->Get<SkillEffect>();
    _effect->onComplete.Add(this, [this] { OnEffectComplete(); });
    _effect->Initialize(data.Id, controller);
}

Skill::~Skill() {
    if (_effect) _effect->Dismiss();
}

PlayerController* Skill::CurrentPlayer() const { return _gameplayController->CurrentPlayer(); }

PlayerType Skill::CurrentPlayerType() const { return CurrentPlayer()->Type; }

GridController* Skill::Grid() const { return _gameplayController->Grid(); }

void Skill::SkillUsed() {
    if (_effect) return;
    LogInfo("Effect ", Id(), " doesn't exist");
    onEffectComplete();
}

void Skill::Show(std::any dataModel) {
    if (_effect) _effect->Use(std::move(dataModel));
}

void Skill::ShowNothing() {
    if (_effect) OnEffectComplete();
}

HeldBrick Skill::Hold(Brick* brick) {
    if (_effect) _effect->Owe(brick);
    return HeldBrick(brick);
}

HeldBrick Skill::HitBrick(Brick* brick, int damage, bool removeFromCell) {
    // Held before the damage, while the brick still has its cell, because HeldBrick notes its
    // place now.
    HeldBrick held = Hold(brick);
    if (!held) return held;  // an earlier hit set off an explosion that took it
    brick->TakeDamage(damage, nullptr, !_effect);
    // An earlier hit may have emptied it.
    if (_effect && removeFromCell && brick->Life() <= 0 && brick->Cell()) brick->Cell()->Empty(false);
    return held;
}

HeldBrick Skill::HealBrick(Brick* brick, int healAmount, bool limitLife, bool increaseMaxLife) {
    brick->AddLife(healAmount, limitLife, !_effect);
    // A life of 13 with a maximum of 10 raises the maximum to 13.
    if (increaseMaxLife && brick->Life() > brick->MaxLife()) brick->SetMaxLife(brick->Life());
    return Hold(brick);
}

Brick* Skill::CreateBrick(ObjectType type, int life, int maxLife, GridCell* cell, PlayerType owner,
                          bool forceTake) {
    auto model = std::make_shared<BrickObjectModel>(type);
    model->Value = life;
    model->MaxValue = maxLife;
    return static_cast<Brick*>(Grid()->CreateArenaObject(model, cell->X(), cell->Y(), owner, forceTake));
}

Skill::Bricks Skill::EnemyBricks() const { return Grid()->GetObjectsOfType<Brick>(EnemyPlayerType()); }

Skill::Bricks Skill::OwnBricks() const { return Grid()->GetObjectsOfType<Brick>(CurrentPlayerType()); }

std::vector<Skill::Bricks> Skill::GetEnemyHorizontalLines() const {
    std::vector<Bricks> lines;
    for (int y = 0; y < Grid()->Height(); ++y)
        lines.push_back(BricksIn(Grid()->GetHorizontalLine(y), EnemyPlayerType()));
    if (CurrentPlayerType() == PlayerType::Bottom) std::ranges::reverse(lines);
    // Rows without bricks drop out, so an index in the result is not a row number.
    std::erase_if(lines, IsEmpty);
    return lines;
}

std::vector<Skill::Bricks> Skill::GetEnemyVerticalLines() const {
    std::vector<Bricks> lines;
    for (int x = 0; x < Grid()->Width(); ++x) {
        lines.push_back(BricksIn(Grid()->GetVerticalLine(x), EnemyPlayerType()));
        // Turns the order within the column only; the columns themselves stay in order of x.
        if (CurrentPlayerType() == PlayerType::Bottom) std::ranges::reverse(lines.back());
    }
    std::erase_if(lines, IsEmpty);
    return lines;
}

std::vector<Skill::Bricks> Skill::GetLivingEnemyColumns() const {
    std::vector<Bricks> columns = GetEnemyVerticalLines();
    for (Bricks& column : columns) std::erase_if(column, [](Brick* brick) { return brick->Life() <= 0; });
    std::erase_if(columns, IsEmpty);
    return columns;
}

size_t Skill::DrawIndex(size_t count) const {
    // The count must be above zero, as an empty list has no index to give. A draw moves the
    // generator on, so both devices must draw equally often and in the same order.
    return size_t(_gameplayController->Random().Next(0, int(count)));
}

SkillPVP::SkillPVP(const SkillDataPVP& data, GameplayController* controller)
    : Skill(data, controller), _data(data) {
    // An unknown name leaves AffectOnEnemyBricks in place.
    boost::describe::enum_from_string(data.SkillType.c_str(), _skillType);
}

PlayerType SkillPVP::EnemyPlayerType() const { return Opponent(CurrentPlayerType()); }

// The level can come from the other player's device.
int SkillPVP::ValueOf(const std::vector<int>& values) const {
    // With three entries a Level of 7 reads the last and -1 the first.
    return values.empty() ? 0 : values[size_t(std::clamp(Level, 0, int(values.size()) - 1))];
}

void SkillPVP::Use() {
    PlayerController* player = CurrentPlayer();
    player->ClearEnergy();
    // Set before the rule runs, because ValueOf reads it.
    Level = player->PlayerProps().AvatarLevel;
    _isAnnounced = false;
    OnUse();
    OnSkillUsed(player);
    _isAnnounced = true;
    // True when the completion came during the rule, as with ShowNothing. Otherwise a running
    // effect reports later by itself, and without an effect SkillUsed completes the use.
    if (std::exchange(_completionWaits, false))
        onEffectComplete();
    else
        SkillUsed();
}

void SkillPVP::OnEffectComplete() {
    if (_isAnnounced)
        onEffectComplete();
    else
        _completionWaits = true;
}

std::optional<SkillPVP::AIStrategy> SkillPVP::Strategy() const {
    AIStrategy strategy;
    if (!boost::describe::enum_from_string(_data.Strategy.c_str(), strategy)) return {};
    return strategy;
}

bool SkillPVP::OptimalMomentToUseSkill() const {
    return Strategy() == AIStrategy::Default && SharedRandom::Value() * 100 < float(StrategyValue());
}
