#pragma once
#include "engine/motion/curve.h"
#include "match/skill.h"

class SpriteRenderer;
struct Sprite;

// Puts `Value2` new bricks with `Value1` life into free cells of the user's half; tanks in sudden death.
class SkillNewBricksWelcome : public SkillPVP {
public:
    using SkillPVP::SkillPVP;

protected:
    void OnUse() override;
};

// A train pulls in and throws each brick to its cell, in nine parts.
class EffectNewBricksWelcome : public SkillEffect {
public:
    struct DataModel {
        std::vector<HeldBrick> SpawnedBricks;
    };
    // World units: of a brick's nine parts, and of the train from the avatar.
    static constexpr float XAxisOffsetForBlueBlockParts[] = {-0.36f, 0, 0.36f},
                           YAxisOffsetForBlueBlockPartsList[] = {0.44f, 0.13f, -0.18f}, TrainOffset = 2.5f;

    const std::type_info& EffectType() const override { return typeid(DataModel); }

protected:
    Routine Animation() override;

private:
    Ref<SpriteRenderer> _trainHead;
    std::vector<Ref<SpriteRenderer>> _trainWagons;
    const Sprite *_blueTrainHead = nullptr, *_blueTrainWagon = nullptr;
    const Sprite *_redTrainHead = nullptr, *_redTrainWagon = nullptr;
    Color _bluePlayerColor, _redPlayerColor;
    Ref<Object> _blockPart, _glow;
    Curve _animationCurve;  // of a part's flight

    bool IsBlue() const;
    void InitTrain();
    void ThrowPart(Vector3 place, int number, std::vector<Object*>& parts);

    BOOST_DESCRIBE_CLASS(EffectNewBricksWelcome, (SkillEffect), (), (),
                         (_trainHead, _trainWagons, _blueTrainHead, _blueTrainWagon, _redTrainHead,
                          _redTrainWagon, _bluePlayerColor, _redPlayerColor, _blockPart, _glow,
                          _animationCurve))
};
