#pragma once
#include "ui/framework/ui_popup.h"

// Only the current popup can be closed: one that is covered goes as soon as it comes back.
inline Routine CloseWhenCurrent(std::shared_ptr<UIPopupDM> popup) {
    while (UIPopupGroup::IsPopupOpen() && UIPopupGroup::CurrentPopupDM() != popup) co_await NextFrame{};
    if (UIPopupGroup::IsPopupOpen()) UIPopupGroup::Close(*TypeOfObject(*popup));
}
