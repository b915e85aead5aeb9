/*
 * Checks what a duel shows the player: words for damage, falling shards, blinks, glowing edges,
 * signs for bricks about to strike, and the numbers of lost health and scores. Most tests begin
 * the local player's turn on an empty board, place bricks by hand and let a frame pass, after
 * which the display must have caught up. Where a forecast is compared with the outcome, the test
 * hands the turn to the opponent and enters the state for special bricks, which plays the strikes.
 * The fixtures share the running duel, and Begin replaces it, so no brick or player from before
 * may be used after it.
 */
#include "engine/draw/particles.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/motion/animator.h"
#include "engine/motion/pool.h"
#include "match/board/bounds.h"
#include "match/show/added_score.h"
#include "match/states/special_bricks.h"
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
    // Rectangles that merely touch don't overlap: one from 0 to 1 and one from 1 to 2 fail the
    // strict comparison.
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
    // Damage to an own brick must not count. The counter below shows 40 + 20 + 100 + 100 = 260,
    // without these 70.
    AddBrick(0, 8, 999, Local())->TakeDamage(70, nullptr, true);
    Brick* brick = AddBrick(0, 2, 999, Opponent());
    // Four blows bring three words, so a blow may also earn none.
    for (int damage : {40, 20, 100, 100}) brick->TakeDamage(damage, nullptr, true);
    EXPECT_THAT(Words(), ElementsAre("Nice!", "Great shot!", "Rampage!"));
    EXPECT_EQ(TextAt("DamageSpree/Counter"), "260 brick damage");

    // The sum is now 410 and a fourth word appears, while the oldest one has left by the time of
    // the check.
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
    // Each brick has one life and breaks at once, so the same cell serves again. The two that
    // aren't knights share a count, and "2x Smash" takes the place of "Smash" and moves behind the
    // knight's word.
    for (ObjectType kind : {ObjectType::Brick, ObjectType::KnightBrick, ObjectType::HalfBrick})
        AddBrick(0, 2, 1, Opponent(), kind)->TakeDamage(1, nullptr, true);
    EXPECT_THAT(Words(), ElementsAre("Knight down", "2x Smash"));
    // Raised by hand, so the count restarts while the local player stays the one whose damage
    // earns words. Without a restart the counter would show 4.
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
        // A brick breaks every 15 frames, which is 0.3 s, and every second one is a knight. New
        // words thus keep arriving while older ones still move, during 1.8 s in all.
        if (frame % 15 == 0) AddBrick(0, 2, 1, Opponent(), kind)->TakeDamage(1, nullptr, true);
        Frames(1, 0.02);
        std::vector<Rect> taken;
        for (Text* text : Part("DamageSpree")->FindAllInChildren<Text>()) {
            // A text that is nearly faded out may be crossed by another one.
            if (text->Alpha() < 0.4f) continue;
            // Estimates the visible letters rather than the text's box: 0.7 of the font size in
            // height, scaled with the object and divided by 100 to get the world units in which
            // the board is measured.
            Vector2 size =
                Vector2(text->PreferredSize().x, text->size * 0.7f) * text->object->LocalScale().y / 100;
            Vector2 at = text->object->Position();
            Rect ink{at.x - size.x * text->object->Rect()->Pivot().x, at.y - size.y / 2, size.x, size.y};
            ASSERT_GT(ink.y, boardsEnd) << text->GetText();
            for (Rect other : taken) ASSERT_FALSE(Overlap(ink, other)) << text->GetText() << " in " << frame;
            taken.push_back(ink);
        }
        // Without this the test would pass if no text were ever shown.
        ASSERT_FALSE(taken.empty());
    }
}

