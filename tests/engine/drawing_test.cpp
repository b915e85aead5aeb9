/*
 * Checks what the drawing components hand to a Batch, by reading its vertices and runs instead of
 * any pixels. Witness drawables only note their names, which shows the order that DrawOrder gives
 * them. The other tests call Draw on sprites, lines and particles directly, after Begin has given
 * the batch a view. The expected positions rest on 100 sprite pixels to a unit and a view that
 * reaches 5.4 units to each side and 9.6 up and down.
 */
#include <gmock/gmock.h>
#include "engine/draw/batch.h"
#include "engine/draw/camera.h"
#include "engine/draw/draw_order.h"
#include "engine/draw/line_renderer.h"
#include "engine/draw/material.h"
#include "engine/draw/particles.h"
#include "engine/draw/sorting_group.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/objects/layers.h"
#include "tests/engine/engine_test.h"

using testing::ElementsAre;

namespace {
// Shared by every Witness and emptied at the start of each Pictures::Draw.
std::vector<std::string> drawn;

// Puts no vertices into the batch; its only trace is the name of its object, in the order of the
// calls.
struct Witness : Drawable {
    void Draw(Batch&) override { drawn.push_back(object->name); }
};

Sprite Picture(Vector2 size) {
    Sprite sprite;
    sprite.size = size;
    return sprite;
}

class Pictures : public EngineTest {
protected:
    static Witness* Add(const char* name, int order = 0, Object* parent = nullptr) {
        auto* witness = Object::Create(name, parent)->Add<Witness>();
        witness->order = order;
        return witness;
    }
    // Runs a whole pass: DrawOrder::Update comes before DrawOrder::Draw, so that changes made
    // since the last call count. Returns a copy of the names, which the next pass doesn't touch.
    std::vector<std::string> Draw(LayerMask layers = everyLayer) {
        drawn.clear();
        Batch batch;
        View view;
        view.layers = layers;
        batch.Begin(view);
        DrawOrder::Update();
        DrawOrder::Draw(batch);
        return drawn;
    }
};
}  // namespace

TEST_F(Pictures, AreDrawnByLayerThenOrderThenPlaceInTheHierarchy) {
    Witness* effect = Add("effect", -5);
    effect->sortingLayer = SortingLayer::Effects;
    Witness* parent = Add("parent");
    Witness* front = Add("front", 1);
    Add("later");
    Add("child", 0, parent->object);
    // The sorting layer outweighs the order, so "effect" comes last despite its -5. "child" was
    // created after "later" but follows its parent, as the place in the hierarchy decides between
    // equal orders.
    EXPECT_THAT(Draw(), ElementsAre("parent", "child", "later", "front", "effect"));
    front->order = -1;
    effect->sortingLayer = SortingLayer::Background;
    // There are only four siblings, so an index of 10 means the last place. The child moves along
    // with its parent.
    parent->object->SetSiblingIndex(10);
    EXPECT_THAT(Draw(), ElementsAre("effect", "front", "later", "parent", "child"));
    parent->object->SetActive(false);
    // The object's layer is what a view's mask selects by; it is separate from the sortingLayer
    // that decides the order. The inactive parent hides its child under either mask.
    effect->object->layer = LayerByName("UI");
    EXPECT_THAT(Draw(~MaskOf({"UI"})), ElementsAre("front", "later"));
    EXPECT_THAT(Draw(MaskOf({"UI"})), ElementsAre("effect"));
}

TEST_F(Pictures, OfASortingGroupStayTogether) {
    Witness* brick = Add("brick", 1);
    Witness* crown = Add("crown", 7, brick->object);
    Add("ball", 3);
    EXPECT_THAT(Draw(), ElementsAre("brick", "ball", "crown"));
    auto* group = brick->object->Add<SortingGroup>();
    // The crown's order of 7 now counts only inside the group, and the ball's 3 is compared with
    // the group's own order.
    EXPECT_THAT(Draw(), ElementsAre("brick", "crown", "ball"));
    group->sortingLayer = SortingLayer::Effects;
    auto* inner = crown->object->Add<SortingGroup>();
    Add("jewel", -3, crown->object);
    inner->order = -1;
    // The outer group now lies in a later layer than the ball. Inside it the inner group's -1 goes
    // before the brick's 1, and within the inner group the jewel's -3 goes before the crown's 7.
    EXPECT_THAT(Draw(), ElementsAre("ball", "jewel", "crown", "brick"));
    Object::Destroy(inner);
    Object::Destroy(group);
    // Destroy takes effect with the frame. After it all four are sorted by their own orders again:
    // -3, 1, 3, 7.
    App::Frame(0.01);
    EXPECT_THAT(Draw(), ElementsAre("jewel", "brick", "ball", "crown"));
}

