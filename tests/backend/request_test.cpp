/*
 * Drives the backend client against a test server that can fail, delay, cut its lines or die, and
 * checks what the game gets to see. Hooks, handlers and client events append words to the shared
 * story, so a test compares one list to prove both what happened and in which order. The server's
 * call count and the balls in the account show apart from that how often a request was sent and
 * how often it was booked. Time passes only through Frames and Wait, which makes the deadlines
 * exact.
 */
#include "backend/request.h"
#include <gmock/gmock.h>
#include "backend/offline_manager.h"
#include "protocol/functions/account.h"
#include "protocol/functions/login.h"
#include "protocol/functions/shop.h"
#include "protocol/functions/title.h"
#include "protocol/wire/secret.h"
#include "testing/served_test.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {
std::vector<std::string> story;  // what the game has seen, in order

std::string Told(const std::optional<cloud::BuyBalls::Response>& response) {
    return response ? ToText(response->Status) : "none";
}

// The extra field belongs to the derived type alone and must not show up in the arguments sent,
// which the first test compares in full.
struct BallsRequest : FunctionRequest<cloud::BuyBalls> {
    std::string ownBusiness = "never sent";
    void OnResponse(const std::optional<Response>& response) override {
        story.push_back("hook " + Told(response));
    }
};

// The fixture is Referable so that it can own the listeners and handlers that it registers.
class Requests : public Served<>, public Referable {
protected:
    static constexpr const char* buyBalls = cloud::BuyBalls::name;
    std::string accountId;

    void SetUp() override {
        Served::SetUp();
        BackendClient::onConnectionLost.Add(this, [](const auto&) { story.push_back("lost"); });
        BackendClient::onSessionExpired.Add(this, [] { story.push_back("expired"); });
        auto onLogin = [this](const LoginResult& login) {
            accountId = login.PlayFabId;
            EXPECT_EQ(login.SessionTicket, "");
        };
        // The login gives the account id that Balls and the push test need.
        BackendClient::Call(direct::LoginWithDeviceId{NewSecret(), true}, onLogin, nullptr);
        Wait(0.1);
        // The story is global and outlives a test, so this also drops what the test before has
        // left.
        story.clear();
    }

    // Steps of 0.02 seconds make 50 frames a second: Wait(9.9) runs 495 frames, just short of a
    // deadline of ten seconds.
    void Wait(double seconds) { Frames(int(std::lround(seconds * 50)), 0.02); }

    void Buy(Referable* owner = nullptr) {
        auto request = std::make_shared<BallsRequest>();
        request->BallId = "Ball_Marble";
        request->Count = 1;
        request->Call(owner ? owner : this,
                      [](const auto& response) { story.push_back("handler " + Told(response)); });
    }
    void AskTime() {
        BackendClient::Call(
            direct::GetTime{}, [](const auto&) { story.push_back("time"); },
            [](const BackendError& error) { story.push_back(ToText(int(error.Code))); });
    }
    int Balls() {
        int count = 0;
        server->WithAccount(accountId, [&](Account& account) { count = account.ItemCount("Ball_Marble"); });
        return count;
    }
    // Hands the story over and leaves it empty, so that one test can check several stages.
    static std::vector<std::string> TakeStory() { return std::exchange(story, {}); }
};
}  // namespace

TEST_F(Requests, SendTheirArgumentsAndAnswerInALaterFrame) {
    Buy();
    EXPECT_THAT(story, IsEmpty());
    Frames(2);
    EXPECT_THAT(story, ElementsAre("hook 0", "handler 0"));
    EXPECT_EQ(server->received.back().arguments, R"({"BallId":"Ball_Marble","Count":1})");
}

