/*
 * Draws images, meshes and texts from a test canvas into a batch and checks the quads, colours and
 * clippings that come out. Draw lays out the canvas, updates the draw order and fills the shared
 * batch. Extent draws too and then measures the vertices in canvas units. A test changes a member
 * and draws again, without redoing the layout by hand. Text tests also ask the text itself for its
 * preferred size, its links or its shortened form.
 */
#include <gmock/gmock.h>
#include "engine/draw/batch.h"
#include "engine/draw/draw_order.h"
#include "engine/draw/font.h"
#include "engine/draw/mesh.h"
#include "engine/scenes/resources.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/mask.h"
#include "engine/ui/text.h"
#include "tests/engine/ui_test.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {
class Graphics : public UiTest {
protected:
    // Holds the latest drawing. Draw fills it, and the tests read its vertices and clippings
    // afterwards.
    Batch batch;

    static Image* AddImage(const char* name, Object* parent, const Sprite* sprite, Vector2 size) {
        auto* image = Add(name, parent, size)->Add<Image>();
        image->sprite = sprite;
        return image;
    }
    // The order matters: layout settles the rects, the draw order is brought up to date, and only
    // then is the batch filled. Four vertices make a quad, hence the division.
    size_t Draw() {
        Canvas::LayOutNow();
        DrawOrder::Update();
        batch.Begin(camera->GetView());
        DrawOrder::Draw(batch);
        return batch.Vertices().size() / 4;
    }
    // All that is drawn, in canvas units from the middle of the screen.
    Rect Extent() {
        Draw();
        // The bounds start inside out, so that the first vertex replaces both. With nothing drawn
        // they stay that way and the result means nothing, so check the number of quads first.
        Vector2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
        for (const Batch::Vertex& vertex : batch.Vertices()) {
            low = {std::min(low.x, vertex.position.x), std::min(low.y, vertex.position.y)};
            high = {std::max(high.x, vertex.position.x), std::max(high.y, vertex.position.y)};
        }
        // A canvas unit is 0.01 world units on this screen. World times 1000, rounded, over 10
        // gives units to one decimal place: 1.5 becomes 150.
        auto units = [](float world) { return std::round(world * 1000) / 10; };
        return {units(low.x), units(low.y), units(high.x - low.x), units(high.y - low.y)};
    }
    static Sprite Picture(Vector2 size, float border) {
        Sprite sprite;
        sprite.size = size;
        sprite.source = {0, 0, 1, 1};
        sprite.border = {border, border, border, border};
        return sprite;
    }
};
}  // namespace

TEST_F(Graphics, ImagesFillTheirRect) {
    Sprite plain = Picture({100, 50}, 0), framed = Picture({60, 60}, 20);
    Image* image = AddImage("image", canvas, &plain, {200, 200});
    // Each case changes the same image and keeps what the earlier ones set, so their order
    // matters. "From the right" still has the sliced sprite and the 0.6 of the bar before it: 200
    // * 0.6 = 120 wide, from 100 - 120 = -20.
    struct Case {
        const char* what;
        std::function<void()> change;
        size_t quads;
        Rect extent;
    } cases[] = {
        {"plain", [] {}, 1, {-100, -100, 200, 200}},
        {"aspect", [&] { image->preserveAspect = true; }, 1, {-100, -50, 200, 100}},
        {"sliced",
         [&] { image->preserveAspect = false, image->sprite = &framed; },
         9,
         {-100, -100, 200, 200}},
        {"a bar gets shorter",
         [&] { image->type = ImageType::Filled, image->fillAmount = 0.6f; },
         9,
         {-100, -100, 120, 200}},
        {"from the right", [&] { image->fillReversed = true; }, 9, {-20, -100, 120, 200}},
        {"override", [&] { image->overrideSprite = &plain; }, 1, {-20, -100, 120, 200}},
        {"upwards",
         [&] { image->fillMethod = FillMethod::Vertical, image->fillReversed = false; },
         1,
         {-100, -100, 200, 120}},
        {"a quarter clockwise",
         [&] { image->fillMethod = FillMethod::Radial, image->fillAmount = 0.25f; },
         2,
         {0, 0, 100, 100}},
        {"tiles", [&] { image->type = ImageType::Tiled; }, 8, {-100, -100, 200, 200}},
        {"nothing", [&] { image->type = ImageType::Filled, image->fillAmount = 0; }, 0, {}},
    };
    // Tiles of 100 x 50 in 200 x 200 make 2 columns and 4 rows, so 8 quads. Preserving the aspect
    // of the same picture gives 200 x 100, centred.
    for (const Case& c : cases) {
        c.change();
        EXPECT_EQ(Draw(), c.quads) << c.what;
        // An empty batch has no extent to compare.
        if (!c.quads) continue;
        EXPECT_EQ(Extent(), c.extent) << c.what;
    }
}

