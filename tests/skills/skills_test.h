#pragma once
#include <bit>
#include "base/guid.h"
#include "config/arena_set.h"
#include "config/init_data.h"
#include "engine/scenes/resources.h"
#include "engine/scenes/scene.h"
#include "engine/ui/text.h"
#include "match/aiming/shoot_handler.h"
#include "match/board/grid_controller.h"
#include "match/match_mode.h"
#include "match/objects/brick.h"
#include "match/player_controller.h"
#include "pvp/gameplay_controller_pvp.h"
#include "pvp/lineup.h"
#include "pvp/shoot_pvp.h"
#include "tests/engine/engine_test.h"

// The real scene of a duel, at the beginning of the first turn, with its board cleared. Effects show nothing
// until the test lets frames pass.
class SkillsTest : public EngineTest {
protected:
    static constexpr const char* hitTwice = "Brick wants to be destroyed twice";
    static constexpr double frame = 0.05;  // seconds

    Ref<GameplayControllerPVP> duel;
    GridController* grid = nullptr;
    PlayerController *user = nullptr, *enemy = nullptr;
    Referable listener;

    void TearDown() override {
        Lineup::local = Lineup::opponent = {};
        EngineTest::TearDown();
    }

    static InitData& Data() { return *Resources::FindAsset<InitData>("InitData"); }

    void Begin(PlayerType side = PlayerType::Bottom, const std::string& avatar = "wolvane") {
        Scenes::UnloadAll();
        Lineup::local = Lineup::opponent = Lineup{avatar};
        Resources::FindAsset<ArenaSet>("ArenaSet")->SelectArena("arena_1");
        Scenes::Load("GameplayPVP");
        Frames(1);
        duel = Scenes::FindFirst<GameplayControllerPVP>();
        grid = duel->Grid();
        user = side == PlayerType::Bottom ? duel->BottomPlayer() : duel->TopPlayer();
        enemy = user->Enemy;
        for (PlayerController* player : {user, enemy}) player->SetIsLocal(true);  // no bot shoots
        duel->SetCurrentPlayer(user);
        Frames(25, frame);  // the charge is set to 0 after a second
        duel->GoToState<GameplayStateShootPVP>();
        grid->Clear();
    }

    // Rows of words, from the enemy's edge to the user's: "5" is an enemy brick, "u5" one of the user's, "."
    // a free cell. A letter behind says that it is a bomb (b), shielded (s), shooting (g) or a tank (t).
    void Lay(const std::string& board) {
        int x = 0, row = 0;
        std::istringstream words(board);
        for (std::string word; words >> word; ++x) {
            if (word == "/") x = -1, ++row;
            if (word == "/" || word == ".") continue;
            auto model = std::make_shared<BrickObjectModel>();
            for (auto [letter, type] : kinds)
                if (word.back() == letter) model->Type = type;
            bool isOwn = word[0] == 'u';
            model->Value = std::stoi(word.substr(isOwn));
            model->MaxValue = 2 * model->Value;
            grid->CreateArenaObject(model, x, Row(row), (isOwn ? user : enemy)->Type, false);
        }
    }

    // In the same form, as the rules have it, without free cells at the ends.
    std::string Board() const {
        std::string board;
        for (int row = 0; row < grid->Height(); ++row) {
            for (GridCell* cell : grid->GetHorizontalLine(Row(row))) {
                if (!cell->ContainsBrick()) {
                    board += cell->Taken() ? "* " : ". ";
                    continue;
                }
                auto* brick = static_cast<Brick*>(cell->ArenaObject());
                board += Concat(brick->Owner() == user->Type ? "u" : "", brick->Life());
                for (auto [letter, type] : kinds)
                    if (brick->objectType() == type) board += letter;
                board += ' ';
            }
            while (board.ends_with(". ")) board.resize(board.size() - 2);
            board += "/ ";
        }
        return board.substr(0, board.find_last_not_of("/ ") + 1);
    }

    int Row(int fromEnemy) const {
        return user->Type == PlayerType::Bottom ? fromEnemy : grid->Height() - 1 - fromEnemy;
    }

    template <class Record>
    auto Make(std::vector<Record> records, const std::string& id, int value1, int value2) {
        for (Record& record : records) record.Value1 = {value1}, record.Value2 = {value2};
        return Skill::Factory<Record>(records).GetSkill(id, duel, 0);
    }
    std::unique_ptr<SkillPVP> Make(const std::string& id, int value1, int value2) {
        return Make(Data().SkillsPVP.SkillsPVP, id, value1, value2);
    }

    // Lets its whole play pass, and its aftermath. Answers how often it completed.
    int PlayOut(Skill& skill) {
        int completions = 0;
        Referable counter;
        skill.onEffectComplete.Add(&counter, [&] { ++completions; });
        skill.Use();
        for (int i = 0; i < 1000 && skill.Effect() && skill.Effect()->IsPlaying(); ++i) Frames(1, frame);
        Frames(40, frame);
        return completions;
    }

    // All that is seen stands in its cell, at full size, and shows the life that it has. The side of one who
    // has lost has fallen.
    void ExpectPicturesAgree(PlayerType loser = PlayerType::None) const {
        for (ArenaObject* object : Scenes::FindAll<ArenaObject>())
            EXPECT_TRUE(object->Cell()) << object->object->name << " is in no cell";
        for (const auto& cell : grid->Cells()) {
            if (!cell->Taken()) continue;
            SCOPED_TRACE(Concat("at ", cell->X(), ", ", cell->Y()));
            Object* object = cell->ArenaObject()->object;
            EXPECT_TRUE(object->IsActive());
            EXPECT_LT((object->LocalPosition() - grid->GetWorldPosition(cell.get())).Length(), 0.001f);
            if (cell->ArenaObject()->Owner() != loser) {
                EXPECT_NEAR(object->LocalScale().x, 1, 0.001f);
            }
            auto* brick = object->Get<Brick>();
            if (!brick || brick->objectType() == ObjectType::DefenseBrick) continue;
            EXPECT_GT(brick->Life(), 0);
            EXPECT_EQ(object->FindInChildren<Text>()->GetText(), ToText(brick->Life()));
        }
    }

    // Effects with all their props, at rest or not.
    static size_t EffectParts(const Object* from = SkillHolderGame::SkillContenTransform) {
        size_t count = 1;
        for (const Object* child : from->Children()) count += EffectParts(child);
        return count;
    }

private:
    static constexpr std::pair<char, ObjectType> kinds[] = {{'b', ObjectType::BombBrick},
                                                            {'s', ObjectType::ShieldedBrick},
                                                            {'g', ObjectType::ShootingBrick},
                                                            {'t', ObjectType::TankBrick}};
};
