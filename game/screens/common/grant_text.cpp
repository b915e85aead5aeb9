/*
 * Lists the gains of a grant in one line. Currencies and trophies come first with a sign, then the
 * chest's name, then the items with their amounts. Zero amounts, an empty chest id and items that
 * the catalogue doesn't know are left out, so an empty grant gives an empty string.
 */
#include "screens/common/grant_text.h"
#include <boost/algorithm/string/case_conv.hpp>
#include <boost/algorithm/string/join.hpp>
#include <boost/algorithm/string/replace.hpp>
#include <cstdlib>
#include "backend/untold.h"
#include "base/format.h"
#include "profile/items/base_item_set.h"
#include "profile/items/item_name.h"
#include "profile/user_profile.h"
#include "ui/localization/localization_service.h"
#include "ui/localization/sprite_strings.h"

std::string GrantText(const Grant& grant) {
    std::vector<std::string> gains;
    // The sign is written apart from the number: -1500 becomes a minus, then 1500 with its
    // separators and the icon.
    for (auto [amount, icon] : {std::pair(grant.SoftCurrency, TMPSpriteStrings::SoftCurrency),
                                {grant.HardCurrency, TMPSpriteStrings::HardCurrency},
                                {grant.Trophies, TMPSpriteStrings::Trophy}})
        if (amount != 0)
            gains.push_back(Format("{0}{1:n0} {2}", amount < 0 ? "-" : "+", std::abs(amount), icon));
    if (!grant.ChestId.empty())
        gains.push_back(
            LocalizationService::Instance()->GetFromFile("Items", boost::to_upper_copy(grant.ChestId)));
    // An item that came without a number of uses reads +0.
    for (const ItemInstance& granted : grant.Items)
        if (const BaseItem* item = UserProfile::Current()->BaseItemSet->Find(granted.ItemId))
            gains.push_back(Format("{0} +{1:n0}", ItemName(*item), granted.UsesIncrementedBy.value_or(0)));
    // Done before the join, so the space after each comma stays an ordinary one.
    for (std::string& gain : gains) boost::replace_all(gain, " ", "\u00a0");  // lines break between them
    return boost::join(gains, ", ");
}
