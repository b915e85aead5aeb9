#pragma once
#include <string>
#include "base/value.h"

// Marks a text member of a model as one that LocalizationService::Localize fills:
//
//     static inline std::vector<LocalizedAttribute> localizedMembers{{"Title", "SHOP_TITLE", "GUI"}};
struct LocalizedAttribute {
    std::string Name;  // of the member
    std::string Key;
    std::string Group = "";          // empty: any
    std::string FallbackValue = "";  // empty: what the member holds at first
};
