#pragma once
#include <functional>
#include <memory>
#include <string>

// The device's service for games: it knows its user and keeps his achievements. Answers come on the main
// thread, in a later frame.
class GamesService {
public:
    static inline std::shared_ptr<GamesService> instance;  // none where the device has none

    virtual ~GamesService() = default;
    virtual void Authenticate(std::function<void(bool success)> answer) = 0;
    virtual bool IsAuthenticated() const = 0;
    virtual std::string UserId() const = 0;  // no secret: it must never log anybody in
    virtual std::string UserName() const = 0;

    virtual void ReportProgress(const std::string& achievementId, double percent,
                                std::function<void(bool success)> answer) = 0;
    virtual void ShowAchievements() = 0;
};
