/*
 * Lets values of the remote configuration change the order, sprites and texts of the interface.
 * Awake hands WhenReady a function, and the routine Wait looks again and again until the
 * configuration is initialized, then calls that function once. Where the value is missing, the
 * function returns before it changes anything, and a place is checked by IsPlace before it is
 * used.
 */
#include "ui/widgets/ab_tests.h"
#include <algorithm>
#include "base/log.h"
#include "base/register.h"
#include "core/remote_config.h"
#include "engine/scenes/scene.h"
#include "engine/ui/image.h"
#include "engine/ui/rect_transform.h"
#include "ui/framework/ui_tivane_menu.h"
#include "ui/localization/localized_text.h"

namespace {
constexpr float lookInterval = 0.1f;  // seconds

// What comes from outside may not fit the interface of this version.
bool IsPlace(int index, size_t count, const Object* object) {
    if (index >= 0 && index < int(count)) return true;
    LogWarning("The remote configuration asks for place ", index, " of ", count, " for ", object->Path());
    return false;
}
}  // namespace

void ABTestBehaviour::WhenReady(std::function<void(const RemoteConfig&)> apply, float firstLookAfter) {
    if (!_remoteConfigKey.empty()) StartRoutine(Wait(std::move(apply), firstLookAfter));
}

Routine ABTestBehaviour::Wait(std::function<void(const RemoteConfig&)> apply, float firstLookAfter) {
    // With 0 the configuration is looked at without a delay first.
    if (firstLookAfter > 0) co_await Seconds{firstLookAfter};
    while (!RemoteConfig::instance || !RemoteConfig::instance->IsInit()) co_await Seconds{lookInterval};
    apply(*RemoteConfig::instance);
}

void ABTestHierarchyIndex::Awake() {
    WhenReady([this](const RemoteConfig& config) {
        int index;
        if (!config.TryToGetInt(_remoteConfigKey, index)) return;
        // An object without a parent has the roots of its scene as siblings.
        const Object* parent = object->Parent();
        if (!IsPlace(index, (parent ? parent->Children() : object->GetScene()->Roots()).size(), object))
            return;
        object->SetSiblingIndex(index);
        if (auto* page = Get<UITivanMenu>()) page->UpdateHierarchyIndexWithAllSiblings();
    });
}

void ABTestImageSource::Awake() {
    auto* image = Get<Image>();
    if (!image) return;
    WhenReady([this, image](const RemoteConfig& config) {
        std::string name;
        if (!config.TryToGetString(_remoteConfigKey, name)) return;
        // Entries of the list may be null, so each is checked before its name is read.
        auto option = std::find_if(_spriteOptions.begin(), _spriteOptions.end(),
                                   [&](const Sprite* sprite) { return sprite && sprite->name == name; });
        image->sprite = option == _spriteOptions.end() ? nullptr : *option;
    });
}

void ABTestLocalizationKey::Awake() {
    auto* text = Get<LocalizedText>();
    if (!text) return;
    text->Localize();  // this stays when the server names a key that this version lacks
    WhenReady([this, text](const RemoteConfig& config) {
        std::string key;
        if (!config.TryToGetString(_remoteConfigKey, key)) return;
        // If the tables lack this key, Localize falls back to what the label shows, which is the
        // text put there above.
        text->Key = key;
        text->Localize();
    });
}

void ABTestTivaneMenuButton::Awake() {
    ABTestHierarchyIndex::Awake();
    // One key serves two moves: the base class changes the place among the siblings, this function
    // the place in the bar. Its first look comes after 0.1 seconds.
    WhenReady(
        [this](const RemoteConfig& config) {
            int place;
            if (config.TryToGetInt(_remoteConfigKey, place)) MoveInBar(place);
        },
        lookInterval);
}

void ABTestTivaneMenuButton::MoveInBar(int place) {
    auto* bar = FindInParents<IPageBar>();
    if (!bar) return;
    // This list is a copy, so the bar gets the new order only through SetButtons.
    Buttons buttons = bar->Buttons();
    auto own = std::find_if(buttons.begin(), buttons.end(),
                            [this](const auto& button) { return button == object->Rect(); });
    if (own == buttons.end() || !IsPlace(place, buttons.size(), object)) return;
    bar->SetButtons(MoveWithinArray(buttons, int(own - buttons.begin()), place));
}

// Here dest is the place in the finished list: moving 0 to 2 in A B C D first leaves B C D, then
// gives B C A D. Both places must lie within the list, which MoveInBar makes sure of. The element
// is held in moved, since erase removes it from the list.
ABTestTivaneMenuButton::Buttons ABTestTivaneMenuButton::MoveWithinArray(Buttons array, int source, int dest) {
    Ref<RectTransform> moved = array[size_t(source)];
    array.erase(array.begin() + source);
    array.insert(array.begin() + dest, moved);
    return array;
}

REGISTER(ABTestBehaviour);
REGISTER(ABTestHierarchyIndex);
REGISTER(ABTestImageSource);
REGISTER(ABTestLocalizationKey);
REGISTER(ABTestTivaneMenuButton);
