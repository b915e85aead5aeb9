#pragma once
#include <string>
#include <vector>
#include "base/describe.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/objects/behaviour.h"

class GameplayController;

// Shows the scenery of the arena that is played in, upright also in the turned view.
class PVPBackgroundController : public Behaviour {
public:
    struct BackgroundSprite {
        std::string ArenaId;
        std::string Background;  // a sprite; by name, so that only the one that is shown is read
        BOOST_DESCRIBE_CLASS(BackgroundSprite, (), (ArenaId, Background), (), ())
    };

    void Awake() override;
    void Start() override;

private:
    Ref<SpriteRenderer> _background;
    std::vector<BackgroundSprite> _backgroundSprites;

    const Sprite* BackgroundOf(GameplayController* controller) const;
    void OnGameStarted(GameplayController* controller);

    BOOST_DESCRIBE_CLASS(PVPBackgroundController, (Behaviour), (), (), (_background, _backgroundSprites))
};
