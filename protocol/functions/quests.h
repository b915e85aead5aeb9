#pragma once
#include <optional>
#include "protocol/functions/function.h"
#include "protocol/player/quests.h"

// The daily quest.
namespace cloud {

// Answers the present quest while it runs or has a prize to claim.
struct GetNewDailyQuest {
    static constexpr const char* name = "GetNewDailyQuest";

    struct Response {
        std::optional<DailyQuest> Quest;
        int Status = 0;

        BOOST_DESCRIBE_CLASS(Response, (), (Quest, Status), (), ())
    };
    BOOST_DESCRIBE_CLASS(GetNewDailyQuest, (), (), (), ())
};

struct ClaimDailyQuestReward {
    static constexpr const char* name = "ClaimDailyQuestReward";

    struct Response {
        int Status = 0;
        std::optional<DailyQuest> Quest;
        int SCReward = 0;
        int HCReward = 0;

        BOOST_DESCRIBE_CLASS(Response, (), (Status, Quest, SCReward, HCReward), (), ())
    };
    BOOST_DESCRIBE_CLASS(ClaimDailyQuestReward, (), (), (), ())
};

struct RerollDailySubquest {
    static constexpr const char* name = "RerollDailySubquest";
    std::string Id;
    std::optional<int> Progress = {};  // what the player knows that he loses; older games don't tell it

    struct Response {
        int Status = 0;
        std::optional<DailyQuest> Quest;

        BOOST_DESCRIBE_CLASS(Response, (), (Status, Quest), (), ())
    };
    BOOST_DESCRIBE_CLASS(RerollDailySubquest, (), (Id, Progress), (), ())
};

}  // namespace cloud
