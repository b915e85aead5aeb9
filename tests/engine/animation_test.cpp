/*
 * Checks how animations read from JSON drive the members of an object and call its methods, once
 * through the states of an Animator and once through the single clips of a ClipPlayer. Each test
 * writes its states to a file, loads them as an asset, wakes a chest with a lid and then steps
 * time in frames of chosen length. The pose is read straight from the objects, while method calls
 * leave their traces in a list shared by the listener and the tests.
 */
#include <gmock/gmock.h>
#include "base/register.h"
#include "engine/draw/drawable.h"
#include "engine/motion/animator.h"
#include "engine/motion/clip_player.h"
#include "engine/scenes/resources.h"
#include "tests/engine/content_test.h"

using testing::ElementsAre;
using testing::FloatNear;
using testing::HasSubstr;

namespace {
// Outlives each test, so SetUp has to empty it.
std::vector<std::string> heard;

struct ChestPicture : Drawable {
    int frame = 7;
    bool shiny = false;
    void Draw(Batch&) override {}

private:
    BOOST_DESCRIBE_CLASS(ChestPicture, (Drawable), (frame, shiny), (), ())
};

struct ChestListener : Behaviour {
    void OnSpit() { heard.push_back(object->name + " spit"); }
    // A call may start a coroutine: the part after co_await runs in a later frame, not within the
    // call.
    Routine OnOpened() {
        heard.push_back("opened");
        co_await NextFrame{};
        heard.push_back("a frame later");
    }
    // Leaves the playing state from within one of its own calls.
    void OnSkip() { Get<Animator>()->Play("Closed"); }

    // The calls in a state's JSON give methods as text, so they have to be described here to be
    // found.
    BOOST_DESCRIBE_CLASS(ChestListener, (Behaviour), (OnSpit, OnOpened, OnSkip), (), ())
};

class Animating : public ContentTest {
protected:
    Object* chest = nullptr;
    Object* lid = nullptr;
    ChestPicture* picture = nullptr;

    void SetUp() override {
        ContentTest::SetUp();
        heard.clear();
        // Asleep, so that a test can add a player and give it its animation before Wake starts it.
        chest = Object::CreateAsleep("Chest");
        lid = Object::Create("Lid", chest);
        picture = lid->Add<ChestPicture>();
        chest->Add<ChestListener>();
    }
    // Both arguments are JSON arrays pasted into the file as they are. The second holds the ways
    // that can be taken whatever the current state is.
    Animation* Read(const std::string& states, const std::string& fromAny = "[]") {
        Write("assets/Chest.json",
              R"({"Animation": {"states": )" + states + R"(, "fromAny": )" + fromAny + "}}");
        return Resources::FindAsset<Animation>("Chest");
    }
    // The animation has to be set before Wake, since waking already poses the first state.
    Animator* Animate(const char* states, const char* fromAny = "[]") {
        auto* animator = chest->Add<Animator>();
        animator->animation = Read(states, fromAny);
        chest->Wake();
        return animator;
    }
};

// A key begins with its time and value. Halfway through "Opening" the angle is 45, the frame has
// reached 2, the alpha is held at 0 by two equal keys, and a single key holds y at 3 throughout.
// The way to "Open" has no condition and is taken when the state has ended; the way back to
// "Closed" is barred while isFull is set.
constexpr const char* chestStates = R"([
    {"name": "Closed"},
    {"name": "Opening", "length": 1,
     "tracks": [{"member": "Lid:angle", "keys": [[0, 0, 0, 90], [1, 90, 90]]},
                {"member": "Lid:ChestPicture._color.a", "keys": [[0, 0], [1, 0]]},
                {"member": "Lid:ChestPicture.frame", "keys": [[0, 1], [0.5, 2]]},
                {"member": "position.y", "keys": [[0, 3]]}],
     "calls": [[0.25, "OnSpit"], [0.75, "OnOpened"]],
     "ways": [{"to": "Open"}]},
    {"name": "Open", "ways": [{"to": "Closed", "unless": "isFull", "blend": 0.5}]}])";
}  // namespace

