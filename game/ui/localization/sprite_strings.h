#pragma once
#include <string>
#include <string_view>

// The icons that texts can hold; the number is the icon's place in the icon sheet.
struct TMPSpriteStrings {
    static constexpr const char* SoftCurrency = "<sprite=0>";
    static constexpr const char* HardCurrency = "<sprite=1>";
    static constexpr const char* Star = "<sprite=2>";
    static constexpr const char* Trophy = "<sprite=3>";
    static constexpr const char* SoftCurrencyChecked = "<sprite=4>";
    static constexpr const char* Edit = "<sprite=5>";
    static constexpr const char* LifeCurrency = "<sprite=6>";

    // Both give an empty text for what has no icon.
    static std::string GetCurrency(std::string_view code) {
        if (code == "SC") return SoftCurrency;
        if (code == "HC") return HardCurrency;
        if (code == "LC") return LifeCurrency;
        return "";
    }
    static std::string GetStringByIndex(int index) {
        return index >= 0 && index <= 6 ? "<sprite=" + std::to_string(index) + ">" : "";
    }
};
