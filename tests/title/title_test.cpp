/*
 * Loads the title scene without input and runs it for 180 frames, three seconds of game time,
 * checking the place of each ball after every frame and the bricks' lives at both ends.
 */
#include "engine/scenes/scene.h"
#include "engine/ui/text.h"
#include "tests/engine/engine_test.h"

class Title : public EngineTest {};

// The scene that a player sees, without a window: its balls fly, hit bricks, and never leave the walls.
TEST_F(Title, PlaysByItself) {
    ASSERT_TRUE(Scenes::Load("Title"));
    Object* ball = Scenes::FindObject("Ball1");
    Vector3 start = ball->Position();
    int lifeAtStart = 0, lifeNow = 0;
    // Adds up the numbers written on the bricks that are there now, so a brick that is gone counts
    // as nothing. A label that is no number throws and fails the test.
    auto add = [](int& life) {
        for (Object* brick : Scenes::FindObject("Bricks")->Children())
            life += std::stoi(brick->FindChild("Look/Life")->Get<Text>()->GetText());
    };
    App::Frame(0.01);
    add(lifeAtStart);
    for (int frame = 0; frame < 180; ++frame) {
        App::Frame(1.0 / 60);
        for (const char* name : {"Ball1", "Ball2", "Ball3"}) {
            Vector3 at = Scenes::FindObject(name)->Position();
            ASSERT_TRUE(std::abs(at.x) < 5.4f && at.y > -4.8f && at.y < 1.4f)
                << name << " at " << at.x << ", " << at.y;
        }
    }
    add(lifeNow);
    EXPECT_NE(ball->Position(), start);
    EXPECT_LT(lifeNow, lifeAtStart);
}
