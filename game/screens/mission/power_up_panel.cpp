/*
 * Builds the row of power-up buttons when a game starts and carries a tap from the button through
 * the panel to a use or a purchase. The panel follows the turn: its start sets the used marks
 * afresh, a shot switches to the skills usable after it, and the turn's end switches back. Buttons
 * read that state from their parent panel whenever their view updates.
 */
#include "screens/mission/power_up_panel.h"
#include <algorithm>
#include "base/register.h"
#include "config/init_data.h"
#include "config/sprites_manager.h"
#include "engine/ui/image.h"
#include "engine/ui/pointer_events.h"
#include "engine/ui/text.h"
#include "match/match_mode.h"
#include "profile/items/base_item_set.h"
#include "profile/shop/shop_data.h"
#include "pve/gameplay_controller_pve.h"
#include "pve/mission_books.h"
#include "pve/shoot_pve.h"
#include "screens/mission/mission_views.h"
#include "ui/framework/notice.h"
#include "ui/framework/ui_context_panel.h"
#include "ui/widgets/grayscale_helper.h"

namespace {
// The button's parent view must be the panel: a cast to a reference throws std::bad_cast for
// anything else.
UIPlayerPVEPanel& PanelOf(const UIView* button) { return dynamic_cast<UIPlayerPVEPanel&>(*button->Parent()); }
}  // namespace

// ---- A button

bool UIPVESkillButtonDM::IsSpent() const { return Used && Item->Data()->OncePerTurn; }

std::string UIPVESkillButtonPanel::SkillId() const { return DataModel()->Item->Id(); }
const SkillDataPVE& UIPVESkillButtonPanel::SkillData() const { return *DataModel()->Item->Data(); }

void UIPVESkillButtonPanel::OnPrepare() {
    _icon->sprite = SpritesManager::GetSprite(SpriteType::PowerUp, SkillId());
    _priceText->SetText(DataModel()->Item->PriceText());
}

void UIPVESkillButtonPanel::OnUpdateView() {
    const SkillDataPVE& skill = SkillData();
    const bool afterShot = PanelOf(this).IsAfterShot();
    // The used mark counts only before the shot; afterwards UsableAfterShoot alone decides.
    const bool isSpent = !afterShot && DataModel()->IsSpent();
    // A skill for use before the shot is enabled until then unless spent, and disabled afterwards.
    // One with UsableAfterShoot is the other way round.
    skill.UsableAfterShoot == afterShot && !isSpent ? Enable() : Disable(afterShot);
}

// Before the shot, a spent power-up with 2 left turns grey, while one with 0 left still takes the
// tap that buys it.
void UIPVESkillButtonPanel::Disable(bool afterShot) { Show(DataModel()->Item->Count() <= 0 && !afterShot); }

void UIPVESkillButtonPanel::Show(bool interactable) {
    const int count = DataModel()->Item->Count();
    _interactable = interactable;
    _disabledLook->SetGrayscale(!interactable);
    _amountLabel->SetText(ToText(count));
    // The label's parent goes with it, and at 0 the price takes over.
    _amountLabel->object->Parent()->SetActive(count > 0);
    _priceLabel->SetActive(count <= 0);
    // Each refresh of a button thus also closes a description that is open.
    UIContextPanelGroup::CloseAny();
}

void UIPVESkillButtonPanel::OnButtonClicked(PointerEventData* click) {
    // Else his next tap, as soon as it works again, would be too hasty.
    click->canClick = _interactable && PanelOf(this).OnSkillButtonClicked(*DataModel());
}

void UIPVESkillButtonPanel::OnButtonStartHold(PointerEventData* press) {
    PanelOf(this).OnSkillHoldStart(*DataModel(), press);
}

void UIPVESkillButtonPanel::OnButtonStopHold() { PanelOf(this).OnSkillHoldStop(*DataModel()); }

// ---- The panel

void UIPlayerPVEPanel::Awake() {
    GameplayController::onGameStarted.Add(this, &UIPlayerPVEPanel::OnGameStarted);
    GameplayStateShoot::onTurnStarted.Add(this, [this](PlayerController*) {
        for (UIPVESkillButtonPanel* button : _skillButtons) {
            // Null if the game has no such skill; the button then counts as unused.
            const SkillPVE* skill = _gameplayController->GetSkillPVE(button->SkillId());
            button->SetAsUsed(skill && !skill->Usable());  // a revert keeps a doubling
        }
        // Comes after the marks, because it redraws the buttons that read them.
        SetAfterShot(false);
    });
    GameplayStateShoot::onPlayerShoot.Add(this, [this](PlayerController*) { SetAfterShot(true); });
    GameplayStateShoot::onTurnEnded.Add(this, [this](PlayerController*) { SetAfterShot(false); });
}

