/*
 * Fills a side's portrait, name and bar once from its controller, then follows the controller's
 * health event. Each event starts a tween from the health on screen to the new one, and ShowHealth
 * redraws number and bar at every step. Start must measure the full bar before the first
 * ShowHealth, which derives its widths from it.
 */
#include "match/player_face.h"
#include <algorithm>
#include <cmath>
#include "app/sprites_manager.h"
#include "engine/object.h"
#include "engine/register.h"
#include "engine/ui/text.h"
#include "match/player_controller.h"
#include "match/shakeable.h"

namespace {
constexpr float changeTime = 0.35f;  // seconds
constexpr float endsOfBar = 0.4f;    // board units: its round ends keep their size
}  // namespace

void PlayerFace::Start() {
    _player = FindInParents<PlayerController>();
    const PlayerProps& props = _player->PlayerProps();
    _portrait->sprite = SpritesManager::GetSprite(SpriteType::Avatar, props.AvatarId);
    _name->SetText(props.Name);
    _barWidth = _bar->size.x;
    // The left end is kept because ShowHealth moves the bar's centre as it shrinks.
    _barLeft = _bar->object->LocalPosition().x - _barWidth / 2;
    ShowHealth(float(_player->Health()));
    _player->onHealthValueChanged.Add(this, &PlayerFace::OnHealthValueChanged);
}

void PlayerFace::TurnOver() {
    Vector3 place = object->LocalPosition();
    object->SetLocalPosition({-place.x, place.y, place.z});
    object->SetLocalAngle(180);
}

void PlayerFace::OnHealthValueChanged(PlayerController*, int health) {
    if (float(health) < _shownHealth) _shakeable->Shake(0);
    // The new tween starts where the cancelled one stood, so quick hits don't make the number
    // jump.
    _change.Cancel();
    _change = ValueTo(this, _shownHealth, float(health), changeTime, [this](float now) { ShowHealth(now); });
}

void PlayerFace::ShowHealth(float health) {
    _shownHealth = health;
    // Rounded up, so that 0.3 on the way down still reads 1.
    _health->SetText(ToText(int(std::ceil(health))));
    float share = health / float(std::max(1, _player->MaxHealth()));
    // A full width of 4 at half health gives 0.4 + 3.6 * 0.5 = 2.2.
    float width = endsOfBar + (_barWidth - endsOfBar) * std::clamp(share, 0.0f, 1.0f);
    Vector3 place = _bar->object->LocalPosition();
    _bar->size.x = width;
    _bar->object->SetLocalPosition({_barLeft + width / 2, place.y, place.z});
    _bar->SetEnabled(health > 0);
}

REGISTER(PlayerFace);
