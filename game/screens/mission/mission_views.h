#pragma once
#include <functional>
#include <string>
#include "base/ref.h"

class BaseItem;
class ShopData;
class UserProfile;
struct PointerEventData;
struct Sprite;

// What several of a mission's views do alike.
namespace MissionViews {
std::string LevelTitle(int level);
std::string OneLife();  // the price of leaving, of restarting, and of a win without a new star
const Sprite* FaceOf(UserProfile& profile);
// At the finger. The press that asks for it is no tap; the next one is.
void ShowDescription(PointerEventData* press, const std::string& skillId, int value = 0);
void HideDescription();
// One piece, behind the throbber. The purchase tells the player of a failure itself.
void Buy(ShopData& shop, BaseItem& item, Referable* owner, std::function<void()> onBought);
}  // namespace MissionViews