TEST_F(Animating, MovesThroughStatesAndLetsGoOfTheirMembers) {
    chest->SetPosition({5, 1});
    Animator* chestAnimator = Animate(chestStates, R"([{"to": "Opening", "trigger": "Open"}])");
    Frames(1, 0.25);
    EXPECT_EQ(chestAnimator->State(), "Closed");
    // A state without a length counts as finished.
    EXPECT_EQ(chestAnimator->NormalizedTime(), 1);
    chestAnimator->SetFlag("isFull", true);
    chestAnimator->SetTrigger("Open");
    // The frame that takes the transition poses "Opening" at time 0; its 0.25 seconds don't count
    // for the new state. That is why the next frame of 0.5 ends at exactly 0.5.
    Frames(1, 0.25);
    EXPECT_EQ(chestAnimator->State(), "Opening");
    EXPECT_EQ(picture->Alpha(), 0);
    Frames(1, 0.5);
    EXPECT_FLOAT_EQ(chestAnimator->NormalizedTime(), 0.5f);
    EXPECT_THAT(lid->LocalAngle(), FloatNear(45, 1e-4));
    EXPECT_EQ(picture->frame, 2);
    EXPECT_EQ(chest->Position(), Vector3(5, 3));
    // Time went from 0 to 0.5, past the call at 0.25 but not the one at 0.75.
    EXPECT_THAT(heard, ElementsAre("Chest spit"));
    Frames(1, 0.5);
    EXPECT_THAT(heard, ElementsAre("Chest spit", "opened"));
    // Time 1 was reached in the frame before, so this one moves on to "Open". That state has no
    // tracks, so all members go back to the values they had before they were animated: y to 1, the
    // frame to 7, the alpha to 1.
    Frames(1, 0.5);
    EXPECT_EQ(chestAnimator->State(), "Open");
    EXPECT_EQ(chest->Position(), Vector3(5, 1));
    EXPECT_EQ(lid->LocalAngle(), 0);
    EXPECT_EQ(picture->frame, 7);
    EXPECT_EQ(picture->Alpha(), 1);
    chestAnimator->SetFlag("isFull", false);
    // The blend lasts 0.5 seconds, but State() names the target as soon as the transition has
    // begun.
    Frames(1, 0.1);
    EXPECT_EQ(chestAnimator->State(), "Closed");
}

TEST_F(Animating, BlendsFromOnePoseToTheNext) {
    Animator* animator =
        Animate(R"([{"name": "Low", "tracks": [{"member": "Lid:position.y", "keys": [[0, 2]]}]},
                                     {"name": "High", "tracks": [{"member": "Lid:position.y", "keys": [[0, 4]]}]},
                                     {"name": "None"}])",
                R"([{"to": "High", "trigger": "Up", "blend": 1},
                                     {"to": "None", "trigger": "Off", "blend": 1}])");
    EXPECT_EQ(lid->LocalPosition().y, 2) << "posed before the first frame is drawn";
    animator->SetTrigger("Up");
    animator->SetTrigger("Off");  // waits until the first transition is over
    // The first frame only begins the transition, the second brings it to 0.5 of its 1 second:
    // halfway between 2 and 4 is 3.
    Frames(2, 0.5);
    EXPECT_TRUE(animator->IsInTransitionFromAny());
    EXPECT_FLOAT_EQ(lid->LocalPosition().y, 3);
    Frames(1, 0.5);
    EXPECT_EQ(animator->State(), "High");
    EXPECT_FALSE(animator->IsInTransitionFromAny());
    EXPECT_EQ(lid->LocalPosition().y, 4);
    // The waiting trigger is taken now. "None" doesn't animate the lid, so the blend runs from 4
    // to the lid's own 0 and stands at 2 halfway.
    Frames(2, 0.5);
    EXPECT_EQ(animator->State(), "None");
    EXPECT_FLOAT_EQ(lid->LocalPosition().y, 2) << "half the way back to 0";
}

