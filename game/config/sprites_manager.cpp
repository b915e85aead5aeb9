/*
 * Finds pictures by joining the folder of a kind with an item's id and looking up the resulting
 * path. A search by name alone goes through the kinds in turn, while the random character is drawn
 * from the avatars in the configuration. ToSpriteType picks the kind for an item's class, and
 * classes without one become Other, which leads to no picture.
 */
#include "config/sprites_manager.h"
#include <algorithm>
#include "base/random.h"
#include "config/init_data.h"
#include "engine/scenes/resources.h"

namespace {
// The art folder of each kind. "" has no sprite.
std::string_view Folder(SpriteType type) {
    // Each folder ends with "/", since the name is appended as it is: a ball "x" is looked up as
    // "ball/x".
    switch (type) {
        case SpriteType::Avatar:
        case SpriteType::Character: return "avatar/";  // the characters are those that one can play as
        case SpriteType::Ball: return "ball/";
        case SpriteType::CurrencyPack: return "currency_pack/";
        case SpriteType::Chest: return "chest/";
        case SpriteType::MiniReward: return "mini_reward/";
        case SpriteType::PowerUp: return "power_up/";
        case SpriteType::SkillIcon: return "skill_icon/";
        case SpriteType::ArenaIcon: return "arena_icon/";
        case SpriteType::BallNonAtlassed: return "ball_loose/";
        case SpriteType::Other: break;
    }
    return "";
}
}  // namespace

const Sprite* SpritesManager::GetSprite(std::string_view name) {
    // Relies on the order of the enum: only kinds before Other are tried, and the first hit wins,
    // so an id with both an avatar and a ball gives the avatar. A new kind that should be found by
    // name alone must stand before Other.
    for (int type = 0; type < int(SpriteType::Other); ++type)
        if (const Sprite* sprite = GetSprite(SpriteType(type), name)) return sprite;
    return Sprite::Find(Concat("quest/", name));
}

const Sprite* SpritesManager::GetSprite(SpriteType type, std::string_view name) {
    std::string_view folder = Folder(type);
    // Without this check a kind without a folder would be looked up by the bare name.
    return folder.empty() ? nullptr : Sprite::Find(Concat(folder, name));
}

Material* SpritesManager::GetBallMaterial(std::string_view) { return Resources::FindAsset<Material>("Ball"); }

const Sprite* SpritesManager::GetRandomCharacter(const std::vector<std::string>& excluded) {
    auto* initData = Resources::FindAsset<InitData>("InitData");
    if (!initData) return nullptr;
    std::vector<const Sprite*> characters;
    // Avatars without a picture are left out before the draw, so that it can't land on a missing
    // one.
    for (const AvatarStat& avatar : initData->AvatarStats.AvatarStats)
        if (std::find(excluded.begin(), excluded.end(), avatar.Id) == excluded.end())
            if (const Sprite* sprite = GetSprite(SpriteType::Character, avatar.Id))
                characters.push_back(sprite);
    // An empty list has no valid index to draw.
    return characters.empty() ? nullptr : characters[size_t(SharedRandom::Range(0, int(characters.size())))];
}

SpriteType SpriteTypeExtension::ToSpriteType(ItemClass itemClass) {
    switch (itemClass) {
        // Balls as items use the loose pictures, which the search by name alone doesn't reach.
        case ItemClass::Ball: return SpriteType::BallNonAtlassed;
        case ItemClass::Avatar: return SpriteType::Avatar;
        case ItemClass::SCPack:
        case ItemClass::HCPack: return SpriteType::CurrencyPack;
        case ItemClass::PowerUp: return SpriteType::PowerUp;
        default: return SpriteType::Other;
    }
}
