#pragma once
#include <any>
#include <memory>
#include <optional>
#include <string>
#include <vector>
#include "base/event.h"
#include "match/player_type.h"
#include "match/skill_effect.h"
#include "protocol/config/object_type.h"
#include "protocol/config/skill_records.h"

class GridCell;
class GridController;
class PlayerController;

// A rule that changes the board in one step. All random choices come from the match's generator, so that both
// sides of a duel reach the same board. Its effect, the template "Skills/<Id>", then shows what it did; with
// one, a brick shows its old life and keeps its cell until the effect has reached it.
class Skill : public Referable {
public:
    template <class Record>
    class Factory;  // skills/skill_factory.h
    static constexpr const char* RESOURCESPATH = "Skills/";

    Event<> onEffectComplete;  // once for every use; it may come before Use returns
    int Level = 0;             // which entry of the value lists counts

    Skill(const SkillData& data, GameplayController* controller);
    Skill(const Skill&) = delete;
    ~Skill() override;  // the effect goes with it

    virtual const SkillData& Data() const = 0;
    const std::string& Id() const { return Data().Id; }
    const std::string& Key() const { return Data().Key; }
    const std::string& ClassName() const { return Data().ClassName; }
    int Value1() const { return ValueOf(Data().Value1); }
    int Value2() const { return ValueOf(Data().Value2); }
    int Value3() const { return ValueOf(Data().Value3); }
    SkillEffect* Effect() const { return _effect; }  // none without a template

    PlayerController* CurrentPlayer() const;
    PlayerType CurrentPlayerType() const;
    virtual PlayerType EnemyPlayerType() const = 0;

    virtual void Use() = 0;
    virtual bool Usable() const { return true; }

protected:
    using Bricks = std::vector<Brick*>;

    virtual void OnUse() = 0;  // the rule itself
    virtual void OnEffectComplete() { onEffectComplete(); }
    virtual int ValueOf(const std::vector<int>& values) const = 0;
    virtual void SkillUsed();  // completes a use that has no effect

    // A rule ends with one of these two. Without an effect they do nothing.
    void Show(std::any dataModel);
    void ShowNothing();  // it found no target

    // What the rule changed, for its effect. The effect shows at its end whatever it has not shown of these.
    HeldBrick Hold(Brick* brick);
    HeldBrick HitBrick(Brick* brick, int damage, bool removeFromCell);
    HeldBrick HealBrick(Brick* brick, int healAmount, bool limitLife, bool increaseMaxLife);
    Brick* CreateBrick(ObjectType type, int life, int maxLife, GridCell* cell, PlayerType owner,
                       bool forceTake = false);

    Bricks EnemyBricks() const;  // in the board's order
    Bricks OwnBricks() const;
    // The enemy's bricks by row and by column, the nearest to the current player first. No list is empty.
    std::vector<Bricks> GetEnemyHorizontalLines() const;
    std::vector<Bricks> GetEnemyVerticalLines() const;
    std::vector<Bricks> GetLivingEnemyColumns() const;  // without those that this use has broken
    size_t DrawIndex(size_t count) const;               // from the match's generator, below the count
    GridController* Grid() const;

    Ref<GameplayController> _gameplayController;

private:
    Ref<SkillEffect> _effect;
};

// An avatar's skill in a duel. The damage that its player deals charges it.
class SkillPVP : public Skill {
public:
    // What it needs on the board to be of any use.
    enum class SkillType { AffectOnEnemyBricks = 0, EffectOnPlayerBricks = 16, AffectOnAvatar = 256 };
    BOOST_DESCRIBE_NESTED_ENUM(SkillType, AffectOnEnemyBricks, EffectOnPlayerBricks, AffectOnAvatar)
    // How a bot chooses the moment for it.
    enum class AIStrategy { Default };
    BOOST_DESCRIBE_NESTED_ENUM(AIStrategy, Default)

    static inline Event<PlayerController*> OnSkillUsed;  // after the rule, and always before the completion

    SkillPVP(const SkillDataPVP& data, GameplayController* controller);

    const SkillData& Data() const override { return _data; }
    int DamageRequired() const { return _data.DamageRequired; }
    const std::string& DisplayName() const { return _data.DisplayName; }
    const std::string& Description() const { return _data.Description; }
    SkillType Type() const { return _skillType; }
    std::optional<AIStrategy> Strategy() const;                // none for a name that is no strategy
    int StrategyValue() const { return _data.StrategyValue; }  // percent
    PlayerType EnemyPlayerType() const override;

    void Use() override;
    // Spare from here on: no caller in the game yet.
    bool OptimalMomentToUseSkill() const;  // a bot's whim; in duels skills fire by themselves

protected:
    int ValueOf(const std::vector<int>& values) const override;
    void OnEffectComplete() override;

private:
    SkillDataPVP _data;
    SkillType _skillType = SkillType::AffectOnEnemyBricks;
    bool _isAnnounced = true, _completionWaits = false;
};