TEST_F(Pictures, AreCutAwayOutsideTheView) {
    Sprite sprite = Picture({100, 200});
    // The pivot is in the middle of the left edge, so flipping or turning moves the picture to
    // another side of its position.
    sprite.pivot = {0, 0.5f};
    auto* picture = Object::Create("Picture")->Add<SpriteRenderer>();
    picture->sprite = &sprite;
    Batch batch;
    // The picture is 1 by 2 units. At x = -5.6 it reaches to -4.6 and is seen, but flipped it lies
    // between -6.6 and -5.6, beyond the edge at -5.4. At y = 10.5 it reaches down to 9.5, but
    // turned by 90 degrees it only goes up from there. At x = 5.4 it merely touches the edge,
    // which doesn't count.
    struct Case {
        Vector2 at;
        bool flip;
        float angle;
        size_t quads;
    } cases[] = {{{0, 0}, false, 0, 1},     {{-5.6f, 0}, false, 0, 1}, {{-5.6f, 0}, true, 0, 0},
                 {{-6.6f, 0}, false, 0, 0}, {{0, 10.5f}, false, 0, 1}, {{0, 10.5f}, false, 90, 0},
                 {{5.4f, 0}, false, 0, 0}};
    for (const Case& c : cases) {
        picture->object->SetPosition(c.at);
        picture->object->SetAngle(c.angle);
        picture->flipX = c.flip;
        batch.Begin({});
        picture->Draw(batch);
        EXPECT_EQ(batch.Vertices().size(), c.quads * 4) << c.at.x << ", " << c.at.y << ", " << c.angle;
    }
}

TEST_F(Pictures, KeepTheirBordersWhenSliced) {
    Sprite sprite = Picture({100, 100});
    sprite.source = {0.5f, 0, 0.5f, 1};
    // In pixels: left, bottom, right, top.
    sprite.border = {20, 10, 30, 40};
    auto* picture = Object::Create("Picture")->Add<SpriteRenderer>();
    picture->sprite = &sprite;
    picture->size = {4, 2};
    Batch batch;
    batch.Begin({});
    picture->Draw(batch);
    ASSERT_EQ(batch.Vertices().size(), 9u * 4);
    const Batch::Vertex& inner = batch.Vertices()[4 * 4];  // the middle's lower left corner
    // The left edge is at -2 and its border is 0.2 wide; the lower edge is at -1 with a border of
    // 0.1.
    EXPECT_FLOAT_EQ(inner.position.x, -1.8f);
    EXPECT_FLOAT_EQ(inner.position.y, -0.9f);
    // The sprite owns the right half of the texture, so 20 of its 100 pixels are 0.5 + 0.2 * 0.5.
    // The vertical coordinate runs downwards, which puts 10 pixels above the bottom at 0.9.
    EXPECT_FLOAT_EQ(inner.source.x, 0.6f);
    EXPECT_FLOAT_EQ(inner.source.y, 0.9f);

    picture->size = {0.25f, 2};  // too narrow for them
    batch.Begin({});
    picture->Draw(batch);
    // Borders of 0.2 and 0.3 don't fit into 0.25 and shrink by half to 0.1 and 0.15. The middle
    // has no width left, at -0.125 + 0.1.
    for (int corner : {0, 1}) EXPECT_NEAR(batch.Vertices()[size_t(16 + corner)].position.x, -0.025f, 1e-6);
}

TEST_F(Pictures, OfOneTextureShareABatchEvenWithAdditiveLight) {
    Material glow;
    glow.blend = BlendMode::Add;
    Sprite sprite = Picture({100, 100});
    Batch batch;
    batch.Begin({});
    for (const Material* material : {(const Material*)nullptr, (const Material*)&glow})
        batch.AddSprite(sprite, Matrix(), {0, 0, 1, 1}, {1, 0.5f, 0, 0.5f}, material);
    // Colors are multiplied by their alpha beforehand, so one blend state serves both: the
    // additive sprite keeps its color but has an alpha of 0, which leaves what is behind it
    // undimmed.
    EXPECT_EQ(batch.Runs().size(), 1u);
    EXPECT_EQ(batch.Vertices()[0].color, (Pixel{128, 64, 0, 128}));
    EXPECT_EQ(batch.Vertices()[4].color, (Pixel{128, 64, 0, 0}));
}

TEST_F(Pictures, AreWhereTheCameraPutsThem) {
    auto* camera = Object::Create("Camera")->Add<Camera>();
    camera->object->tag = "MainCamera";
    camera->object->SetPosition({1, 2});
    EXPECT_EQ(Camera::Main(), camera);
    // Screen points are in pixels from the lower left of 1080 by 1920. In the last case the
    // viewport is only 960 pixels high but still shows 9.6 units up and down, so its half width
    // grows to 9.6 * 1080 / 960 = 10.8, and its upper left corner is at (1 - 10.8, 2 + 9.6).
    struct Case {
        float angle;
        Rect viewport;
        Vector2 screen, world;
    } cases[] = {
        {0, {0, 0, 1, 1}, {540, 960}, {1, 2}},
        {0, {0, 0, 1, 1}, {1080, 0}, {6.4f, -7.6f}},
        {180, {0, 0, 1, 1}, {1080, 0}, {-4.4f, 11.6f}},
        {0, {0, 0.25f, 1, 0.5f}, {0, 1440}, {-9.8f, 11.6f}},
    };
    for (const Case& c : cases) {
        camera->object->SetAngle(c.angle);
        camera->viewport = c.viewport;
        Vector2 world = camera->ScreenToWorld(c.screen), screen = camera->WorldToScreen(c.world);
        EXPECT_LT((world - c.world).Length(), 1e-4) << world.x << ", " << world.y;
        EXPECT_LT((screen - c.screen).Length(), 1e-2) << screen.x << ", " << screen.y;
    }
    camera->object->SetActive(false);
    EXPECT_EQ(Camera::Main(), nullptr);
}