TEST_F(Graphics, FollowWhateverChanges) {
    Sprite plain = Picture({100, 100}, 0);
    Object* panel = Add("panel", canvas, {500, 500});
    Image* image = AddImage("image", panel, &plain, {100, 100});
    // The comma makes the drawing come first, so the colour is read from the fresh batch. An empty
    // batch gives a zero pixel instead of reading past its end.
    auto color = [&] { return Draw(), batch.Vertices().empty() ? Pixel{} : batch.Vertices()[0].color; };
    EXPECT_EQ(color(), (Pixel{255, 255, 255, 255}));
    image->SetColor({1, 0, 0, 1});
    EXPECT_EQ(color(), (Pixel{255, 0, 0, 255}));
    auto* group = panel->Add<CanvasGroup>();
    group->SetAlpha(0.4f);
    // Colours are multiplied by their alpha: 0.4 * 255 = 102 goes into red as well as into alpha.
    EXPECT_EQ(color(), (Pixel{102, 0, 0, 102}));
    // A duration of 0 applies the tint at once. Black takes the red away, while the group's alpha
    // of 102 remains.
    image->FadeTint({0, 0, 0, 1}, 0);
    EXPECT_EQ(color(), (Pixel{0, 0, 0, 102}));
    panel->Rect()->SetAnchoredPosition({200, 0});
    EXPECT_EQ(Extent(), (Rect{150, -50, 100, 100}));
    camera->object->SetPosition({100, 0, 0});
    canvas->SetParent(nullptr);
    // The camera moved by 100 world units, which are 10000 canvas units, on top of the 150 from
    // before.
    EXPECT_EQ(Extent().x, 10150) << "the canvas follows";
    group->SetAlpha(0);
    EXPECT_EQ(Draw(), 0u);
}

TEST_F(Graphics, HooksMayChangeTheShape) {
    Sprite plain = Picture({100, 100}, 0);
    Image* image = AddImage("image", canvas, &plain, {100, 100});
    int built = 0;
    // The hook edits the finished vertices in place. Doubling y turns a height of 100 into 200 and
    // leaves the width alone.
    image->onMeshPopulated.Add(image, [&](Quads* quads) {
        ++built;
        for (auto& vertex : quads->vertices) vertex.position.y *= 2;
    });
    EXPECT_EQ(Extent(), (Rect{-50, -100, 100, 200}));
    // A second drawing with nothing changed must not call the hook again, or the doubling would be
    // paid for on each draw.
    Draw();
    EXPECT_EQ(built, 1) << "the shape is kept";
}

TEST_F(Graphics, MeshesAreStretchedOverRects) {
    Sprite picture = Picture({100, 50}, 0);
    Mesh mesh = Mesh::From(picture);
    EXPECT_EQ(mesh.Bounds(), (Rect{-50, -25, 100, 50}));
    Quads quads;
    // The mesh's bounds are mapped onto the given rect: its corner (-50, -25) lands on (10, 20)
    // and (50, 25) on (210, 220). Two triangles, padded to quads, make 8 vertices.
    mesh.AddTo(quads, nullptr, {10, 20, 200, 200}, {1, 0, 0, 1});
    ASSERT_EQ(quads.vertices.size(), 8u) << "a quad for each triangle";
    EXPECT_EQ(quads.vertices[0].position, (Vector2{10, 20}));
    EXPECT_EQ(quads.vertices[7].position, (Vector2{210, 220}));
    EXPECT_EQ(quads.second[7], (Vector2{1, 1}));
    quads.Clear();
    // Both triangles name a vertex that the mesh lacks, 9 in the first and -1 in the second, so
    // both are dropped whole.
    mesh.triangles = {0, 1, 9, -1, 0, 1};
    mesh.AddTo(quads, nullptr, {0, 0, 1, 1}, {});
    EXPECT_TRUE(quads.vertices.empty());
}

