/*
 * Feeds prepared results to backend requests and checks what their own response hooks do with
 * them: which errors they log and whether they leave a current analytics event. Expect handles one
 * request type and one result, and the first test is a table of such calls. The second test goes
 * the other way and compares the JSON that the server received with the constructor arguments.
 */
#include <gmock/gmock.h>
#include "backend/requests/chest_requests.h"
#include "backend/requests/duel_requests.h"
#include "backend/requests/friend_requests.h"
#include "backend/requests/quest_requests.h"
#include "backend/requests/shop_requests.h"
#include "backend/requests/startup_requests.h"
#include "config/build_info.h"
#include "services/analytics/analytics_manager.h"
#include "testing/served_test.h"

namespace {
class RequestHooks : public Served<> {
protected:
    void SetUp() override {
        Served::SetUp();
        // The hooks register their events with this component, so it has to exist before a request
        // is answered.
        Object::Create("Analytics")->Add<AnalyticsManager>();
    }

    // The errors that the hook logs for that result, and whether it tells the analytics.
    template <class Request>
    void Expect(const char* result, std::vector<std::string> expectedErrors, bool registers) {
        SCOPED_TRACE(Concat(Request::name, result));
        // The result is replaced for one call only, so the next Expect starts with a clean server.
        server->Replace(Request::name, result, 1);
        bool isAnswered = false;
        std::make_shared<Request>()->Call([&](const auto&) {
            isAnswered = true;
            // The hook runs before this handler, so its errors and its event are already there to
            // be read.
            EXPECT_EQ(TakeErrors(), expectedErrors);
            EXPECT_EQ(AnalyticsManager::CurrentEventInstance() != nullptr, registers);
            // Without this a success would leave its event behind and the next refusal would seem
            // to register one.
            AnalyticsManager::ClearCurrentEventInstance();
        });
        Frames(5);
        // The expectations above sit in the handler and would pass unseen if it never ran.
        EXPECT_TRUE(isAnswered);
    }

    std::string ArgumentsOf(auto request) {
        server->Replace(request->name, R"({"Status": 0})");
        request->Call();
        Frames(5);
        // The newest entry is this request's, as it is the only one made here.
        return server->received.back().arguments;
    }
};
}  // namespace

TEST_F(RequestHooks, LogRefusalsEachInItsWayAndRegisterSuccesses) {
    // "null" stands for a result without a response, which the hooks treat apart from a response
    // with a bad status.
    const char *none = "null", *fine = R"({"Status": 0})", *one = R"({"Status": 1})",
               *two = R"({"Status": 2})";
    Expect<PlayFabBuyBallsRequest>(fine, {}, true);
    Expect<PlayFabBuyBallsRequest>(none, {"[PlayFabBuyBallsRequest] Response NULL"}, false);
    Expect<PlayFabBuyBallsRequest>(two, {"[PlayFabBuyBallsRequest] Response ERROR: 2"}, false);
    Expect<PlayFabClaimSlotChestRequest>(fine, {}, true);  // even without a reward
    Expect<PlayFabClaimSlotChestRequest>(two, {"[PlayFabClaimSlotChestRequest] Response ERROR"}, false);
    Expect<PlayFabStartOpeningSlotChestRequest>(one, {}, false);
    Expect<PlayFabStartOpeningSlotChestRequest>(
        none, {"[PlayFabStartOpeningSlotChestRequest] Response ERROR"}, false);
    Expect<PlayFabOpenSlotChestWithHCRequest>(
        one, {"[PlayFabOpenSlotChestWithHCRequest] Not Enough Hard Currency in inventory!"}, false);
    // Here status 2 counts as a success, while status 1 is the refusal.
    Expect<PlayFabOpenSlotChestWithHCRequest>(two, {}, true);
    Expect<PlayFabStartGameRequest>(none, {"[StartGame] Response ERROR"}, false);
    Expect<PlayFabStartGameRequest>(two, {"[StartGame] Response ERROR - STATUS 2"}, false);
    Expect<PlayfabWatchAdRecoverCoinsRequest>(none, {}, false);
    // This hook does both: it logs the error and still registers the event.
    Expect<PlayfabWatchAdRecoverCoinsRequest>(two, {"[WatchAdRecoverCoins] Response ERROR"}, true);
    Expect<PlayFabClaimDailyQuestRewardRequest>(two, {}, false);
    Expect<PlayFabSetTesterRequest>(two, {}, false);
}

TEST_F(RequestHooks, ConstructorsPutEachArgumentInItsPlace) {
    // The version in the expected JSON comes from this component and not from the constructor.
    Object::Create("Build")->Add<BuildInfo>()->ReleaseVersion = "1.2.3";
    EXPECT_EQ(ArgumentsOf(std::make_shared<PlayFabChallengeRequest>("id", "Ada", "arena_2")),
              R"({"PlayerId":"id","ArenaId":"arena_2","PlayerName":"Ada","Region":"eu","Version":"1.2.3"})");
    // The times are milliseconds in text: "1000" becomes one second past the epoch, and a time
    // that was not given becomes null and the epoch itself.
    EXPECT_EQ(ArgumentsOf(std::make_shared<PlayFabUpdatePromotionLogRequest>(
                  std::vector<PromotionLog>{{"a", "1000"}})),
              R"({"PromotionLogs":[{"Id":"a","LastStartedAt":"1000","LastBoughtAt":null,)"
              R"("LastStartedAtUTC":"1970-01-01T00:00:01Z","LastBoughtAtUTC":"1970-01-01T00:00:00Z"}]})");
}
