/*
 * Feeds Options::Parse with command lines made from plain words, and checks the values it reads
 * and the exact message of each refusal.
 */
#include <gmock/gmock.h>
#include "options.h"

namespace {
// The words are taken by value because Parse gets pointers into their characters, which must stay
// alive and writable during the call.
Options Parse(std::vector<std::string> words) {
    // The first place belongs to the program's name, so three words make a count of four.
    std::vector<char*> arguments{nullptr};
    for (std::string& word : words) arguments.push_back(word.data());
    return Options::Parse(int(arguments.size()), arguments.data());
}
}  // namespace

TEST(CommandLine, MixesSwitchesAndValues) {
    Options options = Parse({"--verbose", "--size", "300x500"});
    EXPECT_TRUE(options.verbose);
    EXPECT_EQ(options.app.height, 500);
}

TEST(CommandLine, BringsTheDevelopersToolsOnlyOnRequest) {
    EXPECT_FALSE(Parse({}).showsDevTools);
    EXPECT_TRUE(Parse({"--dev"}).showsDevTools);
    // Editing a level brings the tools along without --dev.
    EXPECT_TRUE(Parse({"--edit", "Level1"}).showsDevTools);
}

TEST(CommandLine, SaysWhichOptionIsWrong) {
    // Besides unknown options and missing values, these cover values of the wrong form, such as a
    // width of 0 or a level name that leaves its folder, and an option that depends on another.
    struct Case {
        std::vector<std::string> words;
        const char* told;
    } cases[] = {{{"--verbose", "--loud"}, "There is no option --loud"},
                 {{"--data"}, "--data needs a value"},
                 {{"--size", "0x5"}, "--size can't be 0x5"},
                 {{"--language", "xx"}, "--language can't be xx"},
                 {{"--edit", "../Main"}, "--edit can't be ../Main"},
                 {{"--import", "old.txt"}, "--import needs --edit"},
                 {{"--avatars", "kovemi"}, "--avatars can't be kovemi"},
                 {{"--avatars", "kovemi,orvex:x"}, "--avatars can't be kovemi,orvex:x"},
                 {{"--avatars", "kovemi:0,orvex"}, "--avatars can't be kovemi:0,orvex"},
                 {{"--after", "soon"}, "--after can't be soon"}};
    for (const Case& wrong : cases)
        EXPECT_THAT([&] { Parse(wrong.words); }, testing::ThrowsMessage<std::invalid_argument>(wrong.told));
}
