/*
 * Checks how the aiming guide traces a shot over the board and how that trace is drawn. The ray
 * caster turns a start and a direction into straight segments that bend at walls and bricks, and
 * the guide lays dots of three sprites along them. Bricks and bounds have to stand before a cast.
 * The last test needs no match: it covers a strip of evenly spaced dots and a line between two
 * objects.
 */
#include "config/init_data.h"
#include "engine/objects/layers.h"
#include "engine/physics/physics.h"
#include "engine/scenes/resources.h"
#include "match/aiming/dot_guide_displayer.h"
#include "match/aiming/guide_ray_caster.h"
#include "match/board/bounds.h"
#include "spare/match/aiming/create_linerenderer.h"
#include "spare/match/aiming/dot_generator.h"
#include "tests/engine/content_test.h"
#include "tests/match/match_test.h"

namespace {
class AimLine : public MatchTest {
protected:
    void SetUp() override {
        MatchTest::SetUp();
        // The rays need these to bounce off: the diagonal ones below bend at x 5.2, where no brick
        // stands.
        Resources::Template("Match/Bounds")->Copy();
    }
};

TEST_F(AimLine, BendsWhereBallsBounceAndRunsOutAtTheOwnEdge) {
    AddBrick(4, 3, 10, PlayerType::Top);  // its lower side is at y 1.8
    const float root2 = std::sqrt(2.0f);
    // Straight up, the rim of the ball of radius 0.2 touches first: 1.8 + 6 - 0.2 = 7.6. The
    // segments behind the first bend share lengthAfter, so 6.8 * root2 = 9.62 leaves 2.38 of 12
    // for the third. Once mostBends is used up the next segment ignores obstacles, which is why no
    // bends give the full 20, through the brick.
    struct Case {
        Vector2 direction;
        int mostBends;
        float lengthAfter;
        std::vector<float> lengths;
    } cases[] = {
        {{0, 1}, 0, 5, {20}},
        {{0, 1}, 4, 5, {7.6f, 5}},  // back from the brick, not yet home
        {{0, 1}, 4, 9, {7.6f, 9}},  // through the own edge
        {{0, 1}, 4, 0, {0}},        // a ball that sees nothing behind a bend shows no line
        {Vector2{1, 1} / root2, 4, 12, {5.2f * root2, 6.8f * root2, 12 - 6.8f * root2}},
        {Vector2{1, 1} / root2, 1, 12, {5.2f * root2, 12}},
    };
    for (const Case& line : cases) {
        GuideRayCaster caster(0.2f, line.mostBends, MaskOf({"Default"}), line.lengthAfter, 0, match);
        const std::vector<GuideRay>& rays = caster.Cast({0, -6}, line.direction, 20);
        ASSERT_EQ(rays.size(), line.lengths.size());
        for (size_t i = 0; i < rays.size(); ++i) {
            EXPECT_NEAR(rays[i].Length, line.lengths[i], 1e-4f);
            EXPECT_EQ(rays[i].IsBreaking, i + 1 < rays.size());
        }
        // The switch is static, so a cast that left it off would change later physics queries
        // elsewhere.
        EXPECT_TRUE(Physics::reportsStartOverlaps);
    }
}

TEST_F(AimLine, IsWhiteAsFarAsTheBallSeesAndGoldenBeyond) {
    auto& config = Resources::FindAsset<InitData>("InitData")->GameConfigs;
    config.GoldenAimLength = 2;
    config.MaxBreakCount = 4;
    Object* object = Resources::Template("Match/PlayerParts")->FindChild("Pointer/Guide")->Copy();
    auto* guide = object->Get<AimingGuide>();
    guide->Initialize(1, 3, match, match->bottom);
    object->SetPosition({3, -6, 0});
    object->SetAngle(-90);  // 2.2 units to the wall

    guide->UpdateGuideline();
    auto* dots = object->Get<DotGuideDisplayer>();
    EXPECT_TRUE(dots->Dots().empty());  // it begins hidden
    guide->Show();
    guide->UpdateGuideline();
    std::map<std::string, int> count;
    for (const auto& dot : dots->Dots()) ++count[dot.sprite->name];
    // A dot every 0.45 units: 4 up to the bend, 7 that use up the 3 units behind it, and 4 more up to its
    // end.
    EXPECT_EQ(count, (std::map<std::string, int>{{"dot", 11}, {"dot_golden", 4}, {"dot_break", 1}}));
    guide->Hide();
    EXPECT_TRUE(dots->Dots().empty());
}

TEST_F(AimLine, RunsThroughNoBrickInANarrowPocket) {
    // Columns 3 and 5 have their middles at x -1.2 and 1.2. With cells 1.2 wide, that leaves -0.6
    // to 0.6 open, and the guide at y -4 stands inside.
    for (int x : {3, 5})
        for (int y = 1; y < 10; ++y) AddBrick(x, y, 10, PlayerType::Top);
    const float wall = 0.6f;  // from the middle of the board, between them
    Object* object = Resources::Template("Match/PlayerParts")->FindChild("Pointer/Guide")->Copy();
    auto* guide = object->Get<AimingGuide>();
    guide->Show();
    object->SetPosition({0, -4, 0});
    for (const BallStat& ball : Resources::FindAsset<InitData>("InitData")->BallStats.BallStats)
        for (float angle : {30.0f, 60.0f, 83.0f}) {
            guide->Initialize(ball.Size, ball.GuidelineLength, match, match->bottom);
            object->SetAngle(angle);
            guide->UpdateGuideline();
            for (const auto& dot : object->Get<DotGuideDisplayer>()->Dots())
                ASSERT_LT(std::abs(dot.place.x), wall) << ball.Id << " at " << angle;
        }
}

TEST_F(ContentTest, StripsAndLinesFollowWhatTheyShow) {
    Write("templates/Dot.json", R"({"name": "Dot"})");
    Write("templates/Strip.json", R"({"name": "Strip", "DotGenerator": {"dotCount": 3, "startPosition": 1,
        "dotSize": [0.5, 1], "gapSize": [1, 3], "dotTemplate": "template:Dot"}})");
    auto* strip = Resources::Template("Strip")->Copy()->Get<DotGenerator>();
    // The value blends size and gap: at 0.5 the gap is 2, so the third dot lies at 1 + 2 * 2 = 5.
    // The count must stay 3, or old dots would pile up with each update.
    for (auto [value, last, size] : {std::tuple(0.0f, 3.0f, 0.5f), {0.5f, 5.0f, 0.75f}, {1.0f, 7.0f, 1.0f}}) {
        strip->UpdateView(value);
        ASSERT_EQ(strip->object->Children().size(), 3u);
        EXPECT_EQ(strip->object->Children().back()->LocalPosition().y, last);
        EXPECT_EQ(strip->object->Children().back()->LocalScale().x, size);
    }

    Object* band = Object::Create("Band");
    auto* line = band->Add<LineRenderer>();
    auto* ends = band->Add<CreateLinerenderer>();
    band->SetLocalPosition({1, 0, 0});
    ends->startPos = Object::Create("Start")->Add<RectTransform>();
    ends->endPos = Object::Create("End")->Add<RectTransform>();
    ends->endPos->object->SetPosition({4, 5, 0});
    Frames(1);
    // Points are in the band's own space. It stands at x 1, so the start at 0 becomes -1 and the
    // end at 4 becomes 3.
    EXPECT_EQ(line->points, (std::vector<Vector2>{{-1, 0}, {3, 5}}));
}
}  // namespace
