#pragma once
#include <string>
#include <string_view>
#include "base/format.h"
#include "protocol/player/currency.h"

// The icons that texts can hold; the number is the icon's place in the icon sheet.
struct TMPSpriteStrings {
    static constexpr const char* SoftCurrency = "<sprite=0>";
    static constexpr const char* HardCurrency = "<sprite=1>";
    static constexpr const char* Star = "<sprite=2>";
    static constexpr const char* Trophy = "<sprite=3>";
    static constexpr const char* SoftCurrencyChecked = "<sprite=4>";
    static constexpr const char* Edit = "<sprite=5>";
    static constexpr const char* LifeCurrency = "<sprite=6>";

    // Both of these give an empty text for what has no icon.
    static std::string GetCurrency(std::string_view code) {
        if (code == CurrencyCode::Coins) return SoftCurrency;
        if (code == CurrencyCode::Bucks) return HardCurrency;
        if (code == CurrencyCode::Lives) return LifeCurrency;
        return "";
    }
    // Empty unless it is paid in coins or bucks.
    static std::string GetPrice(std::string_view code, int price) {
        if (code != CurrencyCode::Coins && code != CurrencyCode::Bucks) return "";
        return GetCurrency(code) + Format("{0:n0}", price);
    }
    // Spare from here on: no caller in the game yet.
    static std::string GetStringByIndex(int index) {
        return index >= 0 && index <= 6 ? "<sprite=" + std::to_string(index) + ">" : "";
    }
};