TEST_F(Animating, StartsAgainWhenSwitchedOnAndMakesNoCallsOfALeftState) {
    Animator* animator = Animate(R"([{"name": "Closed"},
        {"name": "Ring", "length": 0.5, "loops": true, "calls": [[0, "OnSpit"]],
         "tracks": [{"member": "Lid:active", "keys": [[0, 0]]}]},
        {"name": "Skip", "length": 1, "calls": [[0.1, "OnSkip"], [0.2, "OnSpit"]]}])");
    animator->Play("Ring");
    // Play poses the state at once, without waiting for a frame.
    EXPECT_FALSE(lid->IsActive());
    Frames(3, 0.5);
    // The exchange also empties the list, so that the later checks see only new calls.
    EXPECT_EQ(std::exchange(heard, {}).size(), 4u) << "at 0, 0.5, 1 and 1.5";
    // Switching only the component off and on keeps the state. Switching the object off and on
    // begins again with the first state and gives the lid its own activity back.
    animator->SetEnabled(false);
    animator->SetEnabled(true);
    EXPECT_EQ(animator->State(), "Ring");
    animator->SetTrigger("Unused");
    chest->SetActive(false);
    chest->SetActive(true);
    EXPECT_EQ(animator->State(), "Closed");
    EXPECT_TRUE(lid->IsActive());

    animator->Play("Skip");
    // One frame of 1 second passes both calls. The one at 0.1 leaves the state, so the one at 0.2
    // must not be made any more.
    Frames(2, 1);
    EXPECT_EQ(animator->State(), "Closed");
    EXPECT_THAT(heard, ElementsAre());
    animator->Play("Ring");
    // The call at time 0 belongs to the first frame after Play, so stopping before that frame
    // leaves it unmade. The pose set by Play remains.
    animator->Stop();
    Frames(2, 1);
    EXPECT_THAT(heard, ElementsAre());
    EXPECT_FALSE(lid->IsActive()) << "stopped as it was";
}

TEST_F(Animating, TellsWhatIsWrongWithAFile) {
    Animate(R"([{"name": "A", "ways": [{"to": "B"}], "calls": [[0, "OnNothing"]], "tracks": [
        {"member": "Lit:angle"}, {"member": "Lid:ChestPicture.colour"}, {"member": "Lid:scale.w"}]}])");
    Frames(1);
    // The errors come in this order: "B" is no state, "Lit" no child, "colour" and "w" no members.
    // The missing method is told last, when its call at 0 falls due in the frame.
    EXPECT_THAT(
        TakeErrors(),
        ElementsAre(HasSubstr("assets/Chest.json"), HasSubstr("Lit:angle to animate on Chest"),
                    HasSubstr("ChestPicture.colour"), HasSubstr("scale.w"), HasSubstr("calls OnNothing")));
}

TEST_F(Animating, PlaysSingleClips) {
    auto* player = chest->Add<ClipPlayer>();
    player->clips = Read(R"([{"name": "Show", "tracks": [{"member": "scale", "keys": [[0, 0], [1, 1]]}]},
                             {"name": "Hide", "tracks": [{"member": "scale", "keys": [[0, 1], [0.5, 0]]}]}])");
    // Waking starts the first clip, which is also the one Length() means when no name is given.
    chest->Wake();
    EXPECT_TRUE(player->IsPlaying());
    EXPECT_EQ(chest->LocalScale().x, 0);
    EXPECT_EQ(player->Length(), 1);
    EXPECT_EQ(player->Length("Hide"), 0.5f);
    Frames(1, 0.5);
    EXPECT_TRUE(player->IsPlaying());
    EXPECT_FLOAT_EQ(chest->LocalScale().x, 0.5f);
    // Playing the clip that already plays doesn't restart it; only Rewind goes back to its
    // beginning.
    player->Play("Show");  // goes on
    EXPECT_FLOAT_EQ(chest->LocalScale().x, 0.5f);
    player->Rewind();
    EXPECT_EQ(chest->LocalScale().x, 0);
    Frames(2, 0.5);
    EXPECT_FALSE(player->IsPlaying());
    EXPECT_EQ(chest->LocalScale().x, 1) << "keeps its last pose";
    player->Play("Hide");
    EXPECT_TRUE(player->IsPlaying());
    player->Stop();
    EXPECT_FALSE(player->IsPlaying());
    // "Hide" would have reached 0 after these 0.5 seconds. The scale stays at the 1 with which
    // that clip begins, since Stop has ended it.
    Frames(1, 0.5);
    EXPECT_EQ(chest->LocalScale().x, 1);
}

REGISTER(ChestPicture);
REGISTER(ChestListener);
