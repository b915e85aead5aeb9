/*
 * Runs the dialogs for logging in as a person, adding a friend by id, and sharing. Calls to the
 * backend go through Send, which covers the dialog with a throbber and writes a failure into its
 * text. The outcome is kept in the data model, not in the view: callbacks hold the dialog they
 * were started for, and one that is covered when its answer comes closes at its next update. The
 * login dialog answers its caller once at most, through TakeAnswer.
 */
#include "screens/social_network/person_popups.h"
#include <algorithm>
#include "backend/backend_client.h"
#include "base/register.h"
#include "base/string_extensions.h"
#include "core/game_state.h"
#include "engine/draw/sprite.h"
#include "engine/ui/image.h"
#include "engine/ui/input_field.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text.h"
#include "platform/person_picture.h"
#include "protocol/functions/social.h"
#include "social/friends_manager.h"
#include "ui/binding/focus.h"
#include "ui/framework/floating_text.h"
#include "ui/framework/loading_throbber.h"
#include "ui/localization/gui_text.h"

namespace {
constexpr size_t idDigits = 8;
constexpr float windowFrame = 186;  // canvas units around a popup's content

// Behind the throbber, which keeps a second tap away. A failure is told in the dialog, which stays.
template <class Call>
void Send(const Call& call, Ref<Text> problem, const char* refusalKey,
          std::function<void(const typename Call::Response&)> onResult) {
    // Shared, because the throbber's condition and both callbacks are still in use after Send has
    // returned.
    auto isAnswered = std::make_shared<bool>(false);
    problem->SetText("");
    GlobalLoadingThrobber::Show(problem.Get(), [isAnswered] { return *isAnswered; });
    BackendClient::Call(
        call,
        [=](const typename Call::Response& response) {
            *isAnswered = true;
            onResult(response);
        },
        [=](const BackendError& error) {
            *isAnswered = true;
            // The dialog's text may be gone by the time the error arrives.
            if (!problem) return;
            problem->SetText(GuiText(error.Code == ErrorCode::InvalidArguments  ? refusalKey
                                     : error.Code == ErrorCode::AccountNotFound ? "POPUP_NONEWPLAYERS_TEXT"
                                                                                : "PERSON_NO_ANSWER"));
        });
}

// The other may have been first, or a friend from duels already.
void TellWhatFollows(const std::string& personId) {
    // The row exists only if the reloaded list already has this person as a friend; otherwise the
    // id is merely saved, and he is told so.
    std::shared_ptr<UIFriendItem> row = FriendsManager::Instance()->GetFriendByPerson(personId);
    FloatingTextController::Show(row ? GuiText("PERSON_IS_FRIEND", Text::Escape(row->FirstName()))
                                     : GuiText("PERSON_ID_SAVED"));
}

// Compares the data model itself, so a late answer can't close a newer dialog of the same type.
void CloseIfCurrent(const std::shared_ptr<UIDataModel>& dialog) {
    if (UIPopupGroup::CurrentPopupDM() == dialog) UIPopupGroup::Close(*TypeOfObject(*dialog));
}

// True for the first caller and false for all later ones, as exchange returns the old value while
// it sets the new. Each way out asks here before it calls onChosen or onCancelled.
bool TakeAnswer(UIPersonLoginPopupDM& dialog) { return !std::exchange(dialog.isAnswered, true); }
}  // namespace

// ---- Logging in

// Only the player cancels, for the game reloads then: a dialog that gives way to a duel says nothing.
void UIPersonLoginPopup::OnInit() {
    GameState::OnBackButtonPressed.Add(this, [this] {
        // The handler stays subscribed while the popup is hidden or covered, and the back button
        // is then meant for something else.
        if (object->IsActive() && !IsCovered() && TakeAnswer(*DataModel())) DataModel()->onCancelled();
    });
}

