#pragma once
#include <memory>
#include <string>
#include "protocol/config/item_records.h"
#include "protocol/player/items.h"
#include "base/ref.h"

struct Sprite;

// Something that a player can own: the catalogue's entry with what the configuration says of it.
class BaseItem : public Referable {
public:
    BaseItem(CatalogItem entry, ItemClass itemClass);

    const std::string& ItemId() const { return _entry.ItemId; }
    const std::string& DisplayName() const { return _entry.DisplayName; }
    const std::string& CatalogVersion() const { return _entry.CatalogVersion; }
    const std::string& Version() const { return _version; }
    ::ItemClass ItemClass() const { return _itemClass; }
    bool IsEnabled() const { return _isEnabled; }  // may be shown, and used by bots
    const Sprite* Icon() const { return _icon; }

    // Makes the right kind. None for an entry without use: of no or unknown class, or an avatar that the
    // configuration doesn't know.
    static std::shared_ptr<BaseItem> CreateItem(const CatalogItem& entry);

private:
    CatalogItem _entry;
    ::ItemClass _itemClass;
    bool _isEnabled = false;
    std::string _version;
    const Sprite* _icon;
};

class BallItem : public BaseItem {
public:
    BallItem(CatalogItem entry, const BallStat* stat);  // usual values without a stat

    const class BallStat& BallStat() const { return _stat; }
    int BounceCount() const { return _stat.BounceCount; }    // bricks and walls that a ball can hit
    int InitialCount() const { return _stat.InitialCount; }  // balls of the first volley
    float Size() const { return _stat.Size; }
    float Spinning() const { return _stat.Spinning; }
    int Rarity() const { return _stat.Rarity; }
    int Tier() const { return _stat.Tier; }

private:
    class BallStat _stat;
};

class AvatarItem : public BaseItem {
public:
    int Level = 0;  // upgrades done

    AvatarItem(CatalogItem entry, AvatarStat stat);

    const AvatarStat& Stat() const { return _stat; }
    const std::string& SkillId() const { return _stat.SkillId; }
    int Rarity() const { return _stat.Rarity; }
    int Tier() const { return _stat.Tier; }
    bool Droppable() const { return _stat.Droppable; }
    // A level beyond the last known one counts as that.
    int HealthAt(int level) const;
    float LuckAt(int level) const;
    int BonusBallsAt(int level) const;

private:
    AvatarStat _stat;
};
