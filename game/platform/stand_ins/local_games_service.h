#pragma once
#include "platform/games_service.h"
#include "platform/stand_ins/late_answers.h"

// The games service of a device that has none: it asks nothing, and keeps what is achieved in the
// preferences.
class LocalGamesService : public GamesService {
public:
    LateAnswers answers;

    void Authenticate(std::function<void(bool success)> answer) override;  // and greets with its view
    bool IsAuthenticated() const override { return !UserId().empty(); }
    std::string UserId() const override;
    std::string UserName() const override { return "Player"; }

    void ReportProgress(const std::string& achievementId, double percent,
                        std::function<void(bool success)> answer) override;
    void ShowAchievements() override;
};
