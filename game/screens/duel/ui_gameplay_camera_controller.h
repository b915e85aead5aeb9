#pragma once
#include "engine/motion/curve.h"
#include "engine/objects/behaviour.h"

class FastLUTPostprocess;
class GameplayController;
class SceneDissolvePostprocess;

// Drains the colours from the picture as the player's health runs low. It stands on the camera of the match.
class UIGameplayCameraController : public Behaviour {
public:
    void Start() override;
    // Spare from here on: no caller in the game yet.
    void DissolveScene();

private:
    Ref<FastLUTPostprocess> _lutPostProcess;
    Curve _lutVisibilityPerLocalLife;  // over the share of the health
    Ref<SceneDissolvePostprocess> _sceneDissolvePostprocess;
    float _sceneDissolveTime = 2;  // seconds

    void Grade(GameplayController* controller);

    BOOST_DESCRIBE_CLASS(UIGameplayCameraController, (Behaviour), (DissolveScene), (),
                         (_lutPostProcess, _lutVisibilityPerLocalLife, _sceneDissolvePostprocess,
                          _sceneDissolveTime))
};
