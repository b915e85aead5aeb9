#include "engine/draw/particles.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/motion/animator.h"
#include "engine/motion/pool.h"
#include "match/board/bounds.h"
#include "match/show/added_score.h"
#include "screens/feedback/damage_spree_float_text.h"
#include "tests/duel/duel_screen_test.h"

namespace {
using testing::ElementsAre;
using testing::IsEmpty;

class Feedback : public DuelScreenTest {
protected:
    void Begin() {
        BeginOwnTurn();
        duel->Grid()->Clear();
    }
    static bool Overlap(Rect a, Rect b) {
        return a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height;
    }
    static std::vector<std::string> Words() {  // the oldest first
        std::vector<std::string> words;
        for (auto* word : Scenes::FindAll<DamageSpreeFloatText>())
            if (!word->IsDestroyed()) words.push_back(word->Get<Text>()->GetText());
        return words;
    }
};

TEST_F(Feedback, DamageEarnsOneWordAtATimeAndOnlyOnTheEnemysBricks) {
    Begin();
    AddBrick(0, 8, 999, Local())->TakeDamage(70, nullptr, true);
    Brick* brick = AddBrick(0, 2, 999, Opponent());
    for (int damage : {40, 20, 100, 100}) brick->TakeDamage(damage, nullptr, true);
    EXPECT_THAT(Words(), ElementsAre("Nice!", "Great shot!", "Rampage!"));
    EXPECT_EQ(TextAt("DamageSpree/Counter"), "260 brick damage");

    brick->TakeDamage(150, nullptr, true);
    Wait(0.6);
    EXPECT_THAT(Words(), ElementsAre("Great shot!", "Rampage!", "Unstoppable!"))
        << "the last slot is the end";
    Wait(4.1);
    EXPECT_THAT(Scenes::FindAll<DamageSpreeFloatText>(), IsEmpty());

    duel->NextState();
    brick->TakeDamage(300, nullptr, true);
    EXPECT_EQ(TextAt("DamageSpree/Counter"), "410 brick damage") << "the turn is over";
}

TEST_F(Feedback, AnEventReplacesTheLastOfItsKindUntilTheTurnChanges) {
    Begin();
    for (ObjectType kind : {ObjectType::Brick, ObjectType::KnightBrick, ObjectType::HalfBrick})
        AddBrick(0, 2, 1, Opponent(), kind)->TakeDamage(1, nullptr, true);
    EXPECT_THAT(Words(), ElementsAre("Knight down", "2x Smash"));
    GameplayController::onTurnChanged(duel);
    AddBrick(0, 2, 1, Opponent())->TakeDamage(1, nullptr, true);
    EXPECT_THAT(Words(), ElementsAre("Smash"));
    EXPECT_EQ(TextAt("DamageSpree/Counter"), "1 brick damage");
}

TEST_F(Feedback, WordsKeepOffTheBoardAndOffEachOther) {
    Begin();
    const float boardsEnd = duel->Grid()->GetWorldPosition(0, 0).y + 0.5f;
    for (int frame = 0; frame < 90; ++frame) {
        ObjectType kind = frame % 30 == 0 ? ObjectType::KnightBrick : ObjectType::Brick;
        if (frame % 15 == 0) AddBrick(0, 2, 1, Opponent(), kind)->TakeDamage(1, nullptr, true);
        Frames(1, 0.02);
        std::vector<Rect> taken;
        for (Text* text : Part("DamageSpree")->FindAllInChildren<Text>()) {
            if (text->Alpha() < 0.4f) continue;
            Vector2 size =
                Vector2(text->PreferredSize().x, text->size * 0.7f) * text->object->LocalScale().y / 100;
            Vector2 at = text->object->Position();
            Rect ink{at.x - size.x * text->object->Rect()->Pivot().x, at.y - size.y / 2, size.x, size.y};
            ASSERT_GT(ink.y, boardsEnd) << text->GetText();
            for (Rect other : taken) ASSERT_FALSE(Overlap(ink, other)) << text->GetText() << " in " << frame;
            taken.push_back(ink);
        }
        ASSERT_FALSE(taken.empty());
    }
}

TEST_F(Feedback, ShardsFallDownTheScreenInEitherView) {
    for (bool isRotated : {true, false}) {
        MatchMode::isRotated = isRotated;
        Begin();
        AddBrick(0, 2, 1, Opponent())->TakeDamage(1, nullptr, true);
        int falling = 0;
        for (auto* particles : Scenes::FindAll<ParticleSystem>()) {
            if (!particles->IsAlive() || particles->gravity == 0) continue;
            EXPECT_EQ(particles->gravity < 0, isRotated) << particles->object->name;
            ++falling;
        }
        EXPECT_GT(falling, 0);
    }
}

TEST_F(Feedback, OnlyTheOwnLossBlinks) {
    Begin();
    auto blinks = [] { return Scenes::FindObject("UI/HitEffect") != nullptr; };
    Opponent()->DealDamage(2, DamageSourceType::Brick, true);
    Local()->Heal(1);
    Local()->InvokeHealthChangedEvent(Local()->Health());
    EXPECT_FALSE(blinks());
    Local()->DealDamage(2, DamageSourceType::Brick, true);
    Wait(0.4);
    EXPECT_TRUE(blinks());
    Local()->DealDamage(2, DamageSourceType::Brick, true);
    Wait(0.2);
    EXPECT_FALSE(blinks()) << "the second hit joins the first blink";
}

TEST_F(Feedback, TheOwnEdgeGlowsBlueInItsTurnAndPulsesInDanger) {
    for (bool isRotated : {false, true}) {
        MatchMode::isRotated = isRotated;
        Begin();
        Object* border = Scenes::FindObject(isRotated ? "TopBorder" : "BottomBorder");
        ASSERT_TRUE(border);
        EXPECT_EQ(border->Get<SpriteRenderer>()->sprite, Sprite::Find("match/border_blue"));
        EXPECT_FALSE(Scenes::FindObject(isRotated ? "BottomBorder" : "TopBorder"));
        duel->NextState();
        EXPECT_FALSE(border->IsActive());

        AddBrick(0, isRotated ? 1 : 9, 5, Opponent());
        GameplayController::onTurnChanged(duel);
        EXPECT_EQ(GameBounds::instance->upperLine->Get<Animator>()->Flag("Danger"), isRotated);
        EXPECT_EQ(GameBounds::instance->bottomLine->Get<Animator>()->Flag("Danger"), !isRotated);
    }
}

TEST_F(Feedback, AScoreRisesAndGoesBackToThePool) {
    Load();
    std::vector<float> sizes;
    for (int score : {100, 1000, 5000}) {
        Object* shown = Pool::Take("AddedScore");
        shown->Get<AddedScore>()->Initialize(score, {1, 2, 0});
        EXPECT_EQ(shown->Get<Text>()->GetText(), Concat("+", score));
        EXPECT_EQ(shown->Get<Text>()->Alpha(), 1);
        sizes.push_back(shown->Get<Text>()->size);
        Wait(0.5);
        EXPECT_EQ(shown->Get<Text>()->Alpha(), 1) << "there is no next one";
        Wait(1.1);
        EXPECT_TRUE(Pool::IsInPool(shown));
        EXPECT_FLOAT_EQ(shown->Position().y, 3);
    }
    EXPECT_LT(sizes[0], sizes[1]);
    EXPECT_EQ(sizes[1], sizes[2]);

    Object* shown[] = {Pool::Take("AddedScore"), Pool::Take("AddedScore")};
    for (Object* score : shown) score->Get<AddedScore>()->Initialize(100, {});
    Wait(0.3);
    EXPECT_EQ(shown[0]->Get<Text>()->Alpha(), 0) << "it gives way to the next";
    EXPECT_EQ(shown[1]->Get<Text>()->Alpha(), 1);
}
}  // namespace