TEST_F(Graphics, AreClippedByTheMasksAbove) {
    Sprite plain = Picture({100, 100}, 0);
    Object* window = Add("window", canvas, {200, 100});
    window->Add<Mask>();
    Image* seen = AddImage("seen", window, &plain, {400, 50});
    Image* far = AddImage("far", window, &plain, {50, 50});
    // The window ends at x = 100 and this image begins at 300 - 25 = 275, so it gives no quad at
    // all.
    far->object->Rect()->SetAnchoredPosition({300, 0});
    AddImage("free", canvas, &plain, {50, 50});
    EXPECT_EQ(Draw(), 2u) << "what lies outside is left out";
    ASSERT_EQ(batch.Clippings().size(), 2u);
    // The mask in pixels: 200 x 100 units are 100 x 50 pixels around the screen's middle (270,
    // 480), so it starts at 270 - 50 = 220 and 480 - 25 = 455.
    Rect pixels = batch.Clippings()[0].pixels;
    EXPECT_NEAR(pixels.x, 220, 0.01f);
    EXPECT_NEAR(pixels.y, 455, 0.01f);
    EXPECT_NEAR(pixels.width, 100, 0.01f);
    // The image outside the window needs a clipping of its own, which begins at the second quad.
    EXPECT_EQ(batch.Clippings()[1].firstQuad, 1u);
    seen->object->Destroy();
}

TEST_F(Graphics, RichTextShowsItsTagsOnly) {
    Text* text = Add("text", canvas, {1000, 300})->Add<Text>();
    // Sets the text and measures it in one call, so the order in which two widths are compared
    // does not matter.
    auto width = [&](const char* words) {
        text->SetText(words);
        return text->PreferredSize().x;
    };
    float plain = width("12 coins");
    // Each pair must come out equally wide. A size of 96 matches 200%, so the text's own size is
    // 48, and a line break leaves the widest line to count.
    struct Case {
        const char* words;
        const char* same;
    } cases[] = {{"<color=#ff0000>12</color> coins", "12 coins"},
                 {"<b>12</b> coins", "12 coins"},
                 {"<size=96>12 coins</size>", "<size=200%>12 coins"},
                 {"12<br>12 coins", "12 coins"},
                 {"3 <lt> 4", "3 < 4"}};
    for (const Case& c : cases) EXPECT_NEAR(width(c.words), width(c.same), 0.6f) << c.words;
    EXPECT_FLOAT_EQ(width("<size=200%>12 coins"), plain * 2);
    EXPECT_GT(width("<sprite=0> 12 coins"), plain + 48);
    EXPECT_FLOAT_EQ(width("<sprite index=1>"), width("<sprite=1>"));
    EXPECT_GT(width("1 < 2 <nothing> <color=red"), width("1 < 2 <nothing>")) << "no tags, so they are shown";
    // Escaped, the tag has to be as wide as the same characters with rich text turned off.
    std::string name = "<size=900>Ann";
    float literal = width(Text::Escape(name).c_str());
    text->richText = false;
    EXPECT_FLOAT_EQ(width(name.c_str()), literal);
    text->richText = true;
    // Called for its side effect: measuring reads the tags, and the unknown icon is reported once.
    width("<sprite=99>");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("no text icon 99")));
}

