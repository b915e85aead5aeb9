#include "config/arena_set.h"
#include "engine/app/input.h"
#include "engine/scenes/resources.h"
#include "engine/scenes/scene.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "match/player_controller.h"
#include "pvp/gameplay_controller_pvp.h"
#include "tests/engine/ui_test.h"

// The scenes of a duel as the game loads them.
class DuelInterface : public EngineTest {
protected:
    GameplayControllerPVP* duel;

    void SetUp() override {
        EngineTest::SetUp();
        Input::SetScreen(540, 960);
        Resources::FindAsset<ArenaSet>("ArenaSet")->SelectArena("arena_1");
        Scenes::Load("UIGameplayPVP");
        Scenes::Load("GameplayPVP");
        duel = Scenes::FindFirst<GameplayControllerPVP>();
        Frames(60 * 3);
    }
    static Object* Find(const char* path) {
        return Scenes::Find("UIGameplayPVP")->Roots()[0]->FindChild(path);
    }
    static std::string TextAt(const char* path) { return Find(path)->Get<Text>()->GetText(); }
};

TEST_F(DuelInterface, ShowsBothSidesAndFollowsTheirHealth) {
    PlayerController* opponent = duel->TopPlayer();
    EXPECT_EQ(TextAt("Opponent/Name"), opponent->PlayerProps().Name);
    EXPECT_EQ(TextAt("Player/Balls/Label"), std::to_string(duel->BottomPlayer()->RemainingBalls()));
    EXPECT_TRUE(TextAt("Round/Label").starts_with("1/"));

    int left = opponent->Health() / 2;
    opponent->DealDamage(opponent->Health() - left, DamageSourceType::Other, true);
    Frames(60 * 2);
    EXPECT_EQ(TextAt("Opponent/Health/Label"), std::to_string(left));
    float share = float(left) / float(opponent->MaxHealth());
    EXPECT_FLOAT_EQ(Find("Opponent/Health/Fill")->Get<Image>()->fillAmount, share);
    EXPECT_FLOAT_EQ(Find("Opponent/Health/Loss")->Get<Image>()->fillAmount, share);
    EXPECT_FLOAT_EQ(Find("Player/Health/Fill")->Get<Image>()->fillAmount, 1);
}

TEST_F(DuelInterface, TheEndOffersAnotherDuel) {
    EXPECT_FALSE(Find("End")->IsActive());
    duel->Surrender();
    Frames(60 * 5);
    ASSERT_TRUE(Find("End")->IsActive());
    EXPECT_EQ(TextAt("End/Panel/Emblem/Label"), "Defeat");

    Vector2 button{270, 480 - 225 / 2.0f};
    Input::FeedTouch(1, TouchPhase::Began, button);
    Frames(1);
    Input::FeedTouch(1, TouchPhase::Ended, button);
    Frames(60 * 4);
    EXPECT_FALSE(Find("End")->IsActive());
    EXPECT_TRUE(duel->IsRematch());
    EXPECT_FALSE(duel->HasEnded());
}
