/*
 * Spells out a duration in days, hours, minutes and seconds, with the wording of each part taken
 * from the localized texts.
 */
#include "ui/localization/time_formatter.h"
#include <cmath>
#include "base/format.h"
#include "ui/localization/localization_service.h"

namespace {
std::string Part(const char* key, int count) {
    return Format(LocalizationService::Instance()->Get(key), count);
}
}  // namespace

std::string TimeFormatter::GetPrettyTimeFormat(float timeInSeconds, int accuracy) {
    // Rounded up, so 0.2 still shows one second. -0.5 becomes zero seconds, and -1 or less gives
    // no text.
    float time = std::ceil(timeInSeconds);
    if (time < 0) return "";
    if (time == 0) return Part("TIME_SECONDS", 0);

    constexpr struct {
        const char* key;
        float seconds;
    } units[] = {{"TIME_DAYS", 86400}, {"TIME_HOURS", 3600}, {"TIME_MINUTES", 60}, {"TIME_SECONDS", 1}};
    std::string text;
    int used = 0;
    for (auto [key, seconds] : units) {
        float count = std::floor(time / seconds);
        time -= count * seconds;
        if (used >= accuracy) break;
        if (count > 0) text += Part(key, int(count)) + " ";
        // With accuracy 2, 3605 seconds give only the hour: the 0 minutes use up the second place.
        if (count > 0 || used > 0) ++used;
    }
    return text;
}
