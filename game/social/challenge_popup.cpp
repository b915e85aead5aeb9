/*
 * Shows one queued challenge or friend notice and passes the player's answer on to it. The static
 * calls only talk to the PopUpQueue. OnUpdateView fills the view from the item, and Update runs
 * the clock. Buttons and the clock both end in Settle, which answers the item once and closes the
 * popup when it is on top. The time and the settled flag live in the data model, not in the view.
 */
#include "social/challenge_popup.h"
#include <cmath>
#include "base/register.h"
#include "engine/draw/sprite.h"
#include "engine/ui/event_system.h"
#include "engine/ui/image.h"
#include "engine/ui/tap_guard.h"
#include "engine/ui/text.h"
#include "platform/adverts/advert_card.h"
#include "social/friend_item.h"
#include "social/popup_queue.h"
#include "ui/elements/interactable_element.h"
#include "ui/kit/goods.h"
#include "ui/localization/gui_text.h"

namespace {
// A missing caption means that the item has no such button, so it is hidden.
void ShowButton(Object* button, const Challenges::PopUpData::Caption& caption) {
    button->SetActive(caption.has_value());
    if (caption) button->FindInChildren<Text>(true)->SetText(*caption);
}
}  // namespace

void ArenaChallengePopUpDM::Settle(Answer answer) {
    const auto self = shared_from_this();  // closing may take its last owner away
    // The flag is set before the item is told, so a second answer that arrives during the callback
    // does nothing.
    if (!std::exchange(isSettled, true)) {
        if (answer == Answer::Accept) Data->OnAcceptClick();
        // The back key cancels a challenge but leaves a matter of friendship unanswered; running
        // out of time cancels only if the item asks for it.
        if (answer == Answer::Cancel || (answer == Answer::BackKey && !Data->IsAboutFriendship()) ||
            (answer == Answer::TimeOut && Data->CancelOnTimeOut()))
            Data->OnCancelClick();
    }
    // Stands outside the check above, so a popup settled while covered can still be closed by a
    // later call.
    if (IsOnTop()) UIPopupGroup::Close(TypeOf<ArenaChallengePopUpDM>());
}

void UIArenaChallengePopUp::ShowPopup(const std::shared_ptr<Challenges::PopUpData>& popUp, bool showNow,
                                      bool important) {
    // Without a queue the request is dropped.
    if (PopUpQueue* queue = PopUpQueue::Instance()) queue->Add(popUp, showNow, important);
}

void UIArenaChallengePopUp::RemovePopups(Challenges::PopUpData::Type type) {
    if (PopUpQueue* queue = PopUpQueue::Instance()) queue->Remove(type);
}

// Also behind a throbber it is a surprise: he has waited for something else.
void UIArenaChallengePopUp::OnPrepare() {
    if (!EventSystem::IsByHand()) TapGuard::OverlookTaps();
}

void UIArenaChallengePopUp::OnUpdateView() {
    const Challenges::PopUpData& item = *DataModel()->Data;
    const bool isFriendship = item.IsAboutFriendship();
    std::shared_ptr<UIFriendItem> row = item.UiFriendItem();
    _title->SetText(GuiText(isFriendship ? "POPUP_FRIENDS_TITLE" : "POPUP_CHALLENGE_TITLE"));
    // An item may have no friend row, or a row without a picture; the face is hidden then.
    const bool hasFace = row && row->HasPicture();
    _face->object->SetActive(hasFace);
    if (hasFace) _face->Show(row->Picture());
    _picture->sprite = Sprite::Find(isFriendship ? "vignette/friends" : "vignette/face_off");
    _text->SetText(item.Text());
    ShowButton(_accept, item.OKText());
    ShowButton(_cancel, item.CancelText());
    // Whose invitation he declines can send no other one before their next duel.
    _cancel->Get<InteractableElement>()->spends =
        item.PopUpType() == Challenges::PopUpData::Type::FriendInvite;
    ShowTimeLeft();
}

void UIArenaChallengePopUp::Update() {
    ArenaChallengePopUpDM* shown = DataModel();
    // A covered popup's own count stands still here and goes on once it is on top again.
    if (!shown || !shown->IsOnTop()) return;
    // The item's own clock comes first. Otherwise time is counted here, except while an advert
    // card is shown, and held at 0: 0.01 s left and a frame of 0.02 s give exactly 0, which the
    // test below relies on.
    if (const std::optional<float> left = shown->Data->TimeLeft())
        shown->timeLeft = *left;
    else if (!AdvertCard::IsShown())
        shown->timeLeft = std::max(shown->timeLeft - Time::UnscaledDelta(), 0.f);
    ShowTimeLeft();
    // For a popup already settled, TimeOut is no new answer: the call only closes it.
    if (shown->isSettled || shown->timeLeft == 0) shown->Settle(ArenaChallengePopUpDM::Answer::TimeOut);
}

void UIArenaChallengePopUp::ShowTimeLeft() {
    const ArenaChallengePopUpDM& shown = *DataModel();
    // A total time of 0, the default, would divide by zero. With 3 of 12 seconds left the bar is a
    // quarter full.
    _timeBar->fillAmount = shown.time > 0 ? shown.timeLeft / shown.time : 0;
    // Rounded up, so 0.2 s still reads 1, and 0 appears only when the time is up.
    _seconds->SetText(std::to_string(int(std::ceil(shown.timeLeft))));
}

REGISTER(ArenaChallengePopUpDM);
REGISTER(UIArenaChallengePopUp);
