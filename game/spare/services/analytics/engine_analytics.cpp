/*
 * Sends an event to the service whole if it fits, or else in numbered chunks. Each chunk repeats
 * the identifying keys, so that the parts can be matched, and failures are logged without stopping
 * the rest.
 */
#include "spare/services/analytics/engine_analytics.h"
#include "base/register.h"
#include "profile/user_profile.h"

namespace {
constexpr size_t mostParameters = 10;
}

void EngineAnalyticsWrapper::SendEvent(const std::string& eventName, AnalyticsParams eventParams) {
    if (!service) return;
    // Set before the size is checked, as it takes one of the ten places.
    eventParams.Set("db_user_id", UserProfile::Current() ? UserProfile::Current()->PlayFabId : "unknown");
    auto send = [&](const std::string& name, const AnalyticsParams& params) {
        if (auto trouble = service(name, params))
            LogWarning("[Analytics]Event ", name, " send issue ", *trouble,
                       ", params: ", eventParams.ToJson());
    };
    if (eventParams.entries.size() <= mostParameters) return send(eventName, eventParams);

    AnalyticsParams head, rest = eventParams;  // the head begins every chunk
    for (const char* key : {"instance_id", "db_user_id"}) {
        if (const AnalyticsValue* value = eventParams.Find(key)) head.Set(key, *value);
        rest.Remove(key);
    }
    auto next = rest.entries.begin();
    for (int number = 1; next != rest.entries.end(); ++number) {
        // With both keys in the head, 8 places are left: 25 parameters make chunks of 8, 8 and 7.
        // The head must stay smaller than the limit, or this loop would never advance.
        AnalyticsParams chunk = head;
        while (next != rest.entries.end() && chunk.entries.size() < mostParameters)
            chunk.entries.push_back(*next++);
        send(Concat(eventName, "_", number), chunk);
    }
}

REGISTER(EngineAnalyticsWrapper);
