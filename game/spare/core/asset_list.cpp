/*
 * Finds prefabs, sprites and textures by name. Each getter passes its list and its map to LookUp,
 * which fills the map on first use and then answers from it. CleanList changes only the lists, so
 * a map that is already filled stays as it was.
 */
#include "spare/core/asset_list.h"
#include <algorithm>
#include "base/log.h"
#include "base/register.h"
#include "engine/draw/sprite.h"
#include "engine/objects/object.h"

namespace {
const std::string& NameOfEntry(const Ref<Object>& entry) { return entry->name; }
const std::string& NameOfEntry(const Sprite* entry) { return entry->name; }
const std::string& NameOfEntry(const AssetList::NamedTexture& entry) { return entry.name; }

template <class T>
T LookUp(const std::vector<T>& list, std::optional<std::map<std::string, T>>& byName, const char* kind,
         const std::string& name, bool logError) {
    // The optional tells a map not yet built from an empty one, so a list is read, and its errors
    // logged, only once.
    if (!byName) {
        byName.emplace();
        // emplace keeps the first entry of a name: of two sprites named "ball", the second is only
        // logged.
        for (const T& entry : list) {
            if (!entry)
                LogError("Null ", kind, " in ", kind, "s list!");
            else if (!byName->emplace(NameOfEntry(entry), entry).second)
                LogError("Duplicated ", kind, " [", NameOfEntry(entry), "] in ", kind,
                         "s list! Duplicate wasn't added!");
        }
    }
    if (auto found = byName->find(name); found != byName->end()) return found->second;
    if (logError) LogError("No ", kind, " found with name: ", name);
    return {};
}

template <class T>
void Clean(std::vector<T>& list) {
    std::vector<T> kept;
    // Keeps first occurrences in their order. A texture listed under two names stays twice, since
    // NamedTexture compares both fields.
    for (const T& entry : list)
        if (entry && std::find(kept.begin(), kept.end(), entry) == kept.end()) kept.push_back(entry);
    list = std::move(kept);
}
}  // namespace

Object* AssetList::GetTemplate(const std::string& templateName, bool logError) {
    return LookUp(templates, _templatesDict, "prefab", templateName, logError);
}

const Sprite* AssetList::GetSprite(const std::string& spriteName, bool logError) {
    return LookUp(sprites, _spritesDict, "sprite", spriteName, logError);
}

const Texture* AssetList::GetTexture(const std::string& textureName, bool logError) {
    return LookUp(textures, _texturesDict, "texture", textureName, logError).texture;
}

void AssetList::CleanList() {
    Clean(sprites);
    Clean(templates);
    Clean(textures);
}

REGISTER(AssetList);
REGISTER(DeleteWhen);
