#pragma once
#include "base/format.h"
#include "ui/localization/localization_service.h"

// A text of one of the files in content/texts, in the player's language, filled with the values if there are
// any.
template <class... Values>
std::string TextOf(std::string_view file, std::string_view key, const Values&... values) {
    std::string text = LocalizationService::Instance()->GetFromFile(file, key);
    if constexpr (sizeof...(values) > 0) text = Format(text, values...);
    return text;
}

template <class... Values>
std::string GuiText(std::string_view key, const Values&... values) {
    return TextOf("GUI", key, values...);
}

template <class... Values>
std::string NoticeText(std::string_view key, const Values&... values) {
    return TextOf("Texts", key, values...);
}
