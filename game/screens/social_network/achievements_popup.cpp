/*
 * Fills a grid with one tile for each achievement and sums up how many were reached. LookOf turns
 * an achievement's concrete type and condition into icon, task text and number; OnUpdateView joins
 * that with the data model's set of achieved ids to choose colours, medal and tick. The same pass
 * counts the reached ones for the bar and the label.
 */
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
constexpr Color reachedPlate{0.14f, 0.42f, 0.9f, 1}, openPlate{0.18f, 0.185f, 0.506f, 1};
constexpr Color openIcon{0.72f, 0.74f, 0.9f, 0.85f};

// The number stays empty for purchases, which have no amount to show.
struct Look {
    std::string icon, task, number;
};

Look LookOf(const QuorvelAchievement* achievement) {
    if (auto* wins = dynamic_cast<const WinAchievement*>(achievement))
        return {"icon/trophy",
                GuiText(wins->Condition == 1 ? "ACHIEVEMENT_FIRST_WIN" : "ACHIEVEMENT_WINS", wins->Condition),
                std::to_string(wins->Condition)};
    if (auto* level = dynamic_cast<const LevelAchievement*>(achievement))
        return {"icon/map", GuiText("ACHIEVEMENT_MISSION", level->Condition),
                std::to_string(level->Condition)};
    if (auto* arena = dynamic_cast<const ArenaWinAchievement*>(achievement)) {
        // The digits after the underscore count from zero and tiers from one: a condition ending
        // in "_2" gives tier 3. Without an underscore, npos + 1 wraps to 0 and the whole string is
        // read.
        int tier = TryToInt(arena->Condition.substr(arena->Condition.find('_') + 1)) + 1;
        return {"icon/crown", GuiText("ACHIEVEMENT_ARENA", GuiText(ArenaTitleKey(tier))),
                std::to_string(tier)};
    }
    // What comes this far must be a PurchaseAchievement: the cast to a reference throws
    // std::bad_cast for another type. A new kind of achievement needs its own case above.
    if (dynamic_cast<const PurchaseAchievement&>(*achievement).Condition == ItemClass::Avatar)
        return {"icon/person", GuiText("ACHIEVEMENT_AVATAR")};
    return {"icon/ball", GuiText("ACHIEVEMENT_BALL")};
}
}  // namespace

void UIAchievementsPopup::OnUpdateView() {
    // Tiles from an earlier showing stay and are filled again, so copies are made only for those
    // still lacking. Tile i belongs to achievement i.
    const auto& all = AchievementManager::Achievements();
    while (_tiles->Children().size() < all.size()) Resources::Template("Social/Achievement")->Copy(_tiles);
    int reached = 0;
    for (size_t i = 0; i < all.size(); ++i) {
        Object* tile = _tiles->Children()[i];
        auto [icon, task, number] = LookOf(all[i].get());
        bool isReached = DataModel()->achieved.contains(all[i]->Id);
        reached += isReached;
        tile->Get<Image>()->SetColor(isReached ? reachedPlate : openPlate);
        tile->FindChild("Medal")->Get<Image>()->sprite =
            Sprite::Find(isReached ? "kit/round_gold" : "kit/round_navy");
        tile->FindChild("Icon")->Get<Image>()->sprite = Sprite::Find(icon);
        tile->FindChild("Icon")->Get<Image>()->SetColor(isReached ? Color{} : openIcon);
        tile->FindChild("Number")->Get<Text>()->SetText(number);
        tile->FindChild("Task")->Get<Text>()->SetText(task);
        tile->FindChild("Tick")->SetActive(isReached);
    }
    // Both are cast, since a division of integers would drop the fraction: 3 of 12 fills 0.25 of
    // the bar.
    _progress->fillAmount = float(reached) / float(all.size());
    _count->SetText(GuiText("ACHIEVEMENTS_COUNT", reached, int(all.size())));
}

REGISTER(UIAchievementsPopupDM);
REGISTER(UIAchievementsPopup);
