/*
 * Fills a player's card and runs its motions. Initialize stores the avatar's id and the trophies,
 * which later calls build on: the roulette rolls random faces until an id is stored and then stops
 * on it, and the trophy count starts from the stored number, which it leaves unchanged. Initialize
 * also hides the coins and the reward, so those have to be shown after it.
 */
#include "screens/duel/versus/ui_gameplay_avatar_panel.h"
#include <cmath>
#include "base/format.h"
#include "base/random.h"
#include "base/register.h"
#include "config/sprites_manager.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "engine/ui/tweens.h"
#include "profile/items/base_item_set.h"
#include "profile/player_props.h"
#include "ui/localization/sprite_strings.h"

namespace {
// Seconds.
constexpr float levelFadeTime = 0.5f;
constexpr float changeFadeTime = 0.3f, countDelay = 1, countTime = 1;
constexpr float rollTime = 0.18f, lastRollTime = 0.8f, flashTime = 0.7f;

constexpr Color gained{0.55f, 1, 0.35f, 1}, lost{1, 0.38f, 0.36f, 1}, unseen{1, 1, 1, 0};

// Flat at both ends: 0 gives 0, 0.25 about 0.10, 0.5 exactly 0.5, and 1 gives 1.
float SmootherStep(float t) { return t * t * t * (t * (6 * t - 15) + 10); }
}  // namespace

void UIGameplayAvatarPanel::Awake() {
    // The starting places are kept, since Roll and OnDisable put the faces back there.
    for (const Ref<Image>& face : _anim) _animPositions.push_back(face->object->LocalPosition());
}

// The roulette ends with its routine, wherever it was.
void UIGameplayAvatarPanel::OnDisable() {
    for (size_t slot = 0; slot < _anim.size(); ++slot) {
        // A tween left running would move the face again after it is put back.
        Tweens::CancelAll(_anim[slot]->object);
        _anim[slot]->object->SetLocalPosition(_animPositions[slot]);
    }
}

void UIGameplayAvatarPanel::Initialize(const PlayerProps& props, bool winner) {
    // The other overload shows tags as they stand, so a player's own name is escaped here.
    Initialize(props.AvatarId, props.Trophies, Text::Escape(props.Name), winner);
}

void UIGameplayAvatarPanel::Initialize(const std::string& avatarId, std::optional<int> trophiesCount,
                                       const std::string& name, bool winner) {
    _avatarId = avatarId;
    _trophiesCount = trophiesCount;
    _trophiesRewardLabel->object->SetActive(false);
    // While faces roll, the id is only stored: Roll picks it up at its next round. An empty id
    // leaves the old picture.
    if (!avatarId.empty() && !_roulette)
        _avatarIcon->sprite = SpritesManager::GetSprite(SpriteType::Avatar, avatarId);
    _trophiesContainer->SetActive(trophiesCount.has_value());
    if (trophiesCount) _trophiesLabel->SetText(Format("{0:n0}", *trophiesCount));
    _nameLabel->SetText(name);
    _winnerLabel->SetActive(winner);
    HideCoins();
}

void UIGameplayAvatarPanel::FlipAvatar() { _avatarIcon->object->SetLocalScale({-1, 1, 1}); }

void UIGameplayAvatarPanel::SetAlternateColor() {
    for (Image* part : {_trophiesBackground.Get(), _avatarBorder.Get(), _maskBorder.Get()})
        part->SetColor(_alternateColor);
}

void UIGameplayAvatarPanel::ShowAvatarLevel(bool local, int avatarLevel) {
    _localAvatarLevel->SetActive(local);
    _remoteAvatarLevel->object->SetActive(!local);
    (local ? _localAvatarLevelTMP : _remoteAvatarLevelTMP)->SetText(std::to_string(avatarLevel));
    // The local badge is there at once; only the remote one fades in.
    if (local) return;
    CanvasGroup* badge = _remoteAvatarLevel;
    badge->SetAlpha(0);
    ValueTo(badge, 0, 1, levelFadeTime, [badge](float share) { badge->SetAlpha(SmootherStep(share)); });
}

