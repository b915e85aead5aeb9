#pragma once
#include <optional>
#include "base/math/vector.h"
#include "profile/items/base_item.h"
#include "protocol/config/skill_records.h"

// An item that can be marked as the chosen one, and tells nobody else of it.
class SelectableItem : public BaseItem {
public:
    using BaseItem::BaseItem;

    virtual bool Selected() const { return _selected; }
    virtual void Select();
    virtual void Deselect();
    void OnAddedInstanceToInventory(const ItemInstance& instance, bool bought, bool initialized) override;

private:
    bool _selected = false;
};

// What balls and avatars share: they are locked until found, and one of each kind is taken into a duel.
class CollectibleItem : public SelectableItem, public ISelectableItem, public IUnlockableItem {
public:
    using SelectableItem::SelectableItem;

    bool Selected() const override { return SelectableItem::Selected(); }
    void Select() override { SelectableItem::Select(); }
    void Deselect() override { SelectableItem::Deselect(); }

    bool Unlocked() const override { return _unlocked; }
    bool DisplayIndicator() const override { return _displayIndicator; }
    void SetDisplayIndicator(bool display) override { _displayIndicator = display; }
    void Lock() override;
    void Unlock() override;

private:
    bool _unlocked = false, _displayIndicator = false;
};

class BallItem : public CollectibleItem, public IUsableItem {
public:
    BallItem(CatalogItem entry, const BallStat* stat);  // usual values without a stat

    const struct BallStat& BallStat() const { return _stat; }
    int BounceCount() const { return _stat.BounceCount; }    // bricks and walls that a ball can hit
    int InitialCount() const { return _stat.InitialCount; }  // balls of the first volley
    float Size() const { return _stat.Size; }
    float Spinning() const { return _stat.Spinning; }
    int Rarity() const { return _stat.Rarity; }
    int Tier() const { return _stat.Tier; }
    bool IsDefault() const { return Rarity() == 1 && Tier() == 0; }
    bool IsEvent() const { return Rarity() == 4; }

    void IncreaseCount(int count);
    bool CanBeUsed(int amount) const override;  // the default ball is never used up
    void Use(int amount) override;
    // Spare from here on: no caller in the game yet.
    Vector3 IconScale() const { return {_stat.Size, _stat.Size, _stat.Size}; }

private:
    struct BallStat _stat;
};

class AvatarItem : public CollectibleItem {
public:
    static inline Event<AvatarItem*, int> onAvatarUpgraded;  // with the coins paid, before the level rises

    int Level = 0;  // upgrades done

    AvatarItem(CatalogItem entry, AvatarStat stat, RarityUpgradeCost upgradeCost);

    const AvatarStat& Stat() const { return _stat; }
    const std::string& AvatarId() const { return _stat.Id; }
    const std::string& SkillId() const { return _stat.SkillId; }
    int Rarity() const { return _stat.Rarity; }
    int Tier() const { return _stat.Tier; }
    bool Droppable() const { return _stat.Droppable; }
    int Health() const { return HealthAt(Level); }
    float Luck() const { return LuckAt(Level); }
    // A level beyond the last known one counts as that.
    int HealthAt(int level) const;
    float LuckAt(int level) const;
    int BonusBallsAt(int level) const;

    // It reads the cards toward the next level, but is written as all cards ever received: never add to what
    // you read.
    int Count() const override;
    void SetCount(int count) override;

    const RarityUpgradeCost& UpgradeTable() const { return _upgradeCost; }
    int MaxLevel() const { return int(_upgradeCost.AmountToUpgrade.size()); }
    bool IsMaxed() const { return Level >= MaxLevel(); }
    int AmountToUpgrade() const;  // cards for the next level; 0 when maxed
    int UpgradeCost() const;      // coins for it
    bool HasAllCards() const;     // for his last upgrade, too
    bool IsUpgradeable() const { return Unlocked() && !IsMaxed() && Count() >= AmountToUpgrade(); }
    void Upgrade();  // when the backend has
    void HandleInstanceCustomData(const std::map<std::string, std::string>& customData) override;

private:
    AvatarStat _stat;
    RarityUpgradeCost _upgradeCost;
};

// A skill of the missions, bought by the piece.
class SkillItem : public BaseItem, public IUsableItem {
public:
    SkillItem(CatalogItem entry, ::ItemClass itemClass, const SkillDataPVE* data);

    const SkillDataPVE* Data() const { return _data ? &*_data : nullptr; }  // none for an unknown skill
    std::string Id() const { return _data ? _data->Id : ""; }
    bool CanBeUsed(int amount) const override { return Count() >= amount; }
    void Use(int amount) override;

private:
    std::optional<SkillDataPVE> _data;
};

class PowerUpItem : public SkillItem {
public:
    PowerUpItem(CatalogItem entry, const SkillDataPVE* data)
        : SkillItem(std::move(entry), ItemClass::PowerUp, data) {}
};

class BoosterItem : public SkillItem {
public:
    BoosterItem(CatalogItem entry, const SkillDataPVE* data)
        : SkillItem(std::move(entry), ItemClass::Booster, data) {}
};
