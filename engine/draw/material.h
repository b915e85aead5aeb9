#pragma once
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include "engine/asset.h"
#include "engine/describe.h"

class Texture;

enum class BlendMode { Normal, Add };
BOOST_DESCRIBE_ENUM(BlendMode, Normal, Add)

// How something is drawn, beside its picture and colour. Shared by all that name it: copy it to change it for
// one.
class Material : public Asset {
public:
    BlendMode blend = BlendMode::Normal;

    // Textures by name. One that was set to none is there, too.
    bool HasTexture(std::string_view name) const { return _textures.find(name) != _textures.end(); }
    const Texture* GetTexture(std::string_view name) const {
        auto at = _textures.find(name);
        return at == _textures.end() ? nullptr : at->second;
    }
    void SetTexture(std::string name, const Texture* texture) { _textures[std::move(name)] = texture; }

private:
    std::map<std::string, const Texture*, std::less<>> _textures;

    BOOST_DESCRIBE_CLASS(Material, (Asset), (blend), (), ())
};
