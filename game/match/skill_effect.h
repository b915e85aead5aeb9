#pragma once
#include <any>
#include <typeinfo>
#include <vector>
#include "base/event.h"
#include "engine/objects/object.h"
#include "match/objects/held_object.h"
#include "match/player_type.h"

class ArenaObject;
class Brick;
class GameplayController;

// A brick that an effect has yet to reach. An explosion may take it first, and the pool may give it out
// again: then it reads as none, and only its place remains.
class HeldBrick {
public:
    Vector3 place;  // of its cell when it was taken hold of, in the world

    HeldBrick() = default;
    explicit HeldBrick(Brick* brick);

    Brick* Get() const;
    explicit operator bool() const { return Get() != nullptr; }

    // These pass over one that is gone. A brick that shows no life breaks.
    void ShowNextHit() const;
    void ShowLife() const;  // as it is now, with all hits
    void SetVisible(bool visible) const;

private:
    HeldObject _brick;
};

// The show of a skill. It decides nothing: the rule has changed the board before it begins. A kind of effect
// names its data model and tells its play as one routine; the use is complete when that ends. What the play
// spawned is gone then, and what it left unshown is shown.
//
// Props are inactive children of the effect's template, of which it spawns copies.
class SkillEffect : public Behaviour {
public:
    struct EffectDataModel {};

    Event<> onComplete;  // once for every use

    void Initialize(std::string skillId, GameplayController* controller);
    void Owe(ArenaObject* changed);  // by the rule, before Use
    void Use(std::any dataModel);
    void EffectCompleted();  // only the first call of a use counts
    void Dismiss();          // its skill is gone: it ends without a completion, and is destroyed
    bool IsPlaying() const { return _effectDataModel.has_value(); }
    virtual const std::type_info& EffectType() const { return typeid(EffectDataModel); }
    // Spare from here on: no caller in the game yet.
    void CallCompleteAfterDelay(float seconds);  // and not when the animation ends

protected:
    virtual Routine Animation() = 0;
    virtual void OnEffectComplete() {}

    // A copy: the stored one ends with the use.
    template <class DataModel>
    DataModel EffectModel() const {
        return std::any_cast<DataModel>(_effectDataModel);
    }

    PlayerType GetPlayerType() const;  // who uses it; None in a mission
    float Forward() const;             // +1 where the user's enemy is above him in the world, or -1
    Vector3 GetAvatarPosition() const;
    float HalfHeight() const;         // of the view
    static float UprightAngle();      // for this device's player
    void Rotate(Object* node) const;  // its top points from the user to his enemy
    static float AngleOfTop(Vector2 direction);
    static void CameraShake(float seconds);
    void ShowOwnBricks();  // the turn has faded them; they fade again at the end

    Object* Spawn(Object* prop, Vector3 place);  // upright; until the use ends
    Object* Burst(Object* prop, Vector3 place);  // upright; it fades by itself, also after the use

    Ref<GameplayController> _gameplayController;
    Ref<Object> _effectContainer;       // its figure, if it has one: shown upright during a use
    bool contentActiveOnAwake = false;  // shows the figure also before the first use

private:
    Ref<Object> _windUp;  // a prop that bursts at the avatar as the use begins
    std::string _skillId;
    std::any _effectDataModel;
    std::vector<HeldObject> _owed;
    std::vector<Ref<Object>> _spawned, _bursts;
    bool _showsOwnBricks = false, _isTurned = false, _completesLater = false;

    Routine Play();
    Routine Delay(float seconds);
    Object* CopyProp(Object* prop, Vector3 place, Object* parent);
    void FollowView();
    void ShowWhatIsOwed();
    void FadeOwnBricksAgain();

    BOOST_DESCRIBE_CLASS(SkillEffect, (Behaviour), (), (_effectContainer, contentActiveOnAwake), (_windUp))
};

// The place in a match's scene under which all effects play.
class SkillHolderGame : public Behaviour {
public:
    static Ref<Object> SkillContenTransform;

    void Awake() override;

    BOOST_DESCRIBE_CLASS(SkillHolderGame, (Behaviour), (), (), ())
};
