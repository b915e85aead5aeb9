/*
 * Checks how title news get from the server into the game and how long a welcome message goes on
 * being shown. The news tests prepare the server's answer before the launch and then let Fetched()
 * wait for the manager's event, so they look at the list only once it has been filled. The welcome
 * tests need no server: they pass messages to the Welcome functions and ask after each step
 * whether the message would still appear.
 */
#include "config/time_manager.h"
#include "protocol/config/message_records.h"
#include "protocol/functions/title.h"
#include "services/news/title_news.h"
#include "spare/services/news/welcome_message.h"
#include "tests/start/start_test.h"

class News : public StartTest {
protected:
    // Waits for the event and not for a list with entries, so it can also return an empty list.
    // The listener is local, so it must outlive the wait but is gone when the call returns.
    static const std::vector<TitleNews>& Fetched() {
        Referable listener;
        bool isThere = false;
        TitleNewsManager::Instance()->onTitleNewsInitialized.Add(&listener, [&] { isThere = true; });
        WaitUntil([&] { return isThere; });
        return TitleNewsManager::Instance()->TitleNewsList;
    }
};

TEST_F(News, AreAskedForUntilTheyCome) {
    server->Fail("GetTitleNews", Fault::ErrorBefore, 4);
    Launch();
    EXPECT_THAT(Fetched(), Not(IsEmpty()));
    EXPECT_EQ(TakeErrors().size(), 4u);
    TitleNewsManager::Instance()->OnGameInitialized();
    Wait(0.2);
    // Four failed requests and the one that succeeded make five; starting the manager again asks
    // for nothing more.
    EXPECT_EQ(server->Count("GetTitleNews"), 5);
}

TEST_F(News, ThatAreBrokenOrForLaterVersionsAreLeftOut) {
    DateTime written(2020, 5, 1, 12, 0, 0, DateKind::Utc);
    direct::GetTitleNews::Response answer;
    // Of these seven bodies three stay. The newer 99.0.0, the text that is no JSON, the one
    // without a version and the one with a letter in its version drop out, while a bare "7" is
    // accepted.
    for (const char* body : {R"({"Version":"99.0.0"})", "{broken", R"({"Version":"0.1.0"})", "{}",
                             R"({"Version":"0.x.0"})", R"({"Version":"0.0.9"})", R"({"Version":"7"})"})
        answer.News.push_back({"Title", written, body});
    server->Replace("GetTitleNews", ToJson(answer));
    Launch();
    std::vector<std::string> kept;
    for (const TitleNews& news : Fetched()) {
        kept.push_back(*news.Version);
        EXPECT_EQ(news.TimeStamp, written);
    }
    EXPECT_THAT(kept, ElementsAre("0.1.0", "0.0.9", "7"));
    DateTime read = TitleNewsManager::LastTimeRead();
    EXPECT_NEAR((TimeManager::UtcNow() - read).TotalSeconds(), 0, 0.1);

    // The same news arrive again, so the time of reading must stay exactly what the first run
    // stored.
    Relaunch();
    Fetched();
    EXPECT_EQ(TitleNewsManager::LastTimeRead(), read) << "nothing is new";
}

class WelcomeMessages : public EngineTest {};

TEST_F(WelcomeMessages, AreShownAsOftenAsTheirKindSays) {
    using enum WelcomeMessage::MessageType;
    struct Case {
        WelcomeMessage::MessageType type;
        bool showOnce, again, inTheNextRun;
    } cases[] = {
        {Message, false, true, true}, {Message, true, false, false}, {Maintanance, true, false, true}};
    for (auto [type, showOnce, again, inTheNextRun] : cases) {
        WelcomeMessage fetched;
        fetched.type = type;
        fetched.showOnce = showOnce;
        // Gives each case a text of its own, so that no two messages are alike.
        fetched.text = Concat(int(type), showOnce);
        // The copy is the one that gets displayed. The untouched original plays the same message
        // fetched anew in the next run, so its answer can depend only on what was stored outside
        // it.
        WelcomeMessage message = fetched;
        EXPECT_TRUE(Welcome::ShouldBeShown(message));
        Welcome::GetTextToDisplay(message);
        EXPECT_EQ(Welcome::ShouldBeShown(message), again) << message.text;
        EXPECT_EQ(Welcome::ShouldBeShown(fetched), inTheNextRun) << message.text;
    }
}

TEST_F(WelcomeMessages, RotateTheirTextsAndEndWithTheirLink) {
    WelcomeMessage message;
    message.type = WelcomeMessage::MessageType::Link;
    message.link = "nowhere";
    message.text = "T";
    message.rotationTexts = {"a", "b", "c"};
    std::string shown;
    for (int i = 0; i < 5; ++i) shown += Welcome::GetTextToDisplay(message);
    // The main text comes first, then the rotation in a circle: T, a, b, c and a again. Showing it
    // that often does not use it up; opening the link does, even though the link fails.
    EXPECT_EQ(shown, "Tabca");
    EXPECT_TRUE(Welcome::ShouldBeShown(message));
    Welcome::OpenLink(message);
    EXPECT_FALSE(Welcome::ShouldBeShown(message));
    EXPECT_EQ(TakeErrors().size(), 1u) << "no browser takes that address";
}