void UIPlayerPVEPanel::OnGameStarted(GameplayController* controller) {
    _gameplayController = dynamic_cast<GameplayControllerPVE*>(controller);
    Init(this);
    Prepare(std::make_shared<UIPVEPlayerPanelDM>());
    // Told last, when Prepare has set up the panel and listeners can use it.
    onPanelInitialized(this);
}

void UIPlayerPVEPanel::OnPrepare() {
    // The list is emptied before the old buttons are destroyed, so it never holds dead ones and a
    // second game does not add to the first one's row.
    for (UIPVESkillButtonPanel* button : std::exchange(_skillButtons, {})) button->object->DestroyNow();
    _skillsContainer->SetActive(!MatchMode::inTestMode);
    if (MatchMode::inTestMode) return;
    for (const SkillDataPVE& record : _initData->Powerups()) {
        auto item = std::ranges::find(_inventory->PowerUps, record.Id, &PowerUpItem::Id);
        // A configured power-up that the inventory does not list gets no button.
        if (item == _inventory->PowerUps.end()) continue;
        auto* button = _buttonTemplate->Copy(_skillsContainer)->Get<UIPVESkillButtonPanel>();
        auto dataModel = std::make_shared<UIPVESkillButtonDM>();
        dataModel->Item = Shared(*item);
        button->object->name = record.Id;
        // The order matters: UpdateView reads the data model given by Prepare and asks the parent
        // panel for the state of the turn.
        button->Init(this);
        button->Prepare(dataModel);
        button->UpdateView();
        _skillButtons.push_back(button);
    }
}

void UIPlayerPVEPanel::OnUpdateView() {
    for (UIPVESkillButtonPanel* button : _skillButtons) button->UpdateView();
}

void UIPlayerPVEPanel::SetAfterShot(bool isAfterShot) {
    _isAfterShot = isAfterShot;
    // A turn's event may come before the panel is set up; then the state is only remembered.
    if (IsInit()) UpdateView();
}

bool UIPlayerPVEPanel::OnSkillButtonClicked(UIPVESkillButtonDM& button) {
    // Asked before anything is bought, so a power-up that the shooting state refuses now costs
    // nothing.
    if (!_gameplayController->Shooting()->Accepts(*button.Item->Data())) return false;
    if (!button.Item->CanBeUsed(1))
        MissionViews::Buy(*_shopData, *button.Item, this, [this, bought = Ref(&button)] {
            // Runs once the purchase has succeeded, by which time the button may have been
            // replaced; hence the Ref and its check. Buying does not use the power-up: that takes
            // another tap.
            UpdateView();
            // One already used this turn can be bought again but not used before the next turn,
            // and the player is told so.
            if (bought && bought->IsSpent()) ShowNotice("FT_POWERUP_NEXT_TURN");
        });
    else if (_gameplayController->GetSkillPVE(button.Item->Id())->Usable())
        OnSkillUse(button);
    else
        return false;
    // For a purchase this means only that it was asked for, as its answer may still be on the way.
    return true;
}

void UIPlayerPVEPanel::OnSkillUse(UIPVESkillButtonDM& button) {
    const std::string id = button.Item->Id();
    GameplayStateShootPVE* shooting = _gameplayController->Shooting();
    shooting->SetWaitingForSkillRespone(true);
    MissionBooks::UsePowerUp(id);
    shooting->SetWaitingForSkillRespone(false);
    // Marked before the redraw, so a power-up that works once per turn turns grey right away.
    // Listeners hear of it last.
    button.Used = true;
    UpdateView();
    onSkillUsed(id);
}

void UIPlayerPVEPanel::OnSkillHoldStart(UIPVESkillButtonDM& button, PointerEventData* press) {
    MissionViews::ShowDescription(press, button.Item->Id());
}

void UIPlayerPVEPanel::OnSkillHoldStop(UIPVESkillButtonDM&) { MissionViews::HideDescription(); }

REGISTER(UIPVESkillButtonDM);
REGISTER(UIPVESkillButtonPanel);
REGISTER(UIPVEPlayerPanelDM);
REGISTER(UIPlayerPVEPanel);