TEST_F(Graphics, TextsStandInTheirRectAndShrinkIntoIt) {
    Text* text = Add("text", canvas, {600, 200})->Add<Text>();
    text->SetText("HH");
    text->align = TextAlign::Left;
    text->height = TextHeight::Top;
    Rect box = Extent();
    EXPECT_NEAR(box.x, -300, 6);
    EXPECT_NEAR(box.y + box.height, 100, 20);
    text->align = TextAlign::Right;
    text->height = TextHeight::Bottom;
    // The margins move the edges inwards: the right one to 300 - 100 = 200 and the lower one to
    // -100 + 50 = -50.
    text->margins = {0, 50, 100, 0};
    box = Extent();
    EXPECT_NEAR(box.x + box.width, 200, 6);
    EXPECT_NEAR(box.y, -50, 20);

    text->margins = {};
    text->wraps = false;
    text->SetText("HHHHHHHHHHHHHHHHHHHHHHHHHHHHHHHH");
    EXPECT_GT(Extent().width, 700);
    // With a smaller size allowed, the line shrinks until it fits into 600. The lower bound below
    // catches shrinking further than needed.
    text->minSize = 10;
    EXPECT_LE(Extent().width, 602);
    EXPECT_GT(Extent().width, 570);
}

TEST_F(Graphics, TextsThatAreTooLongEndInDots) {
    Text* text = Add("text", canvas, {300, 130})->Add<Text>();
    text->ellipsis = true;
    text->wraps = false;
    for (const char* name : {"Bartholomew the Third", "Żółć<b>żółć</b>żółćżółćżółć", "Александр Великий",
                             "<sprite=0><sprite=0><sprite=0><sprite=0><sprite=0><sprite=0>"}) {
        text->SetText(name);
        // The upper bound checks that it fits, the lower one that no more letters were dropped
        // than needed. The preferred size still tells of the whole text.
        EXPECT_LE(Extent().width, 302) << name;
        EXPECT_GT(Extent().width, 230) << name;
        EXPECT_GT(text->PreferredSize().x, 300) << name;
    }
    text->SetText("HHHHHHHHHHHHHHHH");
    text->object->Rect()->SetWidth(1000);  // room again for all
    // One quad for each letter: the wider rect brings back what was cut, without the text being
    // set again.
    EXPECT_EQ(Draw(), 16u);
    text->object->Rect()->SetWidth(300);
    text->wraps = true;
    text->SetText("one two three four five six seven eight nine ten");
    EXPECT_LE(text->PreferredSize().y, 130);
    EXPECT_GT(text->PreferredSize().y, 100);

    RichText rich;
    rich.Read("ab <b>żó</b>", 40);
    // The limit counts bytes, and ż and ó take two each. Cutting at 4 would split ż, so it goes,
    // and so does the space before it; cutting at 6 would split ó.
    EXPECT_EQ(rich.Shortened(4).plain, "ab…");
    EXPECT_EQ(rich.Shortened(6).plain, "ab ż…");
    EXPECT_TRUE(rich.Shortened(6).spans.back().isBold);
}

TEST_F(Graphics, LettersThatTheFontLacksComeFromItsFallback) {
    for (const char* name : {"bold", "regular"}) {
        const Font* font = Font::Find(name);
        std::vector<Font::Letter> letters;
        // The pen starts below zero so that a first letter at x = 0 still counts as an advance.
        float length = font->Shape("aЖλ ż…", letters), pen = -1;
        std::string sources;
        for (const Font::Letter& letter : letters) {
            // Glyph 0 is what a font shows for a letter it lacks.
            EXPECT_NE(letter.glyph, 0u);
            EXPECT_GT(letter.x, pen);
            pen = letter.x;
            sources += letter.font == font ? 'o' : 'f';
        }
        // Only Ж and λ come from the fallback; the space, ż and the dots after them return to the
        // font itself.
        EXPECT_EQ(sources, "offooo");
        EXPECT_GT(length, pen);
    }
}

TEST_F(Graphics, TextsKnowTheirLinks) {
    Text* text = Add("text", canvas, {600, 200})->Add<Text>();
    text->SetText("HHHHH <link=terms>HHHHH</link>");
    // The line is centred, so it reaches from -half to half, and the link is its right part. The
    // point at a height of 80 is still in the rect but above the letters.
    float half = text->PreferredSize().x / 2;
    EXPECT_EQ(text->LinkAt(OnScreen({half - 20, 0})), "terms");
    EXPECT_EQ(text->LinkAt(OnScreen({-half + 20, 0})), "");
    EXPECT_EQ(text->LinkAt(OnScreen({half - 20, 80})), "");
}
