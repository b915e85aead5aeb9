/*
 * Takes objects made from a template file, returns them and takes them again, checking which
 * object comes back, in what state and after which hooks. The fixture writes the template and two
 * scenes before the base SetUp runs, and PoolBullet adds the name of a hook to a shared list that
 * the first test compares as a whole. Later tests return an object whose tween still has a
 * completion to run, return one after a delay, and unload the scene that holds the objects.
 */
#include "engine/motion/pool.h"
#include <gmock/gmock.h>
#include "base/register.h"
#include "engine/motion/tween.h"
#include "engine/scenes/scene.h"
#include "tests/engine/content_test.h"

using testing::ElementsAre;

namespace {
std::vector<std::string> calls;

struct PoolBullet : Behaviour, IPooled {
    void Awake() override { calls.push_back("Awake"); }
    void OnTaken() override { calls.push_back("OnTaken"); }
    void OnReturned() override { calls.push_back("OnReturned"); }

    BOOST_DESCRIBE_CLASS(PoolBullet, (Behaviour), (), (), ())
};

class Pools : public ContentTest {
protected:
    void SetUp() override {
        Write("templates/Pool/Bullet.json",
              R"({"name": "Bullet", "scale": 0.5, "PoolBullet": {}, "children": [{"name": "Tail"}]})");
        Write("scenes/Match.json", R"([{"name": "Board", "at": [1, 1]}])");
        Write("scenes/Menu.json", "[]");
        ContentTest::SetUp();
        // The list outlives a test, so it is emptied before the test's own calls are recorded.
        calls.clear();
    }
};
}  // namespace

TEST_F(Pools, ReuseWhatWasReturned) {
    Object* bullet = Pool::Take("Bullet", {1, 2}, 90);
    bullet->SetLocalScale({3, 3, 3});
    bullet->SetLocalAngle(10);
    Tween old = MoveTo(bullet, {9, 9}, 1);
    EXPECT_FALSE(Pool::IsInPool(bullet));
    Pool::Return(bullet);
    Pool::Return(bullet);
    EXPECT_TRUE(Pool::IsInPool(bullet));
    EXPECT_FALSE(bullet->IsActive());

    EXPECT_EQ(Pool::Take("Bullet", {4, 5}, 45), bullet);
    EXPECT_TRUE(bullet->IsActive());
    EXPECT_TRUE(old.IsDone());
    EXPECT_EQ(bullet->Position(), Vector3(4, 5));
    EXPECT_EQ(bullet->Angle(), 45);
    // The scale was 3 when the bullet went back; the reused one has the template's 0.5 again.
    EXPECT_EQ(bullet->LocalScale(), Vector3(0.5f, 0.5f, 0.5f));
    EXPECT_NE(Pool::Take("Bullet"), bullet) << "returned twice, but there is only one";
    // The second Awake belongs to the new object made when the pool was empty. The reused bullet
    // gets OnTaken again but no second Awake, and returning it twice gave one OnReturned.
    EXPECT_THAT(calls, ElementsAre("Awake", "OnTaken", "OnReturned", "OnTaken", "Awake", "OnTaken"));
    EXPECT_EQ(Pool::Take("Nothing"), nullptr);
}

TEST_F(Pools, HoldBackWhatStillOwesACompletion) {
    int hits = 0;
    Object* bullet = Pool::Take("Bullet");
    // The tween runs on a child, so checking the returned object alone would not find the pending
    // completion.
    ScaleTo(bullet->FindChild("Tail"), {0, 0, 0}, 0.1f).OnDone([&] { ++hits; });
    Pool::Return(bullet);
    Object* other = Pool::Take("Bullet");
    EXPECT_NE(other, bullet);
    Frames(1, 0.1);
    EXPECT_EQ(hits, 1);
    EXPECT_EQ(Pool::Take("Bullet"), bullet);
}

TEST_F(Pools, TakeThingsBackAfterADelay) {
    Object* bullet = Pool::Take("Bullet");
    Pool::Return(bullet, 0.2f);
    Frames(1, 0.1);
    EXPECT_FALSE(Pool::IsInPool(bullet));
    // This return comes 0.1 s before the delayed one is due, and the bullet is taken anew at once.
    // The two frames below then pass the old deadline of 0.2 s.
    Pool::Return(bullet);
    EXPECT_EQ(Pool::Take("Bullet"), bullet);
    Frames(2, 0.1);
    EXPECT_FALSE(Pool::IsInPool(bullet)) << "the delayed return belonged to the earlier use";
    Pool::Return(bullet, 0.1f);
    Frames(1, 0.1);
    EXPECT_TRUE(Pool::IsInPool(bullet));
}

TEST_F(Pools, LeaveNothingBehindWhenTheirSceneGoes) {
    Scenes::Load("Menu");
    Object* returned = Pool::Take("Bullet");
    Pool::Return(returned);
    Scenes::Load("Match");
    Object* reused = Pool::Take("Bullet", {2, 2});
    EXPECT_EQ(reused, returned);
    EXPECT_EQ(reused->GetScene(), Scenes::Find("Match"));
    // Both objects go with their scene. A Ref tests false then, where a plain pointer would
    // dangle.
    Ref<Object> onBoard = Pool::Take("Bullet", {2, 2}), inPool = Pool::Take("Bullet");
    Object* board = Scenes::FindObject("Board");
    onBoard->SetParent(board);
    // Board stands at 1, 1, so the unchanged position shows that SetParent keeps the place in the
    // world.
    EXPECT_EQ(onBoard->Position(), Vector3(2, 2));
    Pool::Return(inPool);
    Scenes::Unload("Match");
    Frames(1);
    EXPECT_FALSE(onBoard);
    EXPECT_FALSE(inPool);
    EXPECT_EQ(Pool::Take("Bullet")->GetScene(), Scenes::Find("Menu"));
}

REGISTER(PoolBullet);
