/*
 * Plays the windows of the scene "OldWindows" by taps. The fixture loads that scene directly, and
 * each test opens its window with one of the scene's buttons, then reads back texts and visible
 * objects.
 */
#include "devtools/old_windows/title_news_window.h"
#include "engine/scenes/scene.h"
#include "engine/ui/text.h"
#include "testing/game_driver.h"
#include "tests/engine/engine_test.h"

namespace {
class OldWindows : public EngineTest, public GameDriver {
    void SetUp() override {
        EngineTest::SetUp();
        Scenes::Load("OldWindows");
    }
};

TEST_F(OldWindows, NewsAreTextsAndRowsOfUpToFivePictures) {
    Tap("Buttons/News");
    WaitFor("News/Content");
    Find("Windows/News")
        ->Get<UIWindowTitleNews>()
        ->ParseTitleNews("Hello {a}{b} world{a}{b}{c}{d}{e}{f}{g} {x");
    // Seven pictures in a row split into 5 and 2, and the unclosed "{x" stays text. Two empty
    // texts stand before the parsed blocks.
    std::vector<std::string> blocks;
    for (Object* block : Find("News/Content")->Children())
        blocks.push_back(block->Get<Text>() ? block->Get<Text>()->GetText()
                                            : std::to_string(block->Children().size()));
    EXPECT_EQ(blocks, (std::vector<std::string>{"", "", "Hello ", "2", " world", "5", "2", " {x"}));
}

TEST_F(OldWindows, LackOfFundsLeadsToTheShopWhoseBackButtonLeavesStepByStep) {
    Tap("Buttons/Funds");
    Tap("To the shop");
    Tap("Shop/Content/Balls");
    WaitFor("Open Balls");
    // One step at a time: from the balls to the avatars, and from there out of the shop.
    Tap("Content/Back");
    WaitFor("Content/Avatars");
    Tap("Content/Back");
    EXPECT_FALSE(Sees("Windows/Shop"));
}

TEST_F(OldWindows, TheResultCountsItsPrizeAndThenOffersARematchButNoneInAnUnknownArena) {
    Tap("Buttons/Result");
    Wait(1.5);
    EXPECT_EQ(TextOf("Result/Prize/Amount"), "+100<sprite=0>");
    EXPECT_FALSE(Sees("Result/Rematch"));
    Wait(2.5);
    EXPECT_FALSE(Sees("Result/Prize"));
    Tap("Result/Rematch");
    Wait(0.5);
    // In an unknown arena the tap starts nothing, and the window stays.
    EXPECT_TRUE(Sees("Result/Rematch"));
    Tap("Result/Close");
    Tap("Buttons/Outcome");
    WaitFor("You have won");
}
}  // namespace
