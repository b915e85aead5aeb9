/*
 * Looks up an item's name by its id in capitals, so that an avatar "hero" is sought as
 * "AVATAR_NAME_HERO" and other kinds go without the prefix.
 */
#include "profile/items/item_name.h"
#include <boost/algorithm/string/case_conv.hpp>
#include "profile/items/base_item.h"
#include "ui/localization/localization_service.h"

std::string ItemName(const BaseItem& item) {
    const char* prefix = item.ItemClass() == ItemClass::Avatar ? "AVATAR_NAME_" : "";
    return LocalizationService::Instance()->GetFromFile("Items", prefix + boost::to_upper_copy(item.ItemId()),
                                                        item.DisplayName());
}
