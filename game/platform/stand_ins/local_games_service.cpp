/*
 * Imitates a games service with the preferences as its only store: one entry holds the user's id,
 * another the achieved ids as one comma-separated list. Signing in makes an id where there is none
 * and opens the view of achievements, while a report may add to the list. Answers go out through
 * `answers`, so a caller hears them in a later frame, when the work here is done.
 */
#include "platform/stand_ins/local_games_service.h"
#include <algorithm>
#include "base/string_extensions.h"
#include "engine/app/prefs.h"
#include "platform/stand_ins/stand_in_dialogs.h"
#include "protocol/wire/secret.h"
#include "ui/framework/ui_popup.h"

namespace {
constexpr const char *userPref = "GamesServiceUser", *achievedPref = "GamesServiceAchievements";
constexpr size_t idBytes = 8;
constexpr double complete = 100;  // percent

// Empty pieces are dropped, so an empty preference gives an empty list and not one empty id.
std::vector<std::string> Achieved() {
    std::vector<std::string> ids = SplitToList(Prefs::GetString(achievedPref), ',');
    std::erase(ids, "");
    return ids;
}
}  // namespace

std::string LocalGamesService::UserId() const { return Prefs::GetString(userPref); }

void LocalGamesService::Authenticate(std::function<void(bool)> answer) {
    // Success is fixed now, so a later change of `answers.fail` doesn't alter it. The id is
    // written below before the answer runs.
    answers.Post([answer, success = !answers.fail] { answer(success); });
    if (answers.fail) return;
    if (!IsAuthenticated()) Prefs::SetString(userPref, RandomHex(idBytes));
    ShowAchievements();
}

void LocalGamesService::ReportProgress(const std::string& achievementId, double percent,
                                       std::function<void(bool)> answer) {
    bool isKept = !answers.fail;
    std::vector<std::string> ids = Achieved();
    // Only full progress is stored: 99.5 changes nothing and still answers true, as does an id
    // that is already listed. An id must hold no comma, because the list is split there.
    if (isKept && percent >= complete && !std::ranges::count(ids, achievementId)) {
        ids.push_back(achievementId);
        Prefs::SetString(achievedPref, Join(ids, ","));
        isKept = Prefs::Save();
    }
    answers.Post([answer, isKept] { answer(isKept); });
}

void LocalGamesService::ShowAchievements() {
    if (UIPopupGroup::IsPopupOpen(TypeOf<UIAchievementsPopupDM>())) return;
    auto view = std::make_shared<UIAchievementsPopupDM>();
    for (const std::string& id : Achieved()) view->achieved.insert(id);
    UIPopupGroup::Open(view);
}
