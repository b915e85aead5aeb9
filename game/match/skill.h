#pragma once
#include <string>
#include <vector>
#include "protocol/config/skill_records.h"
#include "base/event.h"
#include "match/player_type.h"

class Brick;
class GameplayController;
class GridController;
class PlayerController;

// A rule that changes the board in one step. All random choices come from the match's generator, so that both
// sides of a duel reach the same board.
class Skill : public Referable {
public:
    Event<> onEffectComplete;  // once for every use; it may come before Use returns
    int Level = 0;             // which entry of the value lists counts

    explicit Skill(GameplayController* controller);

    virtual const SkillData& Data() const = 0;
    const std::string& Id() const { return Data().Id; }
    const std::string& Key() const { return Data().Key; }
    const std::string& ClassName() const { return Data().ClassName; }
    virtual int Value1() const = 0;
    virtual int Value2() const = 0;
    virtual int Value3() const = 0;
    PlayerController* CurrentPlayer() const;
    PlayerType CurrentPlayerType() const;
    virtual PlayerType EnemyPlayerType() const = 0;

    virtual void Use() = 0;
    virtual bool Usable() const { return true; }

protected:
    virtual void OnUse() = 0;  // the rule itself
    void SkillUsed();

    void HitBrick(Brick* brick, int damage);
    void HealBrick(Brick* brick, int life, bool limitLife, bool increaseMaxLife);

    // The enemy's bricks by row and by column, the nearest to the current player first. No list is empty.
    std::vector<std::vector<Brick*>> GetEnemyHorizontalLines() const;
    std::vector<std::vector<Brick*>> GetEnemyVerticalLines() const;

    GridController* Grid() const;
    Ref<GameplayController> _gameplayController;
};

// An avatar's skill in a duel. The damage that its player deals charges it.
class SkillPVP : public Skill {
public:
    // What it needs on the board to be of any use.
    enum class SkillType { AffectOnEnemyBricks = 0, EffectOnPlayerBricks = 16, AffectOnAvatar = 256 };
    BOOST_DESCRIBE_NESTED_ENUM(SkillType, AffectOnEnemyBricks, EffectOnPlayerBricks, AffectOnAvatar)

    static Event<PlayerController*> OnSkillUsed;

    SkillPVP(SkillDataPVP data, GameplayController* controller);

    const SkillData& Data() const override { return _data; }
    int Value1() const override { return _data.Value1.at(size_t(Level)); }
    int Value2() const override { return _data.Value2.at(size_t(Level)); }
    int Value3() const override { return _data.Value3.at(size_t(Level)); }
    int DamageRequired() const { return _data.DamageRequired; }
    const std::string& DisplayName() const { return _data.DisplayName; }
    const std::string& Description() const { return _data.Description; }
    SkillType Type() const { return _skillType; }
    PlayerType EnemyPlayerType() const override;

    void Use() override;
    bool OptimalMomentToUseSkill() const;  // a bot asks it in each turn

private:
    SkillDataPVP _data;
    SkillType _skillType;
};
