/*
 * Plays the celebration of a level-up, with the popup's content changing in steps under the
 * control of an animation clip. Preparing resets the flip flag, so the first update shows the old
 * level with the cards spent, and the second shows the new level with a bar that fills up. The
 * statistics panel runs separately as a routine that counts the gains into their totals. The
 * avatar has its new level throughout, so old values are worked out by going one level back.
 */
#include "screens/inventory/upgrade_avatar_popup.h"
#include <boost/algorithm/string/case_conv.hpp>
#include "base/format.h"
#include "base/register.h"
#include "config/sprites_manager.h"
#include "engine/motion/clip_player.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "profile/items/item_kinds.h"
#include "screens/inventory/avatar_parts.h"
#include "ui/kit/goods.h"
#include "ui/localization/localization_service.h"
#include "ui/widgets/explosion_glow.h"

namespace {
constexpr float countDelay = 0.7f;  // seconds before the numbers begin to climb
constexpr float stepTime = 0.5f;    // seconds between two numbers
constexpr float zoomTime = 0.2f;    // seconds
constexpr float fillSpeed = 1;      // bars a second
}  // namespace

UIUpgradeAvatarPopupDM::UIUpgradeAvatarPopupDM(AvatarItem& avatar, SkillDataPVP skill)
    : Avatar(Shared(&avatar)), Skill(std::move(skill)) {}

const RarityUpgradeCost& UIUpgradeAvatarPopupDM::RarityUpgradeCost() const { return Avatar->UpgradeTable(); }

void UIUpgradeAvatarPopup::OnPrepare() {
    _shownOldValues = false;
    // A count from an earlier showing would go on writing into the same texts.
    _counting.Stop();
    _statisticsPanel->SetActive(false);
    _celebration->Play();
    _celebration->Rewind();
}

void UIUpgradeAvatarPopup::OnUpdateView() {
    const AvatarItem& avatar = *DataModel()->Avatar;
    _explosionGlow->Clean();
    // Stops a bar still filling from overwriting the progress set below.
    _filling.Cancel();
    _avatarNameTMP->SetText(LocalizationService::Instance()->GetFromFile(
        "Items", "AVATAR_NAME_" + boost::to_upper_copy(avatar.AvatarId())));

    _shownOldValues = !_shownOldValues;
    if (_shownOldValues) {
        // The upgrade to level 3 is looked up at index 2. Level must be at least 1, and at()
        // throws outside the table.
        int spent = DataModel()->RarityUpgradeCost().AmountToUpgrade.at(size_t(avatar.Level - 1));
        _avatarFrame->Show(avatar.Icon(), avatar.Level);
        // The count is already reduced, so the cost is added back: 5 cards left after spending 20
        // show as 25 of 20.
        _upgradeProgress->Show(avatar.Count() + spent, spent);
        return;
    }
    // Level counts from zero while the frame shows it from one: an avatar now at level 3 appears
    // as 3 in the old view and as 4 here.
    _avatarFrame->Show(avatar.Icon(), avatar.Level + 1);
    _upgradeProgress->Show(avatar);
    float target = _upgradeProgress->Fill();
    _upgradeProgress->SetFill(0);
    // The duration grows with the target, which keeps the speed constant: a bar that ends at 0.4
    // takes 0.4 seconds.
    _filling = ValueTo(this, 0, target, target / fillSpeed,
                       [this](float share) { _upgradeProgress->SetFill(share); });
}

void UIUpgradeAvatarPopup::ExplosionGlow() { _explosionGlow->Trigger(); }

void UIUpgradeAvatarPopup::ShowStatisticsPanel() {
    _statisticsPanel->SetActive(true);
    _skillIcon->sprite = SpritesManager::GetSprite(SpriteType::SkillIcon, DataModel()->Avatar->SkillId());
    ShowSkill(DataModel()->Avatar->Level - 1);
    // The handle is kept so that OnPrepare can stop the count.
    _counting = StartRoutine(CountUp(DataModel()->Avatar));
}

void UIUpgradeAvatarPopup::ShowSkill(int fromLevel) {
    const SkillDataPVP& skill = DataModel()->Skill;
    int level = DataModel()->Avatar->Level;
    _skillNameTMP->SetText(SkillText(skill.DisplayName, skill, fromLevel, level));
    _skillDescriptionTMP->SetText(SkillText(skill.Description, skill, fromLevel, level));
}

// Each green gain runs over into its number: one by one those of the health and of the balls, then the
// skill's.
Routine UIUpgradeAvatarPopup::CountUp(std::shared_ptr<AvatarItem> avatar) {
    int level = avatar->Level;
    int health = avatar->HealthAt(level), healthGain = health - avatar->HealthAt(level - 1);
    int balls = avatar->BonusBallsAt(level), ballsGain = balls - avatar->BonusBallsAt(level - 1);
    ShowStat(_hpValueTMP, health, healthGain);
    ShowStat(_ballsValueTMP, balls, ballsGain);
    co_await Seconds{countDelay};
    // For health 120 with a gain of 3, the text goes from 117+3 through 118+2 and 119+1 to a plain
    // 120. Without a gain the loop is skipped.
    while (healthGain > 0) {
        co_await Seconds{stepTime};
        ShowStat(_hpValueTMP, health, --healthGain);
    }
    while (ballsGain > 0) {
        co_await Seconds{stepTime};
        ShowStat(_ballsValueTMP, balls, --ballsGain);
    }
    co_await Seconds{stepTime};
    // With both levels equal, no step between levels is left to show in the skill texts.
    ShowSkill(level);
}

void UIUpgradeAvatarPopup::ShowStat(Text* text, int newValue, int gainLeft) {
    text->SetText(gainLeft > 0 ? Format("{0}<color=green>+{1}</color>", newValue - gainLeft, gainLeft)
                               : std::to_string(newValue));
    // Each new number also starts a short zoom, and the curve ends at 1, so the text returns to
    // its normal size.
    ValueTo(this, 0, 1, zoomTime, [this, number = Ref(text->object)](float share) {
        float scale = _zoomInEffect.At(share);
        number->SetLocalScale({scale, scale, 1});
    });
}

REGISTER(UIUpgradeAvatarPopupDM);
REGISTER(UIUpgradeAvatarPopup);