void UIGameplayAvatarPanel::HideAvatarLevel() {
    _localAvatarLevel->SetActive(false);
    _remoteAvatarLevel->object->SetActive(false);
}

void UIGameplayAvatarPanel::ActivateVipFrame(bool isVip) { _vip->object->SetActive(isVip); }

void UIGameplayAvatarPanel::FadeInVip(float time) {
    ActivateVipFrame(true);
    _vip->SetAlpha(0);
    FadeTo(_vip, 1, time);
}

void UIGameplayAvatarPanel::AnimateTrophies(int trophies) {
    if (!_trophiesCount || trophies == 0) return;
    HideCoins();
    StartRoutine(CountTrophies(*_trophiesCount, trophies));
}

Routine UIGameplayAvatarPanel::CountTrophies(int count, int change) {
    // With 1200 trophies and a change of 30, a rest of 30 shows +30 beside 1200, a rest of 10
    // shows +10 beside 1220, and 0 clears the reward beside 1230. A loss larger than the count
    // stops at 0.
    auto showRest = [this, count, change](float rest) {
        int shown = int(std::nearbyint(rest));
        _trophiesRewardLabel->SetText(shown ? Concat(change < 0 ? "-" : "+", std::abs(shown)) : "");
        _trophiesLabel->SetText(Format("{0:n0}", std::max<int64_t>(int64_t(count) + change - shown, 0)));
    };
    showRest(float(change));
    _trophiesRewardLabel->object->SetActive(true);
    _trophiesRewardLabel->SetColor(unseen);
    ColorTo(_trophiesRewardLabel, change < 0 ? lost : gained, changeFadeTime);
    // The fade-in takes 0.3 of this second; for the rest of it the change stands still to be read.
    co_await Seconds{countDelay};
    Tween counting = ValueTo(this, float(change), 0, countTime, showRest);
    co_await counting;
    ColorTo(_trophiesRewardLabel, unseen, changeFadeTime);
}

void UIGameplayAvatarPanel::StartAnimating() {
    // A second call while the faces roll starts nothing.
    if (!_roulette) _roulette = StartRoutine(Roll());
}

Routine UIGameplayAvatarPanel::Roll() {
    Ref<Image> seen = _anim.at(1), next = _anim.at(2);
    for (bool isLast = false; !isLast;) {
        // Asked before the round, so an id that arrives during one waits for the next, and even an
        // id known from the start gets one slow roll.
        isLast = !_avatarId.empty();
        const std::vector<AvatarItem*>& avatars = _items->Avatars;
        std::string id =
            isLast ? _avatarId : avatars.at(size_t(SharedRandom::Range(0, int(avatars.size()))))->ItemId();
        next->sprite = SpritesManager::GetSprite(SpriteType::Avatar, id);
        float time = isLast ? lastRollTime : rollTime;
        MoveLocalTo(seen->object, _animPositions[0], time);
        Tween rolling = MoveLocalTo(next->object, _animPositions[1], time);
        co_await rolling;
        // The middle image takes over the new face and its place, so the pair can roll again
        // without a visible jump.
        seen->sprite = next->sprite;
        seen->object->SetLocalPosition(_animPositions[1]);
        next->object->SetLocalPosition(_animPositions[2]);
    }
    _flash->SetColor({1, 1, 1, 1});
    AlphaTo(_flash, 0, flashTime);
}

void UIGameplayAvatarPanel::ShowCoins(int amount) {
    _coinsContainer->SetActive(true);
    _coinsLabel->SetText(Format("{0} {1:n0}", TMPSpriteStrings::SoftCurrency, amount));
}

Vector3 UIGameplayAvatarPanel::CoinsPosition() const { return _coinsLabel->object->Position(); }
Vector3 UIGameplayAvatarPanel::AvatarIconPosition() const { return _avatarIcon->object->Position(); }

REGISTER(UIGameplayAvatarPanel);
