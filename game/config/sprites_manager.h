#pragma once
#include <string_view>
#include <vector>
#include "engine/draw/material.h"
#include "engine/draw/sprite.h"
#include "protocol/config/item_records.h"

enum class SpriteType {
    Avatar,
    Ball,
    CurrencyPack,
    Chest,
    MiniReward,
    PowerUp,
    SkillIcon,
    ArenaIcon,
    Other,  // has no picture
    BallNonAtlassed,
    Character
};
BOOST_DESCRIBE_ENUM(SpriteType, Avatar, Ball, CurrencyPack, Chest, MiniReward, PowerUp, SkillIcon, ArenaIcon,
                    Other, BallNonAtlassed, Character)

// Pictures of items and their kin, by the item's id. None when there is no such picture.
class SpritesManager {
public:
    static const Sprite* GetSprite(std::string_view name);  // of any kind but loose balls, or a quest's task
    static const Sprite* GetSprite(SpriteType type, std::string_view name);
    static Material* GetBallMaterial(std::string_view name);  // the same for all balls
    // Spare from here on: no caller in the game yet.
    // Any other character than these, or none.
    static const Sprite* GetRandomCharacter(const std::vector<std::string>& excluded);
};

namespace SpriteTypeExtension {
SpriteType ToSpriteType(ItemClass itemClass);
}
