#pragma once
#include "base/format.h"
#include "ui/localization/localization_service.h"

// A text of GUI.csv in the player's language, filled with the values if there are any.
template <class... Values>
std::string GuiText(std::string_view key, const Values&... values) {
    std::string text = LocalizationService::Instance()->GetFromFile("GUI", key);
    if constexpr (sizeof...(values) > 0) text = Format(text, values...);
    return text;
}
