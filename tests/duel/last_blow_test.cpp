/*
 * Checks the show after the final blow, in which the loser's bricks fall and the winner's portrait
 * jumps while the rules stand still. Begin fills the board, Fell makes one side lose, and Rules
 * writes the model down as text to compare before and after. IsInPlace and IsPortraitAtRest look
 * at the displayed objects instead, which may move while the model does not. The tests vary who
 * loses, how the duel ends, and the moment at which a rematch or an unloading cuts in.
 */
#include <map>
#include "engine/draw/particles.h"
#include "engine/ui/image.h"
#include "match/skill.h"
#include "pvp/end_game_pvp.h"
#include "pvp/lineup.h"
#include "screens/duel/players/ui_player_pvp_panel.h"
#include "tests/duel/duel_screen_test.h"

namespace {
class LastBlowTest : public DuelScreenTest {
protected:
    // Both sides have some of everything, and one of them is about to lose.
    void Begin() {
        BeginOwnTurn();
        duel->Grid()->Clear();
        // Each side gets two full rows: 8 and 4 are the local player's, 6 and 2 the opponent's.
        // The fall test relies on exactly two rows a side.
        for (int x = 0; x < 9; ++x) {
            AddBrick(x, 8, 5, Local(), x % 2 ? ObjectType::HalfBrick : ObjectType::TankBrick);
            AddBrick(x, 6, 5, Opponent());
            AddBrick(x, 2, 5, Opponent(), x % 2 ? ObjectType::KnightBrick : ObjectType::ShieldedBrick);
            AddBrick(x, 4, 5, Local());
        }
        Wait(0.5);
    }
    void Fell(PlayerController* loser) {
        // The blow has to come in the enemy's turn, so he is made the current player first.
        duel->SetCurrentPlayer(loser->Enemy);
        loser->DealDamage(loser->Health(), DamageSourceType::Brick, true);
        duel->GoToState<GameplayStateEndGamePVP>();
        // A failed ASSERT leaves only Fell, and the calling test runs on.
        ASSERT_TRUE(duel->HasEnded());
    }
    // All that the rules know.
    std::string Rules() const {
        // As one text, a single comparison covers turn, state, players and board, and a failure
        // prints both versions.
        std::string text = Concat(duel->CurrentTurn(), " ", duel->CurrentStateIndex());
        for (const PlayerController* player : duel->Players())
            text += Concat(" ", player->Health(), "/", player->Score(), "/", player->DamageDone());
        for (const auto& cell : duel->Grid()->Cells())
            if (const ArenaObject* object = cell->ArenaObject())
                text += Concat(" ", object->ArenaObjectID(), ":", object->Model()->Value, ":",
                               int(object->Owner()), ":", object->Model()->PositionX, ",",
                               object->Model()->PositionY);
        return text;
    }
    std::vector<Brick*> BricksOf(PlayerController* player) const {
        return duel->Grid()->GetObjectsOfType<Brick>(player->Type);
    }
    // Compares exactly, without tolerance, so a brick must be put back and not merely come close.
    // Rotation is not looked at; the rematch test checks it on its own.
    static bool IsInPlace(const Brick* brick) {
        return brick->object->LocalPosition() ==
                   brick->Controller()->Grid()->GetWorldPosition(brick->Cell()) &&
               brick->object->LocalScale() == Vector3(1, 1, 1);
    }
    static Object* Portrait(bool isLocal) {
        return Part(isLocal ? "Player" : "Opponent")->Get<UIPlayerPVPPanel>()->Portrait();
    }
    // A material left on a single image is enough to fail, as is any leftover shift, turn or
    // scale.
    static bool IsPortraitAtRest(const Object* portrait) {
        for (const Image* image : portrait->FindAllInChildren<Image>(true))
            if (image->material) return false;
        return portrait->Rect()->AnchoredPosition() == Vector2{} && portrait->LocalAngle() == 0 &&
               portrait->LocalScale() == Vector3(1, 1, 1);
    }
};

TEST_F(LastBlowTest, TheLosersSideFallsFromItsEdgeOnWhileTheRulesStandStill) {
    for (bool isRotated : {false, true})
        for (bool hasWon : {true, false}) {
            SCOPED_TRACE(Concat(isRotated ? "turned view, " : "", hasWon ? "won" : "lost"));
            MatchMode::isRotated = isRotated;
            Begin();
            PlayerController* loser = hasWon ? Opponent() : Local();
            Fell(loser);
            const std::string rules = Rules();
            // Drawn from a temporary Random, and compared with the same draw after the show: the
            // show must not use up numbers of the duel's own generator.
            const int random = Random(duel->Random()).Next();

            std::map<int, double> starts;  // by the distance from his edge
            double end = 0;
            int stillFrames = 0;
            Vector2 lastPlace;
            // Advances one frame at a time, so every frame of the three seconds is examined.
            for (const double start = Time::Now(); Time::Now() < start + 3; Frames(1)) {
                for (const Brick* brick : BricksOf(loser)) {
                    const int edge = duel->Grid()->GetMaxLineIndex(loser->Type);
                    // try_emplace keeps the first time for a distance, so each row is noted when
                    // its first brick leaves its place.
                    if (!IsInPlace(brick))
                        starts.try_emplace(std::abs(edge - brick->Cell()->Y()), Time::Now() - start);
                    // Overwritten as long as any brick has a size, so it ends up as the last
                    // moment before all have vanished.
                    if (brick->object->LocalScale() != Vector3{}) end = Time::Now() - start;
                }
                // Portrait takes isLocal, so hasWon picks the winner's portrait in both cases, and
                // !hasWon below picks the loser's.
                const Vector2 place = Portrait(hasWon)->Rect()->AnchoredPosition();
                // exchange hands back the previous place while storing the new one, so places 3,
                // 3, 5 add one still frame.
                stillFrames += place == std::exchange(lastPlace, place);
                ASSERT_EQ(Rules(), rules);
            }
            // Two rows give two distances. The map is sorted by them, so begin() is the row
            // nearest the edge and has to start first.
            ASSERT_EQ(starts.size(), 2u);
            EXPECT_LT(starts.begin()->second, starts.rbegin()->second);
            EXPECT_THAT(end, testing::AllOf(testing::Gt(0.7), testing::Lt(1.6)));
            for (const Brick* brick : BricksOf(loser->Enemy)) EXPECT_TRUE(IsInPlace(brick));
            EXPECT_EQ(Random(duel->Random()).Next(), random);
            EXPECT_LT(stillFrames, 10) << "the winner jumps as long as the loser speaks";
            EXPECT_TRUE(Portrait(!hasWon)->FindChild("Picture")->Get<Image>()->material);
        }
}

TEST_F(LastBlowTest, BurstsTheEdgeAlsoWhenASkillStrikes) {
    for (bool isSkill : {false, true}) {
        Begin();
        // The skill's case passes false and raises the health event in a separate step; the bursts
        // must come either way.
        Opponent()->DealDamage(Opponent()->Health(), DamageSourceType::Other, !isSkill);
        if (isSkill) Opponent()->InvokeHealthChangedEvent(Opponent()->Health());  // once its show has hit
        Wait(0.3);
        const auto bursts = Scenes::FindAll<ParticleSystem>();
        // The projection compares object names, and one burst is expected for each column.
        EXPECT_EQ(std::ranges::count(bursts, "EnemyBrickBreak(Clone)",
                                     [](const ParticleSystem* burst) { return burst->object->name; }),
                  duel->Grid()->Width())
            << (isSkill ? "by a skill" : "by a brick");
    }
}

TEST_F(LastBlowTest, ASkillThatStillPlaysBringsNobodyBack) {
    // The static lineup is in force only while Begin runs, and is reset at once so that it cannot
    // leak into later tests.
    Lineup::local = Lineup{"sandrel"};
    Begin();
    Lineup::local.reset();
    // Exactly the required damage fills the charge, so the shooting state can start the skill.
    Local()->SetDamageDone(Local()->CurrentSkill()->DamageRequired());
    duel->GoToState<GameplayStateShootPVP>();
    Wait(0.3);
    // Unless the effect is really playing at the surrender, the checks below would prove nothing.
    ASSERT_TRUE(Local()->CurrentSkill()->Effect()->IsPlaying());
    duel->Surrender();
    Wait(4);
    EXPECT_FALSE(Local()->CurrentSkill()->Effect()->IsPlaying());
    // Every brick must have stayed at zero size, so the effect may not have scaled any of them
    // back up.
    for (const Brick* brick : BricksOf(Local())) EXPECT_EQ(brick->object->LocalScale(), Vector3{});
}

TEST_F(LastBlowTest, TheRematchFindsEverythingWhole) {
    // The fall takes between 0.7 and 1.6 seconds, so these moments cover its start, its course and
    // the time after it.
    for (double moment : {0.0, 0.1, 0.5, 1.0, 4.0}) {
        SCOPED_TRACE(moment);
        Begin();
        Fell(Local());
        Wait(moment);
        duel->Restart();
        // The restart need not be complete when Restart returns, so this waits for a running duel
        // with bricks.
        WaitUntil([&] { return !duel->HasEnded() && !BricksOf(Local()).empty(); }, "the first bricks");
        EXPECT_TRUE(IsPortraitAtRest(Portrait(true)) && IsPortraitAtRest(Portrait(false)));
        duel->Grid()->Clear();
        // Out of the pool, where those that fell lie on top.
        for (ObjectType kind : {ObjectType::Brick, ObjectType::HalfBrick, ObjectType::TankBrick})
            for (int x = 0; x < 9; ++x) AddBrick(x, 5 + int(kind) % 3, 5, Local(), kind);
        Wait(2);
        for (const Brick* brick : BricksOf(Local())) {
            EXPECT_TRUE(IsInPlace(brick)) << brick->object->name;
            // Checked here because IsInPlace ignores rotation.
            EXPECT_EQ(brick->object->LocalAngle(), 0) << brick->object->name;
        }
    }
}

TEST_F(LastBlowTest, LeavingInTheMiddleMeetsNoFault) {
    // Whichever scene goes first, the other has to run 20 frames without it, at four moments of
    // the show.
    for (const char* first : {"GameplayPVP", "UIGameplayPVP"})
        for (double moment : {0.0, 0.1, 0.8, 2.0}) {
            Begin();
            Fell(Opponent());
            Wait(moment);
            Scenes::Unload(first);
            Frames(20);
            Scenes::UnloadAll();
            Frames(20);
        }
}

// Who surrenders, or leaves, loses without a blow; and nobody falls in a draw, or while nobody knows who has
// lost.
TEST_F(LastBlowTest, OnlyALoserFalls) {
    struct Case {
        const char* name;
        MatchResult result;
        bool isUndecided, localFalls, opponentFalls;
    } cases[] = {{"the opponent leaves", MatchResult::Win, false, false, true},
                 {"surrender", MatchResult::Lose, false, true, false},
                 {"draw", MatchResult::Draw, false, false, false},
                 {"the line is dead", MatchResult::Draw, true, false, false}};
    // The last two cases share the result Draw and differ only in IsUndecided.
    for (auto [name, result, isUndecided, localFalls, opponentFalls] : cases) {
        SCOPED_TRACE(name);
        Begin();
        duel->PvpGameInfo()->IsUndecided = isUndecided;
        duel->DisconnectAndEndGame(result, PlayerQuitReason::Surrendered);
        Wait(2);
        auto hasFallen = [&](PlayerController* player) {
            // Fallen means that not one brick is in place. An empty list would count as fallen
            // too, so this needs the rows from Begin.
            return std::ranges::none_of(BricksOf(player), &LastBlowTest::IsInPlace);
        };
        EXPECT_EQ(hasFallen(Local()), localFalls);
        EXPECT_EQ(hasFallen(Opponent()), opponentFalls);
    }
}
}  // namespace