TEST_F(Requests, AreSentThreeTimesAtMostAndBookedOnce) {
    // The fault hits the first "times" sends. With 2 the third send gets through; with 3 none is
    // left and the connection counts as lost. ErrorAfter three times still books one ball, as the
    // server did the work and only its answer failed. After three script errors the hook runs too,
    // though without a response.
    struct Case {
        Fault fault;
        int times, booked;
        std::vector<std::string> story;
    } cases[] = {{Fault::ErrorBefore, 2, 1, {"hook 0", "handler 0"}},
                 {Fault::ErrorAfter, 2, 1, {"hook 0", "handler 0"}},
                 {Fault::LostAfter, 2, 1, {"hook 0", "handler 0"}},
                 {Fault::ScriptError, 2, 1, {"hook 0", "handler 0"}},
                 {Fault::LostBefore, 3, 0, {"lost", "handler none"}},
                 {Fault::ErrorAfter, 3, 1, {"lost", "handler none"}},
                 {Fault::ScriptError, 3, 0, {"lost", "hook none", "handler none"}},
                 {Fault::NoSession, 3, 0, {"lost", "expired", "handler none"}}};
    for (const Case& each : cases) {
        SCOPED_TRACE(Concat("fault ", int(each.fault), ", ", each.times, " times"));
        // The server and the account carry over from case to case, so only differences are
        // compared.
        int balls = Balls(), sends = server->Count(buyBalls);
        server->Fail(buyBalls, each.fault, each.times);
        Buy();
        // 140 frames of 0.25 seconds are 35 seconds, enough for three sends that each run into
        // their ten seconds.
        Frames(140, 0.25);
        EXPECT_EQ(TakeStory(), each.story);
        EXPECT_EQ(server->Count(buyBalls) - sends, 3);
        EXPECT_EQ(Balls() - balls, each.booked);
    }
}

TEST_F(Requests, TakeARefusalOrAnUnfittingResultAsTheAnswer) {
    server->Replace(buyBalls, R"({"Status":1})", 1);
    // An array does not fit a number, so this answer counts as no response, yet it is not asked
    // for again.
    server->Replace(buyBalls, R"({"Status":[]})", 1);
    Buy();
    Buy();
    Wait(1);
    EXPECT_THAT(story, ElementsAre("hook 1", "handler 1", "hook none", "handler none"));
    EXPECT_EQ(server->Count(buyBalls), 2);
}

TEST_F(Requests, OfflineAnswerNoneAtOnce) {
    OfflineManager::OfflineMode = true;
    Buy();
    // No frame has run: offline the handler is called within Call itself, and the hook is skipped.
    EXPECT_THAT(story, ElementsAre("handler none"));
    EXPECT_EQ(server->Count(buyBalls), 0);
}

TEST_F(Requests, OutliveTheOwnerOfTheirHandler) {
    // The temporary owner dies at the end of this statement, before the answer comes. The hook
    // belongs to the request and still runs; the handler goes with its owner.
    Buy(std::make_unique<Referable>().get());
    Wait(1);
    EXPECT_THAT(story, ElementsAre("hook 0"));
}

TEST_F(Requests, AreForgottenAtAReloadButStillLeave) {
    Buy();
    server->Fail(buyBalls, Fault::ErrorBefore);
    Buy();
    BackendClient::ForgetPending();
    Wait(11);
    EXPECT_THAT(story, IsEmpty());
    // Both have left, but the one that failed is not repeated, so a single ball is booked.
    EXPECT_EQ(server->Count(buyBalls), 2);
    EXPECT_EQ(Balls(), 1);
}

TEST_F(Requests, AHandlerMayReloadAmongAnswersOfTheSameFrame) {
    // Both answers arrive together, and the handler of the first forgets the second while the
    // client is still working through them.
    BackendClient::Call(
        direct::GetTime{}, [](const auto&) { BackendClient::ForgetPending(); }, nullptr);
    Buy();
    Wait(1);
    EXPECT_THAT(story, IsEmpty());
}

