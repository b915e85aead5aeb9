/*
 * Tests how text is shaped, measured, broken into lines and drawn. The tests of size and line
 * breaks read PreferredSize, which needs no batch; those of alignment, outline and shadow go
 * through Draw, which fills a fresh batch and returns the box around its vertices. Measured sizes
 * are a hundred times the drawn ones.
 */
#include <gmock/gmock.h>
#include "engine/draw/batch.h"
#include "engine/draw/font.h"
#include "engine/ui/text.h"
#include "tests/engine/engine_test.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {
class Texts : public EngineTest {
protected:
    static Text* Write(const char* words) {
        auto* text = Object::Create("Text")->Add<Text>();
        text->SetText(words);
        return text;
    }
    // The box around all that it draws, in world units.
    static Rect Draw(Text* text, size_t* quads = nullptr) {
        Batch batch;
        batch.Begin({});
        text->Draw(batch);
        // The corners start inside out, so the first vertex sets them both. This holds only for
        // text within 100 units of the origin; with nothing drawn the box is -200 wide and high.
        Vector2 low{100, 100}, high{-100, -100};
        for (const Batch::Vertex& vertex : batch.Vertices()) {
            low = {std::min(low.x, vertex.position.x), std::min(low.y, vertex.position.y)};
            high = {std::max(high.x, vertex.position.x), std::max(high.y, vertex.position.y)};
        }
        if (quads) *quads = batch.Vertices().size() / 4;
        return {low.x, low.y, high.x - low.x, high.y - low.y};
    }
};
}  // namespace

TEST_F(Texts, HavePolishLetters) {
    for (const char* font : {"bold", "regular"}) {
        std::vector<Font::Letter> letters;
        Font::Find(font)->Shape("ĄĆĘŁŃÓŚŹŻąćęłńóśźż„”–", letters);
        // Nine capitals, nine small letters, two quotation marks and a dash make 21 letters, while
        // the string has more bytes.
        EXPECT_EQ(letters.size(), 21u);
        for (const Font::Letter& letter : letters) EXPECT_NE(letter.glyph, 0u) << font << " " << letter.byte;
    }
}

TEST_F(Texts, KnowTheirSizeWithoutAScreen) {
    Text* text = Write("Zażółć gęślą jaźń");
    Vector2 one = text->PreferredSize();
    EXPECT_GT(one.x, 300);
    text->size *= 2;
    EXPECT_FLOAT_EQ(text->PreferredSize().x, one.x * 2);
    EXPECT_FLOAT_EQ(text->PreferredSize().y, one.y * 2);
    text->size /= 2;
    text->width = one.x * 0.7f;  // now two lines
    EXPECT_FLOAT_EQ(text->PreferredSize().y, one.y * 2);
    EXPECT_LE(text->PreferredSize().x, text->width);
    // A hundredth above the exact width allows for rounding, so the text must be back in one line.
    text->width = one.x + 0.01f;
    EXPECT_EQ(text->PreferredSize(), one);
    text->SetText("");
    EXPECT_EQ(text->PreferredSize(), Vector2());
}

TEST_F(Texts, BreakAtBlanksNewLinesAndInsideLongWords) {
    Text* text = Write("a");
    float line = text->PreferredSize().y;
    // Width 0 sets no limit. At width 1 each line still takes one letter, so nine letters give
    // nine lines and the blanks none. At 100 three letters fit: ten make 3 + 3 + 3 + 1. Bytes that
    // are not valid UTF-8 must still give a line.
    struct Case {
        const char* words;
        float width;
        int lines;
    } cases[] = {{"aaa bbb\nccc", 0, 2}, {"a\n\na", 0, 3},        {"aaa bbb ccc", 1, 9},
                 {"aaaaaaaaaa", 100, 4}, {"aaa aaa aaa", 100, 3}, {"aaa      ", 100, 1},
                 {"\xff\xfe bad", 0, 1}};
    for (const Case& c : cases) {
        text->SetText(c.words);
        text->width = c.width;
        EXPECT_EQ(std::lround(text->PreferredSize().y / line), c.lines) << c.words;
    }
}

// The widest line tells where they broke.
TEST_F(Texts, LeaveNoLastWordAloneUnlessItIsTheLongest) {
    // In the first case only the last "n" would drop to a second line, so the word before it goes
    // along and "nnn nnn nnn" is left as the widest. A first line keeps its only word, as in
    // "nnnnnnn n", and a last word that is itself the widest may stand alone.
    struct Case {
        const char *words, *widest;
        float share;  // of the width that all would take in one line
    } cases[] = {{"nnn nnn nnn nnn n", "nnn nnn nnn", 0.95f},
                 {"nnn nnn\nnnn nnn nnn n", "nnn nnn", 0.95f},
                 {"nn nn nnnnnn", "nnnnnn", 0.7f},
                 {"nnnnnnn n", "nnnnnnn", 0.95f},
                 {"  nnnnn n", "  nnnnn", 0.95f},
                 {"nnn nnn nnn nn n", "nnn nnn nnn", 0.8f}};
    for (auto [words, widest, share] : cases) {
        const float line = Write(widest)->PreferredSize().x;
        Text* text = Write(words);
        text->width = text->PreferredSize().x * share;
        EXPECT_NEAR(text->PreferredSize().x, line, 0.1f) << words;
    }
}

TEST_F(Texts, StandWhereTheirAlignmentSays) {
    Text* text = Write("HHHH");
    float width = text->PreferredSize().x / 100, rounding = 0.03f;  // letters stand a little apart
    struct Case {
        TextAlign align;
        float from;
    } cases[] = {{TextAlign::Left, 0}, {TextAlign::Center, -width / 2}, {TextAlign::Right, -width}};
    for (auto [align, from] : cases) {
        text->align = align;
        Rect box = Draw(text);
        EXPECT_NEAR(box.x, from, 0.06f) << int(align);
        EXPECT_NEAR(box.x + box.width, from + width, 0.06f) << int(align);
        EXPECT_NEAR(box.Center().y, 0, rounding) << "capitals have their middle on the object";
    }
}

TEST_F(Texts, DrawShadowAndOutlineBelowTheirLetters) {
    Text* text = Write("a b");
    size_t quads;
    Rect bare = Draw(text, &quads);
    EXPECT_EQ(quads, 2u) << "blanks have no picture";
    text->outline = 10;
    Rect outlined = Draw(text, &quads);
    EXPECT_EQ(quads, 4u);
    // An outline of 10 adds 0.1 world units on each side.
    EXPECT_NEAR(outlined.width, bare.width + 0.2f, 0.03f);
    text->shadow = {0, -20};
    Rect shadowed = Draw(text, &quads);
    EXPECT_EQ(quads, 6u);
    EXPECT_LT(shadowed.y, outlined.y - 0.15f);

    text->outlineColor = text->shadowColor = {0, 0, 0, 1};
    text->SetAlpha(0.5f);
    Batch batch;
    batch.Begin({});
    text->Draw(batch);
    // Each layer has two quads and the letters come last, so quads 0 and 2 belong to the layers
    // below and quad 4 is a letter.
    const auto opacity = [&](size_t quad) { return batch.Vertices()[quad * 4].color.a; };
    EXPECT_LT(std::max(opacity(0), opacity(2)), opacity(4) / 3)
        << "they would soil the letters as these fade";
}

TEST_F(Texts, TakeAnotherFontWhenTheirsIsMissing) {
    Text* text = Write("abc");
    Vector2 size = text->PreferredSize();
    text->font = "gothic";
    EXPECT_EQ(text->PreferredSize(), size);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("fonts/gothic.ttf")));
}
