/*
 * Gives a mission's views their shared texts, the avatar's sprite, a description for a held finger
 * and a way to buy an item. A description waits in a file-wide pointer until the last context
 * panel has closed, and can be taken back until then. A purchase shares one flag between its two
 * outcomes and the throbber.
 */
#include "screens/mission/mission_views.h"
#include <boost/algorithm/string/case_conv.hpp>
#include "base/format.h"
#include "config/sprites_manager.h"
#include "engine/ui/pointer_events.h"
#include "profile/items/item_kinds.h"
#include "profile/shop/shop_data.h"
#include "profile/user_profile.h"
#include "profile/user_profile_inventory.h"
#include "screens/shop/purchase.h"
#include "screens/tooltip/ui_tool_tip.h"
#include "ui/framework/loading_throbber.h"
#include "ui/framework/notice.h"
#include "ui/localization/sprite_strings.h"

namespace {
std::shared_ptr<UISkillToolTipDM> wantedDescription;  // until it opens, or the finger lets go
}

std::string MissionViews::LevelTitle(int level) { return Concat(GuiText("LEVEL"), " ", level); }

std::string MissionViews::OneLife() { return Concat(TMPSpriteStrings::LifeCurrency, "-1"); }

const Sprite* MissionViews::FaceOf(UserProfile& profile) {
    return SpritesManager::GetSprite(SpriteType::Avatar,
                                     profile.Inventory->GetCurrentlySelectedAvatar()->ItemId());
}

void MissionViews::ShowDescription(PointerEventData* press, const std::string& skillId, int value) {
    if (press) press->canClick = false;  // it is no tap
    // A skillId of "laser" asks for the text DESCRIPTION_LASER.
    const std::string key = "DESCRIPTION_" + boost::to_upper_copy(skillId);
    wantedDescription = std::make_shared<UISkillToolTipDM>(GuiText(key, value));
    UIContextPanelGroup::CloseAny([] {  // none opens while the last one still closes
        // Taken out as it opens, so it opens once. If the finger has let go meanwhile, the pointer
        // is null and nothing opens.
        if (auto description = std::exchange(wantedDescription, nullptr))
            UIContextPanelGroup::Open(description);
    });
}

void MissionViews::HideDescription() {
    // Cleared before the close, or a callback still waiting from ShowDescription could open the
    // description after the hold has ended.
    wantedDescription = nullptr;
    UIContextPanelGroup::CloseAny();
}

void MissionViews::Buy(ShopData& shop, BaseItem& item, Referable* owner, std::function<void()> onBought) {
    if (Transaction::IsInProgress()) return;  // a second tap
    LogInfo("Try to buy item ", item.DisplayName(), " for ", item.Price(), " ", item.Currency());
    auto isAnswered = std::make_shared<bool>(false);
    // The answer may come late, so the callbacks keep a copy of the name and a Ref to the owner.
    // If the owner is gone, onBought is skipped, though the sound still plays.
    shop.Buy(
        item,
        [isAnswered, name = item.DisplayName(), owner = Ref(owner), onBought](Transaction*) {
            *isAnswered = true;
            LogInfo("Succes buy item ", name);
            PlayBoughtSound();
            if (owner) onBought();
        },
        [isAnswered, name = item.DisplayName()](Transaction*) {
            *isAnswered = true;
            LogInfo("Failed to buy item ", name);
        });
    GlobalLoadingThrobber::Show(owner, [isAnswered] { return *isAnswered; });
}
