#pragma once
#include <string>
#include "base/format.h"
#include "ui/framework/notice.h"
#include "ui/localization/gui_text.h"

// The words of the shop and the inventory.

inline std::string ArenaTitleKey(int tier) { return Format("PVP_ARENASELECT_ARENA{0}_TITLE", tier); }

// "SHOP_" and an id in capitals, without some of its letters.
inline std::string ShopKey(std::string_view id, std::string_view without) {
    std::string key = "SHOP_";
    for (char letter : id)
        if (without.find(letter) == without.npos)
            key += char(std::toupper(static_cast<unsigned char>(letter)));
    return key;
}
inline std::string PackNameKey(std::string_view itemId) { return ShopKey(itemId, " ."); }
inline std::string ChestNameKey(std::string_view lootboxId) { return ShopKey(lootboxId, " _"); }
