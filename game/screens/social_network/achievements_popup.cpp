#include "screens/social_network/achievements_popup.h"
#include "base/register.h"
#include "base/string_extensions.h"
#include "engine/draw/sprite.h"
#include "engine/scenes/resources.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "profile/achievement_manager.h"
#include "screens/shop/shop_texts.h"

namespace {
constexpr Color reachedPlate{0.004f, 0.53f, 0.26f, 1}, openPlate{0.18f, 0.185f, 0.506f, 1};
constexpr Color openIcon{0.55f, 0.58f, 0.8f, 0.6f};

struct Look {
    const char* icon;
    std::string task;
};

Look LookOf(const QuorvelAchievement* achievement) {
    if (auto* wins = dynamic_cast<const WinAchievement*>(achievement))
        return {"icon/trophy", GuiText(wins->Condition == 1 ? "ACHIEVEMENT_FIRST_WIN" : "ACHIEVEMENT_WINS",
                                       wins->Condition)};
    if (auto* level = dynamic_cast<const LevelAchievement*>(achievement))
        return {"icon/star", GuiText("ACHIEVEMENT_MISSION", level->Condition)};
    if (auto* arena = dynamic_cast<const ArenaWinAchievement*>(achievement)) {
        int tier = TryToInt(arena->Condition.substr(arena->Condition.find('_') + 1)) + 1;
        return {"icon/crown", GuiText("ACHIEVEMENT_ARENA", GuiText(ArenaTitleKey(tier)))};
    }
    bool isAvatar = dynamic_cast<const PurchaseAchievement&>(*achievement).Condition == ItemClass::Avatar;
    return {"icon/bag", GuiText(isAvatar ? "ACHIEVEMENT_AVATAR" : "ACHIEVEMENT_BALL")};
}
}  // namespace

void UIAchievementsPopup::OnUpdateView() {
    const auto& all = AchievementManager::Achievements();
    while (_rows->Children().size() < all.size()) Resources::Template("Social/Achievement")->Copy(_rows);
    int reached = 0;
    for (size_t i = 0; i < all.size(); ++i) {
        Object* row = _rows->Children()[i];
        auto [icon, task] = LookOf(all[i].get());
        bool isReached = DataModel()->achieved.contains(all[i]->Id);
        reached += isReached;
        row->Get<Image>()->SetColor(isReached ? reachedPlate : openPlate);
        row->FindChild("Icon")->Get<Image>()->sprite = Sprite::Find(icon);
        row->FindChild("Icon")->Get<Image>()->SetColor(isReached ? Color{} : openIcon);
        row->FindChild("Task")->Get<Text>()->SetText(task);
        row->FindChild("Tick")->SetActive(isReached);
    }
    _count->SetText(GuiText("ACHIEVEMENTS_COUNT", reached, int(all.size())));
}

REGISTER(UIAchievementsPopupDM);
REGISTER(UIAchievementsPopup);
