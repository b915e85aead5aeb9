/*
 * Fills one reward line with picture, amount and name, the name by way of the "GUI" texts.
 */
#include "screens/chests/single_reward_panel.h"
#include <boost/algorithm/string/case_conv.hpp>
#include "base/register.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "ui/localization/localization_service.h"

// Only spaces are dropped and letters raised: "Silver Chest" looks for
// SINGLEREWARDPANEL_SILVERCHEST, while a hyphen would stay in the key.
std::string UISingleRewardPanel::KeyOf(const SingleRewardDescription& reward) {
    std::string name = boost::to_upper_copy(reward.Name);
    std::erase(name, ' ');
    return "SINGLEREWARDPANEL_" + name;
}

void UISingleRewardPanel::OnUpdateView() {
    const SingleRewardDescription& reward = DataModel()->Description;
    _icon->sprite = reward.Icon;
    _countTMP->SetText(reward.Count());
    _textTMP->SetText(LocalizationService::Instance()->GetFromFile("GUI", KeyOf(reward), reward.Name));
}

REGISTER(UISingleRewardPanelDM);
REGISTER(UISingleRewardPanel);
