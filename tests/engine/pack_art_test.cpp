/*
 * Runs the real pack_art tool through the shell on small drawings and checks which of them it
 * draws anew. Draw writes a drawing, Pack builds a target and returns the tool's words, and the
 * builds share one cache folder.
 */
#include <gmock/gmock.h>
#include "tests/engine/content_test.h"

using testing::HasSubstr;

namespace {
class PackArt : public ContentTest {
protected:
    // The color goes in unescaped, which lets the test break a file with a lone quote.
    void Draw(const std::string& name, const std::string& color) {
        Write("drawings/" + name + ".svg", R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 9 9">)"
                                           R"(<rect width="9" height="9" fill=")" +
                                               color + R"("/></svg>)");
    }
    // What the tool says.
    std::string Pack(const std::string& target) {
        // Running inside the content folder keeps the paths in the messages relative.
        std::string command = Concat("cd '", Content(), "' && '", BesideProgram("tools/pack_art"),
                                     "' drawings ", target, " cache >said 2>&1");
        bool succeeded = std::system(command.c_str()) == 0;
        return (succeeded ? "" : "failed: ") + ReadFile(Content() + "/said");
    }
};
}  // namespace

TEST_F(PackArt, DrawsOnlyWhatNoBuildHasDrawnBefore) {
    Draw("apple", "red");
    Draw("leaf", "green");
    EXPECT_EQ(Pack("mine"), "2 of 2 pictures drawn\n");
    Draw("apple", "yellow");
    EXPECT_EQ(Pack("mine"), "1 of 2 pictures drawn\n");
    EXPECT_EQ(Pack("yours"), "0 of 2 pictures drawn\n");
    EXPECT_EQ(ReadFile(Content() + "/yours/sprites.json"), ReadFile(Content() + "/mine/sprites.json"));
    // The red apple's picture must not linger beside the yellow one.
    for (const char* pictures : {"/mine/pictures", "/yours/pictures"})
        EXPECT_EQ(std::distance(std::filesystem::directory_iterator(Content() + pictures), {}), 2);

    Draw("broken", "\"");
    EXPECT_THAT(Pack("mine"), HasSubstr("failed: drawings/broken.svg"));
}
