/*
 * Shows the player's power-ups with their counts, and sells more of them in a popup. The shelf
 * turns each entry of the item set into a small data model, and one panel per entry draws it; a
 * click on a panel opens the popup. There a row passes its offer up to the popup, which starts the
 * purchase. The way back is the static event OnRefreshPanel: the shelf listens to it from OnInit
 * to OnDeInit and rebuilds its counts when it fires.
 */
#include "screens/mission_map/power_up_shelf.h"
#include <boost/algorithm/string/case_conv.hpp>
#include "base/log.h"
#include "base/register.h"
#include "config/init_data.h"
#include "config/sprites_manager.h"
#include "core/time/delayed_job.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "profile/items/base_item_set.h"
#include "profile/shop/shop_data.h"
#include "screens/mission/mission_views.h"
#include "ui/localization/localized_text.h"
#include "ui/widgets/stacked_content.h"

namespace {
constexpr float refreshDelay = 0.1f;  // seconds
}

// ---- The shelf

void UIPvESkillPanel::OnUpdateView() {
    if (!_availableRoot) return LogError("Available Root is null!");
    // A count of 0 keeps the panel visible, with the text "x0".
    _availableRoot->SetActive(DataModel() && DataModel()->Count >= 0);
    if (!DataModel()) return LogError("DataModel is null!");
    _icon->sprite = DataModel()->Icon;
    _countTMP->SetText(Concat("x", DataModel()->Count));
}

void UIPvESkillPanel::OnClick() { UIPVESkillsDescriptionPopup::Open(); }

void UIPvESkillsPanel::OnInit() {
    UIPVESkillsDescriptionPopup::OnRefreshPanel.Add(this, &UIPvESkillsPanel::Refresh);
}

// The event is static and outlives this panel, so a handler left behind would be called on a panel
// that is gone.
void UIPvESkillsPanel::OnDeInit() { UIPVESkillsDescriptionPopup::OnRefreshPanel.RemoveAll(this); }

void UIPvESkillsPanel::OnPrepare() {
    for (size_t i = 0; i < _itemSet->PowerUps.size(); ++i) {
        // Panels are reused between preparations. The index grows by one, so it meets the size
        // exactly when a panel is lacking: with 3 panels and 4 power-ups, only i = 3 makes a copy.
        if (i == _pveSkillPanels.size()) {
            _pveSkillPanels.push_back(_panelTemplate->Copy(object)->Get<UIPvESkillPanel>());
            _pveSkillPanels[i]->Init(this);
        }
        auto owned = std::make_shared<UIPvESkillPanelDM>();
        owned->Icon = _itemSet->PowerUps[i]->Icon();
        owned->Count = _itemSet->PowerUps[i]->Count();
        _pveSkillPanels[i]->object->name = _itemSet->PowerUps[i]->Id();
        _pveSkillPanels[i]->Prepare(owned);
    }
}

void UIPvESkillsPanel::OnUpdateView() {
    for (UIPvESkillPanel* panel : _pveSkillPanels) panel->UpdateView();
}

void UIPvESkillsPanel::Refresh() {
    // OnPrepare reads the counts anew and OnUpdateView draws them, so both calls are needed, in
    // this order. The model itself carries nothing.
    Prepare(std::make_shared<UIPvESkillsPanelDM>());
    UpdateView();
}

// ---- The popup

void UIPVESkillDescriptionPanel::OnPrepare() {
    object->name = DataModel()->SkillId;
    _icon->sprite = SpritesManager::GetSprite(SpriteType::PowerUp, DataModel()->SkillId);
    // The id is put in capitals for the key: "bomb" would give "DESCRIPTION_BOMB".
    _localizationText->Key = "DESCRIPTION_" + boost::to_upper_copy(DataModel()->SkillId);
    _localizationText->Localize();
    priceText->SetText(DataModel()->Price);
}

void UIPVESkillDescriptionPanel::OnBuyButtonClick() {
    // The parent must be the popup; a cast to a reference throws std::bad_cast otherwise.
    dynamic_cast<UIPVESkillsDescriptionPopup&>(*Parent()).OnBuyButtonClick(*DataModel());
}

void UIPVESkillsDescriptionPopup::Open() {
    if (!UIPopupGroup::IsPopupOpen(TypeOf<UIPVESkillsDescriptionPopupDM>()))
        UIPopupGroup::Open(std::make_shared<UIPVESkillsDescriptionPopupDM>());
}

void UIPVESkillsDescriptionPopup::OnInit() {
    for (const SkillDataPVE& record : _initData->Powerups()) {
        auto* item = _itemSet->GetItemById<PowerUpItem>(record.Id, ItemClass::PowerUp);
        // A configured power-up without an item in the set gets no row.
        if (!item) continue;
        auto offer = std::make_shared<UIPVESkillDescriptionPanelDM>();
        offer->SkillId = record.Id;
        offer->Price = item->PriceText();
        auto* panel = _panelTemplate->Copy(content->object)->Get<UIPVESkillDescriptionPanel>();
        panel->Init(this);
        panel->Prepare(offer);
        content->AddObject(panel->RTransform());
    }
}

void UIPVESkillsDescriptionPopup::OnBuyButtonClick(const UIPVESkillDescriptionPanelDM& offer) {
    auto* item = _itemSet->GetItemById<PowerUpItem>(offer.SkillId, ItemClass::PowerUp);
    if (!item || !UIPopupGroup::IsPopupOpen(DataModelType())) return;
    // The last callback captures nothing and fires a static event, so the delayed refresh needs
    // neither the row nor the popup.
    MissionViews::Buy(*_shopData, *item, this,
                      [] { DelayedJob::AddJob(refreshDelay, [] { OnRefreshPanel(); }); });
}

REGISTER(UIPvESkillPanelDM);
REGISTER(UIPvESkillPanel);
REGISTER(UIPvESkillsPanelDM);
REGISTER(UIPvESkillsPanel);
REGISTER(UIPVESkillDescriptionPanelDM);
REGISTER(UIPVESkillDescriptionPanel);
REGISTER(UIPVESkillsDescriptionPopupDM);
REGISTER(UIPVESkillsDescriptionPopup);