TEST_F(Feedback, ShardsFallDownTheScreenInEitherView) {
    for (bool isRotated : {true, false}) {
        // Set before Begin, so the scenes are loaded with this view already chosen.
        MatchMode::isRotated = isRotated;
        Begin();
        AddBrick(0, 2, 1, Opponent())->TakeDamage(1, nullptr, true);
        int falling = 0;
        for (auto* particles : Scenes::FindAll<ParticleSystem>()) {
            // Systems without gravity don't fall and say nothing about the direction. The count
            // afterwards makes sure that at least one did fall.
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
    // Announces a change with the same health as before, which must not count as a loss.
    Local()->InvokeHealthChangedEvent(Local()->Health());
    EXPECT_FALSE(blinks());
    Local()->DealDamage(2, DamageSourceType::Brick, true);
    Wait(0.4);
    EXPECT_TRUE(blinks());
    // Comes 0.4 s into the first blink. At 0.6 s the effect is gone, so the second hit has neither
    // restarted nor prolonged it.
    Local()->DealDamage(2, DamageSourceType::Brick, true);
    Wait(0.2);
    EXPECT_FALSE(blinks()) << "the second hit joins the first blink";
}

TEST_F(Feedback, TheOwnEdgeGlowsBlueInItsTurn) {
    for (bool isRotated : {false, true}) {
        MatchMode::isRotated = isRotated;
        Begin();
        // In the turned view the local player's edge is the upper one, and the other border must
        // not be found at all.
        Object* border = Scenes::FindObject(isRotated ? "TopBorder" : "BottomBorder");
        ASSERT_TRUE(border);
        EXPECT_EQ(border->Get<SpriteRenderer>()->sprite, Sprite::Find("match/border_blue"));
        EXPECT_FALSE(Scenes::FindObject(isRotated ? "BottomBorder" : "TopBorder"));
        duel->NextState();
        EXPECT_FALSE(border->IsActive());
    }
}

TEST_F(Feedback, WhatFollowsTheLastBlowIsOverSoon) {
    for (bool isByKnights : {false, true}) {
        Begin();
        duel->SetCurrentPlayer(Opponent());
        // Fills a row at the given distance: 1 gives nine bricks, 2 gives five in columns 0, 2, 4,
        // 6 and 8, and 9 gives a single one in column 0.
        auto add = [this](int row, int life, int between, ObjectType kind) {
            for (int x = 0; x < 9; x += between) AddBrick(x, row, life, Opponent(), kind);
        };
        if (isByKnights) {  // five that are enough only together, and land together
            // Leaves five points of health, exactly what the five knights with one life each take
            // together.
            Local()->DealDamage(Local()->Health() - 5, DamageSourceType::Other, true);
            add(9, 1, 2, ObjectType::KnightBrick);
            add(2, 9, 9, ObjectType::TankBrick);
        } else {
            Local()->DealDamage(Local()->Health() - 1, DamageSourceType::Other, true);
            // One point is left here, so many more strikes are on the way than are needed, and
            // they must not hold up the end.
            add(5, 9, 1, ObjectType::ShootingBrick);
            add(3, 9, 2, ObjectType::KnightBrick);
        }
        duel->GoToState<GameplayStateSpecialBricks>();
        WaitUntil([&] { return Local()->Health() == 0; }, "the last blow", 1);
        WaitUntil([&] { return duel->HasEnded(); }, "the end", 2.5);
        Frames(1);
        EXPECT_EQ(Time::Scale(), 1);
    }
}

class Arrivals : public Feedback {
protected:
    // The order matters: a value above Looming means that the brick strikes with the next move,
    // and a test compares the values that way.
    enum Sign { None, Looming, Arriving, Deadly };

    // The absolute value lets one formula serve both edges. Two steps before an edge with index 0
    // is row 2, and before an edge with index n it is row n - 2.
    int Row(const PlayerController* victim, int steps) const {  // so many before his edge
        return std::abs(duel->Grid()->GetMaxLineIndex(victim->Type) - steps);
    }
    static std::vector<Animator*> Signs() {
        std::vector<Animator*> signs = Scenes::FindAll<Animator>();
        std::erase_if(signs, [](Animator* one) { return !one->object->name.starts_with("ArrivalSign"); });
        return signs;
    }
    // Compares the animator's own state, so it can also tell "DeadlyTogether" and "Firing" apart,
    // for which SignOf has no value.
    static long CountSigns(std::string_view state) {
        return std::ranges::count_if(Signs(), [=](Animator* sign) { return sign->State() == state; });
    }
    // The sign over this brick. Any other one is too many.
    static Sign SignOf(const Brick* brick) {
        std::vector<Animator*> signs = Signs();
        if (signs.empty()) return None;
        EXPECT_EQ(signs.size(), 1u);
        EXPECT_EQ(signs[0]->object->Position(), brick->object->Position());
        // A state that is neither of the two named here comes out as Looming, so SignOf suits just
        // the tests where no other state can occur.
        const std::string_view state = signs[0]->State();
        return state == "Deadly" ? Deadly : state == "Arriving" ? Arriving : Looming;
    }
    // Goes by the player's type and not by the view, since the upper line belongs to the top
    // player in either view.
    static bool IsEdgeInDanger(const PlayerController* player) {
        const GameBounds& bounds = *GameBounds::instance;
        return (player->Type == PlayerType::Top ? bounds.upperLine : bounds.bottomLine)
            ->Get<Animator>()
            ->Flag("Danger");
    }
    bool IsEndForetold(const PlayerController* player) const {  // at his health bar
        return Part(player == Local() ? "Player/End" : "Opponent/End")->IsActive();
    }
};

TEST_F(Arrivals, AreForetoldByTheirBrickAndByTheEdgeOfWhomTheyStrike) {
    for (bool isRotated : {false, true}) {
        MatchMode::isRotated = isRotated;
        Begin();
        for (PlayerController* victim : {Local(), Opponent()}) {
            // The third is rounded up: a health of 20 gives 22 / 3 = 7, and 21 gives 7 as well.
            // From this life on a strike puts the edge in danger.
            const int health = victim->Health(), third = (health + 2) / 3;
            // The steps tell how far each kind reaches: a plain brick strikes from one row before
            // the edge, a knight or a tank from two. A knight is announced one move earlier, from
            // four rows, and then just if it would be deadly.
            struct Case {
                ObjectType kind;
                int steps, life;
                Sign sign;
            } cases[] = {{ObjectType::Brick, 2, health, None},
                         {ObjectType::Brick, 1, third - 1, Arriving},
                         {ObjectType::Brick, 1, third, Arriving},
                         {ObjectType::Brick, 1, health - 1, Arriving},
                         {ObjectType::ShootingBrick, 1, health, Deadly},
                         {ObjectType::KnightBrick, 5, health, None},
                         {ObjectType::KnightBrick, 4, health, Looming},
                         {ObjectType::KnightBrick, 3, health - 1, None},
                         {ObjectType::KnightBrick, 2, health, Deadly},
                         {ObjectType::TankBrick, 2, 1, Arriving}};
            for (auto [kind, steps, life, sign] : cases) {
                SCOPED_TRACE(testing::Message() << "kind " << int(kind) << " before " << int(victim->Type)
                                                << (isRotated ? ", turned" : ""));
                duel->Grid()->Clear();
                const Brick* brick = AddBrick(3, Row(victim, steps), life, victim->Enemy, kind);
                Frames(1);
                EXPECT_EQ(SignOf(brick), sign);
                // A sign alone isn't enough for the edge: a brick with one life less than a third
                // still gets its sign but leaves the edge calm.
                EXPECT_EQ(IsEdgeInDanger(victim), sign > Looming && life >= third);
                EXPECT_EQ(IsEndForetold(victim), sign == Deadly);
                EXPECT_FALSE(IsEdgeInDanger(victim->Enemy) || IsEndForetold(victim->Enemy));
            }
        }
    }
}

TEST_F(Arrivals, AreDeadlyTogetherWhereNoneIsAlone) {
    Begin();
    const int health = Local()->Health();
    struct Case {
        // The lives add up to health - 1 in the first case, which he survives, and to exactly his
        // health in the second, where both bricks are marked as deadly together. Once one is
        // enough alone, the weaker one beside it isn't marked as deadly.
        int one, other;
        long deadly, together;
    } cases[] = {{health - 5, 4, 0, 0}, {health - 5, 5, 0, 2}, {health, 5, 1, 0}, {health, health, 2, 0}};
    for (auto [one, other, deadly, together] : cases) {
        duel->Grid()->Clear();
        AddBrick(2, Row(Local(), 1), one, Opponent());
        AddBrick(6, Row(Local(), 1), other, Opponent());
        Frames(1);
        EXPECT_EQ(Signs().size(), 2u);
        EXPECT_EQ(CountSigns("Deadly"), deadly) << one << " and " << other;
        EXPECT_EQ(CountSigns("DeadlyTogether"), together) << one << " and " << other;
        EXPECT_EQ(IsEndForetold(Local()), deadly + together > 0) << one << " and " << other;
    }
}

TEST_F(Arrivals, CountOnceWhereATankStrikesWithThem) {
    Begin();
    // With a health of 20 the brick has 10 and the tank behind it 9 or 10, so together they take
    // 19 or 20. If the brick were counted again with the tank, the first round would wrongly
    // foretell the end.
    const int health = Local()->Health(), taken = health / 2;
    for (bool isEnough : {false, true}) {
        duel->Grid()->Clear();
        AddBrick(3, Row(Local(), 1), taken, Opponent());
        AddBrick(3, Row(Local(), 2), health - taken - !isEnough, Opponent(), ObjectType::TankBrick);
        Frames(1);
        EXPECT_EQ(Signs().size(), 2u) << "he may break the tank alone";
        // The flag counts as 0 or 1, so when the end is foretold exactly one of the two signs is
        // deadly.
        EXPECT_EQ(CountSigns("Deadly"), isEnough);
        EXPECT_EQ(IsEndForetold(Local()), isEnough);
    }
}

TEST_F(Arrivals, CountOnceWhereATankTakesAKnightThatHasTakenThem) {
    Begin();
    // With a health of 20 the brick and the knight have 6 each and the tank 7 or 8, which makes 19
    // or 20. A life counted twice along the chain would already foretell the end at 19.
    const int health = Local()->Health(), taken = health / 3;
    for (bool isEnough : {false, true}) {
        duel->Grid()->Clear();
        AddBrick(3, Row(Local(), 1), taken, Opponent());
        AddBrick(3, Row(Local(), 3), taken, Opponent(), ObjectType::KnightBrick);
        AddBrick(3, Row(Local(), 2), health - 2 * taken - !isEnough, Opponent(), ObjectType::TankBrick);
        Frames(1);
        EXPECT_EQ(IsEndForetold(Local()), isEnough);
    }
}

TEST_F(Arrivals, CountOnceWhereAKnightTakesThemAlong) {
    Begin();
    const int health = Local()->Health(), framed = 5;
    for (bool isEnough : {false, true}) {
        duel->Grid()->Clear();
        AddBrick(3, Row(Local(), 1), framed, Opponent());
        // The knight lands on the brick's row first and strikes with it a move later. Its own life
        // falls short of his health in both rounds, so just the five points it takes along can
        // make it loom.
        AddBrick(3, Row(Local(), 3), health - framed - !isEnough, Opponent(), ObjectType::KnightBrick);
        Frames(1);
        EXPECT_EQ(CountSigns("Arriving"), 1);
        EXPECT_EQ(CountSigns("Looming"), isEnough);
    }
}

TEST_F(Arrivals, AreForetoldInTheirOwnTurnOnlyWhereTheirOwnSideLetsThemStrike) {
    // One brick carries his full health as its life and the other has a single life, so the
    // outcome depends on whether the heavy one gets to strike. The second one interferes from
    // three steps, while from four it stays out of the way.
    struct Case {
        ObjectType first;  // on the row before the edge
        ObjectType second;
        int steps;
        bool isSecondHeavy, isForetoldBefore, strikes;
    } cases[] = {{ObjectType::Brick, ObjectType::KnightBrick, 3, false, true, false},  // takes it along
                 {ObjectType::Brick, ObjectType::KnightBrick, 4, false, true, true},
                 {ObjectType::Brick, ObjectType::TankBrick, 3, false, true, false},
                 {ObjectType::Brick, ObjectType::TankBrick, 4, false, true, true},
                 {ObjectType::KnightBrick, ObjectType::KnightBrick, 2, true, false, false}};  // lands on it
    for (auto [first, second, steps, isSecondHeavy, isForetoldBefore, strikes] : cases) {
        SCOPED_TRACE(testing::Message() << "kind " << int(second) << ", " << steps << " steps");
        Begin();
        const int health = Local()->Health();
        AddBrick(3, Row(Local(), 1), isSecondHeavy ? 1 : health, Opponent(), first);
        AddBrick(3, Row(Local(), steps), isSecondHeavy ? health : 1, Opponent(), second);
        Frames(1);
        EXPECT_EQ(IsEndForetold(Local()), isForetoldBefore) << "he may still break the second one";
        duel->SetCurrentPlayer(Opponent());
        // Changing the current player alone doesn't announce the turn, so the event is raised by
        // hand before the forecast is read again.
        GameplayController::onTurnChanged(duel);
        Frames(1);
        EXPECT_EQ(IsEndForetold(Local()), strikes);
        duel->GoToState<GameplayStateSpecialBricks>();
        // Plays the turn for real, until the duel is over or it is his turn again, so that the
        // forecast is held against what happens.
        WaitUntil([&] { return duel->HasEnded() || duel->CurrentPlayer() == Local(); }, "the next turn", 8);
        EXPECT_EQ(Local()->Health() == 0, strikes);
    }
}

TEST_F(Arrivals, LeaveTheSignsToTheCannonsWhereTheirShotsAreEnough) {
    Begin();
    // A cannon's shot takes one point, so three cannons are just enough and two are not.
    const int left = 3;
    for (PlayerController* victim : {Local(), Opponent()}) {
        victim->DealDamage(victim->Health() - left, DamageSourceType::Other, true);
        Brick* cannon = nullptr;
        auto expect = [&](long cannons, long bricks) {
            Frames(1);
            EXPECT_EQ(CountSigns("Firing"), cannons);
            EXPECT_EQ(CountSigns("Deadly"), bricks);
            EXPECT_EQ(long(Signs().size()), cannons + bricks);
            EXPECT_EQ(IsEndForetold(victim), cannons + bricks > 0);
            EXPECT_EQ(IsEdgeInDanger(victim), cannons + bricks > 0);
        };
        struct Case {
            int cannons;
            bool hasBrick;
            // The last case has to stay last: it leaves three cannons and a brick on the board,
            // and the steps after the loop build on them.
            long markedCannons, markedBricks;
        } cases[] = {{2, false, 0, 0}, {2, true, 0, 1}, {3, false, 3, 0}, {8, true, 8, 0}, {3, true, 3, 0}};
        for (auto [cannons, hasBrick, markedCannons, markedBricks] : cases) {
            SCOPED_TRACE(testing::Message() << cannons << " cannons" << (hasBrick ? " and a brick" : ""));
            duel->Grid()->Clear();
            // Even eight cannons end at column 7, so column 8 is free for the brick.
            for (int x = 0; x < cannons; ++x)
                cannon = AddBrick(x, Row(victim, 5), 9, victim->Enemy, ObjectType::ShootingBrick);
            if (hasBrick) AddBrick(8, Row(victim, 1), 9, victim->Enemy);
            expect(markedCannons, markedBricks);
        }
        // This is the cannon placed last. Two shots leave him one point, so the brick becomes the
        // deadly one again.
        cannon->DestroySelf();
        expect(0, 1);  // now that brick is what he must break
        duel->Grid()->Clear();
    }
}

TEST_F(Arrivals, AreForetoldWithWhatSuddenDeathDoesBeforeThem) {
    Begin();
    const ArenaPointer arena = duel->ArenaSet()->SelectedArena();
    // The drop is the first one of sudden death, and left is the health that remains after it for
    // somebody who was unhurt.
    const int lastTurn = arena->BaseGameplayMaxTurns(), full = Local()->Health(),
              drop = arena->SuddenDeathHealthDrop()[0], left = full - drop;
    struct Case {
        int turn, health, steps, life;
        // In the last normal turn a life of left is survived, while one turn later the drop comes
        // first and the same life is deadly. In that turn the plain brick also strikes from two
        // steps, but not from three.
        Sign sign;
    } cases[] = {{lastTurn, full, 1, left, Arriving},
                 {lastTurn, full, 2, left, None},
                 {lastTurn + 1, full, 1, left - 1, Arriving},
                 {lastTurn + 1, full, 1, left, Deadly},
                 {lastTurn + 1, full, 2, left, Deadly},
                 {lastTurn + 1, full, 3, left, None},
                 {lastTurn + 1, drop, 3, 1, None},  // the drop leaves him a point
                 {lastTurn + 1, drop, 1, 1, Deadly},
                 {lastTurn + 2, full, 2, full, None}};  // a skill has made it since: it is no tank
    for (auto [turn, health, steps, life, sign] : cases) {
        SCOPED_TRACE(testing::Message()
                     << "turn " << turn << ", health " << health << ", " << steps << " steps, life " << life);
        duel->Grid()->Clear();
        // The wave follows from the turn, two turns to a wave: turns 1 and 2 give 1, turn 3 gives
        // 2.
        duel->ForceWave(turn, (turn + 1) / 2, Local()->Type);
        Local()->DealDamage(Local()->Health() - health, DamageSourceType::Other, true);
        const Brick* brick = AddBrick(3, Row(Local(), steps), life, Opponent());
        Frames(1);
        EXPECT_EQ(SignOf(brick), sign);
        EXPECT_EQ(IsEndForetold(Local()), sign == Deadly);
    }
}

TEST_F(Arrivals, AreNoLongerForetoldOnceSomethingPreventsThem) {
    Begin();
    // The local edge has the higher index here, so subtracting from the row leads away from it:
    // row - 4 is five steps before the edge.
    const int row = Row(Local(), 1);
    Brick* brick = AddBrick(3, row, Local()->Health() + 5, Opponent());
    auto expect = [&](Sign sign, const char* why) {
        Frames(1);
        EXPECT_EQ(SignOf(brick), sign) << why;
        EXPECT_EQ(IsEdgeInDanger(Local()), sign != None) << why;
        EXPECT_EQ(IsEndForetold(Local()), sign == Deadly) << why;
    };
    expect(Deadly, "it stands there");
    // The life falls from five above his health to five below it. The damage of 4 that follows
    // leaves him one point above the brick's life, which the cannon's shot then takes.
    brick->TakeDamage(10, nullptr, true);
    expect(Arriving, "he would survive it");
    Local()->DealDamage(4, DamageSourceType::Other, true);
    expect(Arriving, "with one point");
    Brick* cannon = AddBrick(5, row - 4, 5, Opponent(), ObjectType::ShootingBrick);
    expect(Deadly, "which the cannon takes first");
    cannon->DestroySelf();
    // Makes up for the lost cannon: his health is now 10 below the start and the brick's life 5
    // below, so the brick is deadly by itself.
    Local()->DealDamage(6, DamageSourceType::Other, true);
    expect(Deadly, "no longer");
    // The swap changes the cell and the next line moves the object, because SignOf compares the
    // place of the sign with that of the object.
    brick->Cell()->Swap(duel->Grid()->GetCell(3, row - 1));
    brick->object->SetPosition(duel->Grid()->GetWorldPosition(3, row - 1));
    expect(None, "it was pushed back");
    brick->Cell()->Swap(duel->Grid()->GetCell(3, row));
    expect(Deadly, "and is back");
    brick->TakeDamage(brick->Life(), nullptr, true);
    expect(None, "it broke");
    // The pointer has to be the same object again, or the checks below would look at the wrong
    // brick. Nothing of its former sign may stick to it.
    ASSERT_EQ(AddBrick(3, row - 4, 50, Opponent()), brick) << "out of the pool";
    expect(None, "it is another one");

    brick->Cell()->Swap(duel->Grid()->GetCell(3, row));
    expect(Deadly, "which comes as far");
    duel->EndWith(MatchResult::Draw);
    expect(None, "the duel is over");
}

TEST_F(Arrivals, KeepTheirSignsWhileTheirSideMoves) {
    Begin();
    duel->SetCurrentPlayer(Opponent());
    const int health = Local()->Health();
    Brick* first = AddBrick(3, Row(Local(), 1), health, Opponent());
    AddBrick(4, Row(Local(), 2), health, Opponent());
    for (int x : {6, 7}) AddBrick(x, Row(Local(), 5), 5, Opponent(), ObjectType::ShootingBrick);
    Frames(1);
    EXPECT_EQ(CountSigns("Deadly"), 1);
    // Breaks the forecast just before the strikes: two shots and health - 3 add up to health - 1,
    // so he is left with one point.
    first->TakeDamage(3, nullptr, true);  // by the last ball
    duel->GoToState<GameplayStateSpecialBricks>();
    Frames(1);
    long skulls = 0;
    // Adds up the deadly marks at every poll until the strikes are through, so a mark that flashes
    // up for a single frame isn't missed.
    WaitUntil([&] { return skulls += CountSigns("Deadly") + IsEndForetold(Local()), Local()->Health() == 1; },
              "the strike", 5);
    EXPECT_EQ(skulls, 0) << "he survives the cannons and the first brick";
    // By then the second brick has moved up to the row before the edge, and his single point is no
    // match for it.
    WaitUntil([&] { return IsEndForetold(Local()); }, "the turn before the next shots", 5);
}

TEST_F(Arrivals, StayForetoldUntilTheLastBlowIsSeen) {
    const int cannons = 2;
    for (bool areCannonsEnough : {false, true}) {
        SCOPED_TRACE(areCannonsEnough);
        Begin();
        duel->SetCurrentPlayer(Opponent());
        const int health = Local()->Health();
        if (areCannonsEnough) Local()->DealDamage(health - cannons, DamageSourceType::Other, true);
        AddBrick(3, Row(Local(), 2), health, Opponent(), ObjectType::KnightBrick);
        AddBrick(4, Row(Local(), 1), health, Opponent());
        // This one is as strong against the opponent, but its side doesn't move in this turn, so
        // the opponent's end must not be shown.
        AddBrick(5, Row(Opponent(), 1), Opponent()->Health(), Local());
        for (int x = 6; x < 6 + cannons; ++x)
            AddBrick(x, Row(Local(), 5), 5, Opponent(), ObjectType::ShootingBrick);
        Frames(1);
        duel->GoToState<GameplayStateSpecialBricks>();
        // The first becomes false for good as soon as a mark is missing before the blow, the
        // second becomes true when his health is shown as zero. Either ends the wait, and the
        // check after it tells which one it was.
        bool isForetold = true, isSeen = false;
        Local()->onHealthValueChanged.Add(&listener,
                                          [&](PlayerController*, int left) { isSeen = left == 0; });
        WaitUntil(
            [&] { return isSeen || !(isForetold &= IsEndForetold(Local()) && IsEdgeInDanger(Local())); },
            "the last blow", 5);
        EXPECT_TRUE(isForetold);
        // One frame after the blow the signs and the edges are cleared, but the mark at his health
        // bar stays, although the duel hasn't ended yet.
        Frames(1);
        EXPECT_TRUE(IsEndForetold(Local())) << "it marks who has fallen";
        EXPECT_FALSE(IsEndForetold(Opponent()));
        for (const PlayerController* player : {Local(), Opponent()}) EXPECT_FALSE(IsEdgeInDanger(player));
        EXPECT_TRUE(Signs().empty());
        EXPECT_FALSE(duel->HasEnded());
    }
}

TEST_F(Arrivals, ShowWhichBrickStruckAndWhatItTook) {
    Begin();
    for (ObjectType kind : {ObjectType::Brick, ObjectType::KnightBrick, ObjectType::TankBrick}) {
        SCOPED_TRACE(int(kind));
        duel->Grid()->Clear();
        duel->SetCurrentPlayer(Opponent());
        const Brick* brick = AddBrick(3, Row(Local(), 1), 4, Opponent(), kind);
        // Read anew in each round, since the same duel goes on and the round before has taken four
        // points.
        const int health = Local()->Health();
        Frames(1);
        duel->GoToState<GameplayStateSpecialBricks>();
        Frames(1);
        EXPECT_EQ(SignOf(brick), Arriving) << "it is on its way";
        auto shownHealth = [] { return TextAt("Player/Health/Label"); };
        const std::string before = shownHealth();
        EXPECT_THAT(before, testing::StartsWith(ToText(health)));
        const Object* lost = nullptr;
        WaitUntil([&] { return (lost = Scenes::FindObject("LostHealth(Clone)")); }, "the strike", 3);
        EXPECT_EQ(lost->Get<Text>()->GetText(), "-4");
        // Row 0 serves as well as another here, because just the column decides the horizontal
        // place.
        EXPECT_EQ(lost->Position().x, duel->Grid()->GetWorldPosition(3, 0).x);
        EXPECT_EQ(Local()->Health(), health - 4);
        EXPECT_NE(shownHealth(), before) << "not before it is seen";
        EXPECT_FALSE(IsEdgeInDanger(Local()));
        // Lets the number disappear, or the search in the next round could find this one instead
        // of its own.
        Wait(2.5);
    }
}

TEST_F(Arrivals, BlowsSideBySideAreSeenAsOneNumber) {
    Begin();
    duel->Grid()->Clear();
    duel->SetCurrentPlayer(Opponent());
    // Columns 0 and 1 are neighbours and show 4 + 3 as one number, while column 4 stands apart
    // with its 2. Together they take the 9 points waited for.
    for (auto [x, life] : {std::pair(0, 4), {1, 3}, {4, 2}}) AddBrick(x, Row(Local(), 1), life, Opponent());
    const int health = Local()->Health();
    Frames(1);
    duel->GoToState<GameplayStateSpecialBricks>();
    WaitUntil([&] { return Local()->Health() == health - 9; }, "the strikes", 3);
    std::vector<std::string> seen;
    // The numbers are children of the pool's object even while they are shown, so the active ones
    // have to be picked out.
    for (Object* lost : Scenes::FindObject("Pool")->Children())
        if (lost->name == "LostHealth(Clone)" && lost->IsActive())
            seen.push_back(lost->Get<Text>()->GetText());
    EXPECT_THAT(seen, testing::UnorderedElementsAre("-7", "-2"));
}

TEST_F(Feedback, AScoreRisesAndGoesBackToThePool) {
    Load();
    std::vector<float> sizes;
    // The score is written with a separator for thousands. Its size grows from 100 to 1,000 but no
    // further up to 5,000.
    for (auto [score, text] : {std::pair(100, "+100"), {1000, "+1,000"}, {5000, "+5,000"}}) {
        Object* shown = Pool::Take("AddedScore");
        shown->Get<AddedScore>()->Initialize(score, {1, 2, 0});
        EXPECT_EQ(shown->Get<Text>()->GetText(), text);
        EXPECT_EQ(shown->Get<Text>()->Alpha(), 1);
        sizes.push_back(shown->Get<Text>()->size);
        Wait(0.5);
        EXPECT_EQ(shown->Get<Text>()->Alpha(), 1) << "there is no next one";
        // After 1.6 s in all it is back in the pool. Its last position can still be read there and
        // is one unit above the start at 2.
        Wait(1.1);
        EXPECT_TRUE(Pool::IsInPool(shown));
        EXPECT_FLOAT_EQ(shown->Position().y, 3);
    }
    EXPECT_LT(sizes[0], sizes[1]);
    EXPECT_EQ(sizes[1], sizes[2]);

    // Two scores at the same place: the older one has vanished after 0.3 s, although a lone one
    // was still fully visible after 0.5 s.
    Object* shown[] = {Pool::Take("AddedScore"), Pool::Take("AddedScore")};
    for (Object* score : shown) score->Get<AddedScore>()->Initialize(100, {});
    Wait(0.3);
    EXPECT_EQ(shown[0]->Get<Text>()->Alpha(), 0) << "it gives way to the next";
    EXPECT_EQ(shown[1]->Get<Text>()->Alpha(), 1);
}
}  // namespace
