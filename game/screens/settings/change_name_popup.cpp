/*
 * Takes a new name from the player, sends it through the profile manager and reports back after a
 * fixed wait. Each change of the text decides anew whether the name is long enough, and both the
 * mask and the click go by that flag. The wait carries the data model of its own opening along,
 * since the popup may have been closed or opened again by then.
 */
#include "screens/settings/change_name_popup.h"
#include "base/parse_number.h"
#include "base/register.h"
#include "base/string_extensions.h"
#include "core/global_manager.h"
#include "engine/app/time.h"
#include "engine/ui/input_field.h"
#include "profile/user_profile.h"
#include "profile/user_profile_manager.h"
#include "ui/framework/loading_throbber.h"
#include "ui/framework/notice.h"

namespace {
constexpr int tooShort = 2;      // letters
constexpr float answerTime = 1;  // seconds that the server is given
}  // namespace

void UIChangeNamePopup::OnInit() {
    _inputField->onValueChanged.Add(this, [this](const std::string&) { UpdateChangeButton(); });
}

void UIChangeNamePopup::OnPrepare() {
    std::string name = GlobalManager::UserProfileManager()->UserProfile()->DisplayName();
    _inputField->SetText(name == "Guest" ? "" : name);
    UpdateChangeButton();
}

void UIChangeNamePopup::OnInputFieldClick() { _inputField->SetText(""); }

void UIChangeNamePopup::UpdateChangeButton() {
    const std::string_view name = Trimmed(_inputField->GetText());  // as the server counts
    // A name is long enough when cutting it to two letters changes it: "Al" stays the same and is
    // refused, "Ala" becomes "Al" and passes.
    nameAvailable = Truncate(name, tooShort) != name;
    _changeButtonMask->SetActive(!nameAvailable);
}

void UIChangeNamePopup::OnChangeButtonClick() {
    if (!nameAvailable) return ShowNotice("FT_SOMETHINGWENTWRONG");
    GlobalManager::UserProfileManager()->SetDisplayName(_inputField->GetText());
    waitForUpdate(std::static_pointer_cast<UIChangeNamePopupDM>(UIView::DataModel()));
}

// No routine: that would end when the popup is closed or covered meanwhile, and leave the throbber behind.
void UIChangeNamePopup::waitForUpdate(std::shared_ptr<UIChangeNamePopupDM> opening) {
    auto isOver = [end = Time::Now() + answerTime] { return Time::Now() >= end; };
    GlobalLoadingThrobber::Show(this, isOver, [this, opening] {
        if (opening->OnChangeButtonClick) opening->OnChangeButtonClick();
        // Closes only the opening that sent the name; a later one has another data model and
        // stays.
        if (UIPopupGroup::CurrentPopupDM() == opening) Close();
    });
}

REGISTER(UIChangeNamePopupDM);
REGISTER(UIChangeNamePopup);
