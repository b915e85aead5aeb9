#pragma once
#include <gmock/gmock.h>
#include "base/random.h"
#include "config/arena_set.h"
#include "engine/app/input.h"
#include "engine/scenes/resources.h"
#include "engine/scenes/scene.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text.h"
#include "match/board/grid_controller.h"
#include "match/match_mode.h"
#include "match/objects/brick.h"
#include "match/player_controller.h"
#include "pvp/gameplay_controller_pvp.h"
#include "pvp/shoot_pvp.h"
#include "testing/game_driver.h"
#include "tests/engine/engine_test.h"

// The two scenes of a duel as the game loads them, on a screen whose pixels are canvas units.
class DuelScreenTest : public EngineTest, public GameDriver {
protected:
    GameplayControllerPVP* duel = nullptr;
    Referable listener;

    void SetUp() override {
        EngineTest::SetUp();
        SharedRandom::Seed(1);
    }

    void Load(int width = 1080, int height = 1920) {
        Scenes::UnloadAll();
        Input::SetScreen(width, height);
        Resources::FindAsset<ArenaSet>("ArenaSet")->SelectArena("arena_1");
        Scenes::Load("UIGameplayPVP");
        Scenes::Load("GameplayPVP");
        duel = Scenes::FindFirst<GameplayControllerPVP>();
    }
    // With the greetings over, the slider in its place, and all the time of the turn left.
    void BeginOwnTurn(int width = 1080, int height = 1920) {
        Load(width, height);
        while (duel->StartingPlayer() != Local()) Load(width, height);
        Wait(5.5);
        duel->GoToState<GameplayStateShootPVP>();
        Wait(0.4);
    }

    PlayerController* Local() const { return duel->LocalPlayerController(); }
    PlayerController* Opponent() const { return Local()->Enemy; }
    static Object* Part(const std::string& path) {  // of the menu of the running duel, seen or not
        return Scenes::FindObject("Active/Match")->FindChild(path);
    }
    static std::string TextAt(const std::string& path) { return Part(path)->Get<Text>()->GetText(); }

    void Touch(TouchPhase phase, Vector2 pixels, long finger = 1) {
        Input::FeedTouch(finger, phase, pixels);
        Frames(1);
    }
    Brick* AddBrick(int x, int y, int life, PlayerController* owner, ObjectType type = ObjectType::Brick) {
        auto model = std::make_shared<BrickObjectModel>(type);
        model->Value = model->MaxValue = life;
        return static_cast<Brick*>(duel->Grid()->CreateArenaObject(model, x, y, owner->Type, false));
    }
};
