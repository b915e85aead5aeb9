#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>
#include "engine/objects/behaviour.h"

struct Sprite;
class Texture;

// Templates, sprites and textures by their names. The names of a kind are gathered at its first look-up: what
// is added later is not found.
class AssetList : public Behaviour {
public:
    struct NamedTexture {
        std::string name;
        const Texture* texture = nullptr;
        bool operator==(const NamedTexture&) const = default;
        explicit operator bool() const { return texture; }
    };
    std::vector<Ref<Object>> templates;
    std::vector<const Sprite*> sprites;
    std::vector<NamedTexture> textures;  // made by the game, so no scene can list them

    Object* GetTemplate(const std::string& templateName, bool logError = true);
    const Sprite* GetSprite(const std::string& spriteName, bool logError = true);
    const Texture* GetTexture(const std::string& textureName, bool logError = true);
    void CleanList();  // of repeated and missing entries

private:
    std::optional<std::map<std::string, Ref<Object>>> _templatesDict;
    std::optional<std::map<std::string, const Sprite*>> _spritesDict;
    std::optional<std::map<std::string, NamedTexture>> _texturesDict;

    BOOST_DESCRIBE_CLASS(AssetList, (Behaviour), (templates, sprites), (), ())
};

// Marks an object that the build for one shop would leave out. No build does.
class DeleteWhen : public Behaviour {
public:
    bool isOtherShop = true;
    bool ShouldDestroy() const { return false; }

    BOOST_DESCRIBE_CLASS(DeleteWhen, (Behaviour), (isOtherShop), (), ())
};