TEST_F(Pictures, AreFoundByTheirPaths) {
    const Sprite* brick = Sprite::Find("brick/blue");
    ASSERT_TRUE(brick);
    EXPECT_EQ(brick->folder + "+" + brick->name, "brick+blue");
    EXPECT_GT(brick->size.x, 100);
    EXPECT_EQ(Sprite::Find("brick/bluu"), nullptr);
    EXPECT_TRUE(Sprite::StandIn());
}

TEST_F(Pictures, OfLinesKeepTheirWidthAroundCorners) {
    auto* line = Object::Create("Line")->Add<LineRenderer>();
    Batch batch;
    auto draw = [&](std::vector<Vector2> points) {
        line->points = std::move(points);
        batch.Begin({});
        line->Draw(batch);
        return batch.Vertices();
    };
    EXPECT_EQ(draw({{1, 1}}).size(), 0u);
    // Points that coincide give no direction to draw along, so they count as one.
    EXPECT_EQ(draw({{1, 1}, {1, 1}, {1, 1}}).size(), 0u);
    line->width = 0.4f;
    // Half the width, plus one pixel of the view.
    float reach = 0.2f + batch.GetView().pixel;
    // A right angle, a hairpin, and one that is shorter than it is wide.
    for (Vector2 end : {Vector2{3, 3}, Vector2{0, 0.01f}, Vector2{2.9f, 0.1f}})
        for (const Batch::Vertex& vertex : draw({{0, 0}, {3, 0}, end})) {
            auto distanceTo = [&](Vector2 a, Vector2 b) {
                // The nearest point of the segment, as a share of its length. The clamp keeps it
                // between the ends, so a corner that sticks out too far is measured from the end
                // itself.
                float along =
                    std::clamp(Dot(vertex.position - a, b - a) / (b - a).SquaredLength(), 0.0f, 1.0f);
                return (vertex.position - Lerp(a, b, along)).Length();
            };
            EXPECT_LT(std::min(distanceTo({0, 0}, {3, 0}), distanceTo({3, 0}, end)), reach * 1.05f)
                << vertex.position.x << ", " << vertex.position.y;
        }
}

TEST_F(Pictures, OfParticlesFlyFallAndEnd) {
    // Asleep until its fields are set, so that the burst on waking already uses them.
    Object* object = Object::CreateAsleep("Burst");
    auto* system = object->Add<ParticleSystem>();
    Sprite sprite = Picture({100, 100});
    system->sprite = &sprite;
    system->burst = 10;
    system->rate = 100;
    system->duration = 0.5f;
    system->lifetime = {1, 1};
    system->speed = {0, 0};
    system->gravity = 2;
    object->SetPosition({0, 3});
    object->Wake();
    auto count = [&] {
        Batch batch;
        batch.Begin({});
        system->Draw(batch);
        return batch.Vertices().size() / 4;
    };
    EXPECT_EQ(count(), 10u);
    object->SetPosition({5, 5});  // leaves them behind
    Frames(25, 0.02);
    // Half a second at a rate of 100 adds 50 to the burst of 10.
    EXPECT_NEAR(double(count()), 60, 2);
    Batch batch;
    batch.Begin({});
    system->Draw(batch);
    EXPECT_NEAR(batch.Vertices()[0].position.x, 0, 0.2);
    // Half of gravity times the time squared: 0.5 * 2 * 0.5 * 0.5 = 0.25 below the height where
    // the burst began.
    EXPECT_NEAR(batch.Vertices()[0].position.y, 3 - 0.25, 0.2);
    Frames(30, 0.02);
    EXPECT_NEAR(double(count()), 45, 3) << "it no longer plays, and the burst has ended";
    EXPECT_TRUE(system->IsAlive());
    Frames(30, 0.02);
    // After 1.7 seconds even the particles released at 0.5 have outlived their one second.
    EXPECT_FALSE(system->IsAlive());

    system->loops = true;
    system->Play();
    Frames(60, 0.02);
    system->Stop();
    // Stop only ends the release of new particles; those in flight live on until Clear removes
    // them.
    EXPECT_TRUE(system->IsAlive());
    system->Clear();
    EXPECT_FALSE(system->IsAlive());
}