void UIPersonLoginPopup::OnUpdateView() {
    const UIPersonLoginPopupDM& dialog = *DataModel();
    if (dialog.isAnswered) return CloseIfCurrent(UIView::DataModel());  // while it was covered
    // The typed name and the error survive when the same dialog is shown again, and are cleared
    // for a new one. A former dialog that no longer exists locks to null, which counts as
    // different too.
    if (std::exchange(_typedFor, UIView::DataModel()).lock() != UIView::DataModel()) {
        _name->SetText("");
        _problem->SetText("");
    }
    _known->SetActive(dialog.known.has_value());
    _fresh->SetActive(dialog.canMakeNew);
    _name->Get<SelectOnEnable>()->SetEnabled(!dialog.known);  // who is known has "Continue" first
    _hint->SetText(GuiText(dialog.known ? "PERSON_OR_NEW" : "PERSON_NEW"));
    _fresh->FindChild("Join")->Get<Image>()->sprite =
        Sprite::Find(dialog.known ? "kit/button_navy" : "kit/button_gold");
    if (dialog.known) {
        _picture->sprite = PersonPicture(dialog.known->Id);
        _continueLabel->SetText(GuiText("PERSON_CONTINUE", Text::Escape(dialog.known->Name)));
    }

    // Must follow the SetActive calls above, since hidden parts add nothing. With parts of 200 and
    // 150 the window is 186 + 350 = 536 high, and 336 once the first is hidden.
    Object* content = _known->Parent();
    float height = windowFrame;
    for (const Object* part : content->Children())
        height += part->IsActiveSelf() ? part->Rect()->Height() : 0;
    content->Parent()->Rect()->SetHeight(height);
}

void UIPersonLoginPopup::OnContinueClick() {
    // Relies on the button lying in the part that is shown only for a known person; the optional
    // is read unchecked.
    if (TakeAnswer(*DataModel())) DataModel()->onChosen(*DataModel()->known);
    CloseIfCurrent(UIView::DataModel());
}

void UIPersonLoginPopup::OnCreateClick() {
    // Held by the callback, so that the answer goes to the dialog that asked, even if the view
    // shows another by then.
    auto dialog = std::static_pointer_cast<UIPersonLoginPopupDM>(UIView::DataModel());
    Send(direct::CreatePerson{_name->GetText()}, _problem, "PERSON_BAD_NAME", [dialog](const auto& made) {
        // If the dialog was cancelled during the call, the new person isn't passed on.
        if (TakeAnswer(*dialog)) dialog->onChosen({made.Id, made.Name, made.Key});
        CloseIfCurrent(dialog);
    });
}

void UIPersonLoginPopup::OnCancelClick() {
    if (TakeAnswer(*DataModel())) DataModel()->onCancelled();
    CloseIfCurrent(UIView::DataModel());
}

// ---- A friend's id

void UIAppRequestPopup::OnUpdateView() {
    if (DataModel()->isSent) return CloseIfCurrent(UIView::DataModel());  // while it was covered
    _title->SetText(DataModel()->title);
    _ownId->SetText(DataModel()->ownId);
    _picture->sprite = PersonPicture(DataModel()->ownId);
}

void UIAppRequestPopup::OnAddClick() {
    auto dialog = std::static_pointer_cast<UIAppRequestPopupDM>(UIView::DataModel());
    // An id may be typed in groups or capitals: "12AB 34CD" becomes "12ab34cd" before it is
    // compared, checked and sent.
    std::string id = RemoveWhitespace(_friendId->GetText());
    for (char& digit : id) digit = char(std::tolower(static_cast<unsigned char>(digit)));
    if (id == dialog->ownId) return _problem->SetText(GuiText("PERSON_OWN_ID"));

    // The length check also rejects empty input, for which all_of would be true. The unsigned char
    // matters, as isxdigit is undefined for negative values.
    bool isId =
        id.size() == idDigits && std::ranges::all_of(id, [](unsigned char c) { return std::isxdigit(c); });
    if (!isId) return _problem->SetText(GuiText("PERSON_BAD_ID"));
    Send(direct::EnterPersonId{id}, _problem, "PERSON_ID_REFUSED", [dialog, id](const auto&) {
        // Set before closing, because OnCloseEnd reports this flag to onEnd. If the dialog is
        // covered, the flag closes it later.
        dialog->isSent = true;
        FriendsManager::Instance()->OnceReloaded([id] { TellWhatFollows(id); });
        CloseIfCurrent(dialog);
    });
}

void UIAppRequestPopup::OnCloseEnd() {
    // Giving way to another popup isn't the end: the typed id stays and onEnd waits for the real
    // close.
    if (IsCovered()) return;
    _friendId->SetText("");
    _problem->SetText("");
    DataModel()->onEnd(DataModel()->isSent);
}

void UISharePopup::OnCloseEnd() {
    if (!IsCovered()) DataModel()->onEnd();
}

REGISTER(UIPersonLoginPopupDM);
REGISTER(UIPersonLoginPopup);
REGISTER(UIAppRequestPopupDM);
REGISTER(UIAppRequestPopup);
REGISTER(UISharePopupDM);
REGISTER(UISharePopup);