TEST_F(Requests, ASendGoesOnOverANewLineWithItsTicket) {
    // Only the first send is held up for 5 seconds. The restart after one second breaks its line,
    // and the repeated send is answered at once and booked once.
    server->Delay(buyBalls, 5, 1);
    Buy();
    Wait(1);
    server->Restart();
    Wait(0.2);
    EXPECT_THAT(story, ElementsAre("hook 0", "handler 0"));
    EXPECT_EQ(Balls(), 1);
}

TEST_F(Requests, ASendHasTenSecondsButOnlyOneWhenTheServerIsDown) {
    server->Fail(direct::GetTime::name, Fault::LostBefore);
    AskTime();
    Wait(9.9);
    // The lost send is silent at 9.9 seconds and has failed at 10.1.
    EXPECT_THAT(story, IsEmpty());
    Wait(0.2);
    EXPECT_THAT(TakeStory(), ElementsAre("1123"));

    // With the server down the same error comes between 0.9 and 1.1 seconds.
    server->Kill();
    AskTime();
    Wait(0.9);
    EXPECT_THAT(story, IsEmpty());
    Wait(0.2);
    EXPECT_THAT(TakeStory(), ElementsAre("1123"));

    // Once start-up has begun, a call is answered again instead of failing within its one second.
    BackendClient::BeginStartUp();
    AskTime();
    Wait(0.9);
    EXPECT_THAT(story, ElementsAre("time"));
}

TEST_F(Requests, ASendThatADeadLineHasSwallowedIsRepeatedOverANewOne) {
    // The client doesn't learn of the cut, so it repeats the send only when the ten seconds are
    // over: nothing at 9.9, the answer by 10.2.
    server->CutLinesUnnoticed();
    Buy();
    Wait(9.9);
    EXPECT_THAT(story, IsEmpty());
    Wait(0.3);
    EXPECT_THAT(story, ElementsAre("hook 0", "handler 0"));
    EXPECT_EQ(Balls(), 1);
}

TEST_F(Requests, AnAnswerThatCameWhileTheWindowWasHiddenIsNotLate) {
    AskTime();
    // The server answers before the next frame, and that frame then lasts 60 seconds. The waiting
    // answer has to be taken before the deadline is checked.
    server->Step();
    Frames(1, 60);
    EXPECT_THAT(story, ElementsAre("time"));
}

TEST_F(Requests, OnlyASessionThatIsOverAsksForAReload) {
    // A script error while the ticket is shown on the new line is passed over: the purchase goes
    // through without "expired".
    server->Fail(direct::ShowTicket::name, Fault::ScriptError);
    server->CutLines();
    Buy();
    Wait(1);
    EXPECT_THAT(TakeStory(), ElementsAre("hook 0", "handler 0"));

    server->CutLines();
    // 25 hours later the ticket no longer holds, and now the same cut ends the session.
    server->Skip(25 * 3600);
    Buy();
    Wait(1);
    EXPECT_THAT(story, ElementsAre("lost", "expired", "handler none"));
}

TEST_F(Requests, ADirectCallIsSentOnceAndAScriptErrorIsItsError) {
    server->Fail(direct::GetTime::name, Fault::ScriptError);
    BackendClient::Call(direct::GetTime{}, nullptr, PlayFabCalls::OnPlayFabCallbackError);
    Wait(1);
    EXPECT_THAT(TakeErrors(), ElementsAre("PlayFab error in GetTime: ServerFailed As the test wants it "));
    // Unlike a function request, which is sent up to three times after a script error, a direct
    // call hands it on after the first.
    EXPECT_EQ(server->Count(direct::GetTime::name), 1);
}

TEST_F(Requests, PushesArriveAlsoAfterTheLineWasCut) {
    BackendClient::onPush.Add(
        this, [](const std::string& name, const std::string& data) { story.push_back(name + data); });
    server->CutLines();
    // Gives the client time to come back by itself, as no request is made here that would open a
    // new line.
    Wait(4);
    server->WithAccount(accountId, [](Account& account) { account.Push("Hello", "[1]"); });
    Wait(0.1);
    EXPECT_THAT(story, ElementsAre("Hello[1]"));
}
