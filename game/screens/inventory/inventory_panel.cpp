/*
 * Builds an inventory tab out of sections and keeps its tiles and its indicator in step with the
 * player's items. Tiles add themselves to the tab as they initialise, and each refresh of the
 * owned items runs through all of them. Selecting or deselecting a tab changes its canvas group
 * and the scroll rect's content, so its tiles stay in place.
 */
#include "screens/inventory/inventory_panel.h"
#include <algorithm>
#include "base/log.h"
#include "base/register.h"
#include "config/init_data.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_rect.h"
#include "profile/items/base_item_set.h"
#include "profile/items/item_kinds.h"
#include "profile/screen_requests.h"
#include "profile/user_profile.h"
#include "ui/kit/goods.h"
#include "ui/localization/localized_text.h"
#include "ui/widgets/stacked_content.h"

void UIInventoryPanel::OnInit() {
    // Comes before ShowIndicator, which can count only the tiles that have registered by then.
    AddSections();
    ShowIndicator();
    ScreenRequests::onRefreshOwnedItems.Add(this, &UIInventoryPanel::UpdateView);
}

void UIInventoryPanel::AddSection(std::shared_ptr<UIPanelDM> section) {
    _content->AddObject(
        CreatePart(_sectionTemplate, _content->object, this, std::move(section))->RTransform());
}

void UIInventoryPanel::OnUpdateView() {
    // Tiles go first, because the indicator is worked out from what they report.
    for (UIInventoryTile* tile : _tiles) tile->UpdateView();
    ShowIndicator();
    ScreenRequests::onRefreshPageBar();
}

void UIInventoryPanel::ShowIndicator() {
    _indicator->SetActive(std::ranges::any_of(_tiles, [](auto& tile) { return tile->DisplayIndicator(); }));
}

bool UIInventoryPanel::DisplayIndicator() const { return _indicator->IsActiveSelf(); }

void UIInventoryPanel::Select() {
    _canvasGroup->SetAlpha(1);
    _canvasGroup->blocksPointers = true;
    _scrollRect->content = _content->RTransform();
}

// Deselect the old tab before selecting the new one: both write the shared scroll rect, and the
// null set here would wipe out the new content.
void UIInventoryPanel::Deselect() {
    _canvasGroup->SetAlpha(0);
    _canvasGroup->blocksPointers = false;
    _scrollRect->StopMovement();
    _scrollRect->content = nullptr;
}

void UIInventorySection::ShowHeader(const std::string& titleKey, int picture) {
    _tierText->Key = titleKey;
    _tierText->Localize();
    // With three sprites, picture 7 gives index 2 and picture -1 gives index 0. At least one
    // sprite is required.
    _image->sprite = _tierSprites[size_t(std::clamp(picture, 0, int(_tierSprites.size()) - 1))];
}

UIInventoryTileDM::UIInventoryTileDM(CollectibleItem& item) : _item(&item) {
    item.onItemChanged.Add(this, [this](BaseItem*) { IsDirty = true; });
}

bool UIInventoryTileDM::IsSelected() const { return _item->Selected(); }

void UIInventoryTileDM::Dispose() { _item->onItemChanged.RemoveAll(this); }

void UIInventoryTile::OnInit() {
    if (auto* tab = dynamic_cast<UIInventoryPanel*>(Parent()))
        tab->AddPanel(this);
    else
        LogError("Cannot find an inventory tab into parent.");
}

REGISTER(UIInventoryPanelDM);
REGISTER(UIInventoryPanel);
REGISTER(UIInventorySection);
REGISTER(UIInventoryTileDM);
REGISTER(UIInventoryTile);
