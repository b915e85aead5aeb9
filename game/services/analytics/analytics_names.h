#pragma once
#include <boost/describe/enum_to_string.hpp>
#include "services/analytics/analytics_types.h"

// The names under which the analytics know the game's things.
namespace AnalyticsNames {
std::string OfAction(std::string_view instanceKey);  // "unknown", with an error, for a key without one
std::string OfUserProperty(AnalyticsUserProperty property);
std::string OfScreen(std::string_view menuDataModelClass);  // empty for a menu that is not reported

template <class Enumeration>
std::string Of(Enumeration value) {
    return boost::describe::enum_to_string(value, "");
}
}  // namespace AnalyticsNames
