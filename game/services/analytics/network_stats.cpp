#include "services/analytics/network_stats.h"
#include <boost/algorithm/string/trim.hpp>
#include "backend/backend_client.h"
#include "base/register.h"
#include "core/store/prefs_keys.h"
#include "core/store/tamso_prefs.h"
#include "engine/app/time.h"
#include "profile/user_profile.h"
#include "protocol/functions/social.h"
#include "protocol/functions/title.h"
#include "services/analytics/analytics_manager.h"

namespace {
constexpr float addressPause = 1;  // seconds between two attempts
constexpr int failuresBeforeReport = 3;

constexpr double pingLimit = 1;                        // seconds
constexpr double longestFrame = 0.2;                   // seconds: a longer one spoils a measurement
constexpr float steadyPause = 5, unsteadyPause = 0.5;  // seconds between two measurements
constexpr int steadyChange = 20;                       // milliseconds

// A call whose outcome a routine waits for. It may come after the routine has given up.
template <class Arguments>
struct Question {
    std::optional<typename Arguments::Response> answer;
    std::optional<BackendError> error;

    static std::shared_ptr<Question> Ask() {
        auto question = std::make_shared<Question>();
        BackendClient::Call(
            Arguments{}, [question](const auto& answer) { question->answer = answer; },
            [question](const BackendError& error) { question->error = error; });
        return question;
    }
    bool IsOpen() const { return !answer && !error; }
};

bool IsLoggedIn() { return UserProfile::Current(); }
}  // namespace

void NetworkStats::Start() {
    StartRoutine(RefreshPublicIP());
    StartRoutine(MeasureGlobalPing());
}

Routine NetworkStats::RefreshPublicIP(bool isForced) {
    PublicIP = isForced ? "" : boost::trim_copy(TamsoPrefs::GetString(PrefsKeys::IPCache));
    for (int failures = 0; PublicIP.empty();) {
        co_await Until{IsLoggedIn};
        auto question = Question<direct::GetAddress>::Ask();
        while (question->IsOpen()) co_await NextFrame{};

        if (question->error) {
            if (++failures >= failuresBeforeReport)
                AnalyticsManager::LogDisconnect("CheckIP", question->error->Message);
            LogError("[NetworkStats] Error at getting IP: ", question->error->Message);
        } else if (PublicIP = boost::trim_copy(question->answer->Address); PublicIP.empty()) {
            LogError("[NetworkStats] IP is null!");
        } else {
            TamsoPrefs::SetString(PrefsKeys::IPCache, PublicIP, TamsoPrefs::ContainerType::FileEncrypted);
            TamsoPrefs::Save();
            break;
        }
        co_await Seconds{addressPause};
    }
    LogInfo("[NetworkStats] Public IP: ", PublicIP);
    AnalyticsManager::CheckIfTester(PublicIP);
}

Routine NetworkStats::MeasureGlobalPing() {
    for (;;) {
        co_await Until{IsLoggedIn};
        auto ping = Question<direct::GetTime>::Ask();
        const double start = Time::SinceStart();
        double now = start, before = start;
        while (ping->IsOpen() && now - start < pingLimit) {
            co_await NextFrame{};
            before = std::exchange(now, Time::SinceStart());
        }
        if (now - before > longestFrame) {
            co_await NextFrame{};
            continue;
        }

        const int result = ping->answer ? int((now - start) * 1000) : 0;
        const bool isSteady =
            result > 0 && (GlobalPing <= 0 || std::abs(result - GlobalPing) <= steadyChange);
        GlobalPing = result;
        co_await RealSeconds{isSteady ? steadyPause : unsteadyPause};
    }
}

REGISTER(NetworkStats);
