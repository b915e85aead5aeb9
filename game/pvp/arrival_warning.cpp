#include "pvp/arrival_warning.h"
#include <algorithm>
#include <utility>
#include "base/register.h"
#include "engine/motion/animator.h"
#include "engine/motion/pool.h"
#include "match/board/grid_controller.h"
#include "match/match_mode.h"
#include "match/objects/shooting_brick.h"
#include "match/player_controller.h"
#include "pvp/gameplay_controller_pvp.h"

void ArrivalWarning::Awake() {
    GameplayController::onGameStarted.Add(this, &ArrivalWarning::OnGameStarted);
    auto outdate = [this](auto...) { _isStale = true; };
    GameplayControllerPVP::OnEndGameRequestCall.Add(this, outdate);
    ArenaObject::onAnyCellChanged.Add(this, outdate);
    Brick::onAnyVisualDamaged.Add(this, outdate);
}

void ArrivalWarning::OnGameStarted(GameplayController* match) {
    _match = match;
    for (PlayerController* player : match->Players())
        player->onHealthValueChanged.Add(this, [this](PlayerController*, int) { _isStale = true; });
}

void ArrivalWarning::LateUpdate() {
    if (_match && std::exchange(_isStale, false)) Refresh();
    for (const Mark& mark : _marks)
        if (Brick* brick = mark.brick.Get()) mark.sign->SetPosition(brick->object->Position());
}

void ArrivalWarning::Refresh() {
    std::erase_if(_marks, [this](const Mark& mark) {
        if (!IsOver(mark)) return false;
        Pool::Return(mark.sign);
        return true;
    });
    for (PlayerController* player : _match->Players()) {
        if (!_match->HasEnded()) MarkThoseBefore(*player);
        player->SetIsAlerted(std::ranges::any_of(
            _marks, [player](const Mark& mark) { return mark.brick.Get()->Owner() == player->Enemy->Type; }));
    }
}

void ArrivalWarning::MarkThoseBefore(const PlayerController& player) {
    // The cannons shoot before anything arrives, and never miss.
    const auto cannons = _match->Grid()->GetObjectsOfType<ShootingBrick>(player.Enemy->Type);
    const int health = player.Health() - int(cannons.size());
    int most = 0, all = 0;
    std::vector<Brick*> arriving = _match->Grid()->GetObjectsOfType<Brick>(player.Enemy->Type);
    std::erase_if(arriving, [&](const Brick* brick) {
        const int damage = brick->ArrivalDamage();
        most = std::max(most, damage);
        all += damage;
        return damage == 0;
    });
    // Where no brick could end the duel alone, all of them may do it together.
    const int deadly = most < health && all >= health ? 1 : health;
    for (Brick* brick : arriving)
        SignOf(brick)->Get<Animator>()->SetFlag("Deadly", brick->ArrivalDamage() >= deadly);
}

// One that has struck or died stays marked until it is seen to go.
bool ArrivalWarning::IsOver(const Mark& mark) const {
    const Brick* brick = mark.brick.Get();
    if (!brick || _match->HasEnded()) return true;
    return brick->Cell() && brick->Life() > 0 && brick->ArrivalDamage() == 0;
}

// It points to the edge.
Object* ArrivalWarning::SignOf(Brick* brick) {
    for (const Mark& mark : _marks)
        if (mark.brick.Get() == brick) return mark.sign;
    const float angle = brick->Owner() == PlayerType::Top ? 0 : 180;
    Object* sign = Pool::Take(_signTemplate, brick->object->Position(), angle);
    sign->FindChild("Skull")->SetAngle(MatchMode::isRotated ? 180 : 0);
    _marks.push_back({HeldBrick(brick), sign});
    return sign;
}

REGISTER(ArrivalWarning);
