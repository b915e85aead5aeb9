/*
 * Plays a tip in the manner of an advert. Show takes the card if it is free, picks the next tip
 * and starts Play, which fades the card in, counts down, waits for the wish to close and fades
 * out. The close button, Escape and a change of the game state all set _wantsToClose, which Play
 * looks at in each frame. Closing before the time is up ends the showing without a reward.
 */
#include "platform/adverts/advert_card.h"
#include <algorithm>
#include <cmath>
#include "base/format.h"
#include "base/register.h"
#include "core/game_state_manager.h"
#include "core/store/prefs_keys.h"
#include "engine/app/input.h"
#include "engine/app/prefs.h"
#include "engine/app/time.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "ui/elements/interactable_element.h"
#include "ui/localization/gui_text.h"

namespace {
// Seconds of frames: a paused match doesn't hold them up, and a hidden window does.
constexpr float duration = 5;
constexpr float fadeTime = 0.15f;
}  // namespace

void AdvertCard::Awake() {
    _instance = this;
    _close->pointerClick.Add(this, [this](PointerEventData*, bool) { _wantsToClose = true; });
    if (GameStateManager* states = GameStateManager::Instance())
        states->onStateChange.Add(this, [this](GameStateType from, GameStateType to) {
            if (to == from) return;
            _wantsToClose = true;
            _card->SetAlpha(0);  // no fade: whoever waits for it must hear before his scene goes
        });
}

void AdvertCard::Update() {
    if (Input::IsKeyDown("Escape")) _wantsToClose = true;
}

bool AdvertCard::Show(std::shared_ptr<Advert> advert, AdUnitType kind) {
    if (!_instance || IsShown()) return false;
    _instance->_advert = std::move(advert);
    // Escape may have set this while no tip was playing, and the new one would then close at once.
    _instance->_wantsToClose = false;
    _instance->ShowNextTip();
    _instance->StartRoutine(_instance->Play(kind == AdUnitType::RewardedVideo));
    return true;
}

void AdvertCard::ShowNextTip() {
    const std::vector<Object*>& tips = _tips->Children();
    // With tips A, B and C, a stored B leads to C, while C or a name that isn't found leads to A.
    // There must be at least one tip, as next is dereferenced below.
    auto next = std::ranges::find(tips, Prefs::GetString(PrefsKeys::LastTip), &Object::name);
    if (next == tips.end() || ++next == tips.end()) next = tips.begin();
    for (Object* tip : tips) tip->SetActive(tip == *next);
    // The object's name doubles as the key of its texts, so each tip needs one under its name and
    // one with _TITLE added.
    const std::string& key = (*next)->name;
    Prefs::SetString(PrefsKeys::LastTip, key);
    _heading->SetText(NoticeText(key + "_TITLE"));
    _tip->SetText(NoticeText(key));
}

Routine AdvertCard::Play(bool isRewarded) {
    _card->SetAlpha(0);
    _card->object->SetActive(true);
    // Lets Show return first, since an advert's events must come in a later frame than their
    // cause.
    co_await NextFrame{};
    _advert->onOpening();

    const std::string countdown = NoticeText(isRewarded ? "AD_REWARD_IN" : "AD_ENDS_IN");
    float time = 0;
    for (; time < duration && !_wantsToClose; time += Time::UnscaledDelta()) {
        _card->SetAlpha(std::min(time / fadeTime, 1.f));
        _progress->fillAmount = time / duration;
        // Rounded up, so at 3.2 s it shows 2 and doesn't reach 0 while the countdown runs.
        _status->SetText(Format(countdown, int(std::ceil(duration - time))));
        co_await NextFrame{};
    }
    if (time >= duration) {
        _progress->fillAmount = 1;
        _status->SetText(NoticeText(isRewarded ? "AD_REWARD_EARNED" : "AD_ENDED"));
        if (isRewarded) _advert->onEarnedReward();
    }

    co_await Until{[this] { return _wantsToClose; }};
    while (_card->Alpha() > 0) {  // meanwhile it still takes the second tap of a double one
        _card->SetAlpha(std::max(_card->Alpha() - Time::UnscaledDelta() / fadeTime, 0.f));
        co_await NextFrame{};
    }
    _card->object->SetActive(false);
    // The card is hidden and _advert emptied before the listeners hear of it, while the exchanged
    // pointer keeps the advert alive until they are done.
    std::exchange(_advert, nullptr)->onClosed();
}

REGISTER(AdvertCard);
