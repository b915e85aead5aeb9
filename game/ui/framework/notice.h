#pragma once
#include "ui/framework/floating_text.h"
#include "ui/localization/gui_text.h"

// A text of Texts.csv, filled with the values if there are any, for a moment over all.
template <class... Values>
void ShowNotice(std::string_view key, const Values&... values) {
    FloatingTextController::Show(NoticeText(key, values...));
}
