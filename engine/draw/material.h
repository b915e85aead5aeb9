#pragma once
#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>
#include "base/describe.h"
#include "base/math/vector.h"
#include "engine/scenes/asset.h"

class Texture;

enum class BlendMode { Normal, Add };
BOOST_DESCRIBE_ENUM(BlendMode, Normal, Add)

// How something is drawn, beside its picture and colour. Shared by all that name it: take a copy to change it
// for one.
class Material : public Asset {
public:
    BlendMode blend = BlendMode::Normal;
    std::string shader;  // content/shaders, see engine/draw/shader.h; none is the usual way

    std::unique_ptr<Material> Copy() const;

    // Textures by name. One that was set to none is there, too.
    bool HasTexture(std::string_view name) const { return _textures.find(name) != _textures.end(); }
    const Texture* GetTexture(std::string_view name) const;
    void SetTexture(std::string name, const Texture* texture) { _textures[std::move(name)] = texture; }

    // What the shader declares as uniforms of these names: numbers, and colours or other vectors. A colour
    // that was never set is white, everything else 0.
    float GetFloat(const std::string& name) const;
    Color GetColor(const std::string& name) const;
    void SetFloat(const std::string& name, float value) { _values[name] = {value}; }
    void SetColor(const std::string& name, Color c) { _values[name] = {c.r, c.g, c.b, c.a}; }
    const std::vector<float>* FindValue(const std::string& name) const;  // none when it was never set

    // Switches in the shader, known there as #ifdef NAME.
    const std::set<std::string>& Keywords() const { return _keywords; }
    void SetKeyword(const std::string& name, bool on) {
        on ? void(_keywords.insert(name)) : void(_keywords.erase(name));
    }

    // For all shaders that have a uniform of this name, where their material says nothing else.
    static void SetGlobal(const std::string& name, std::array<float, 4> value);
    static const std::vector<float>* FindGlobal(const std::string& name);

    // All that decides how it draws, as values that can be kept and compared.
    using Values = std::map<std::string, std::vector<float>>;
    struct Look {
        std::string shader;
        std::set<std::string> keywords;
        Values values, globals;
        std::map<std::string, uint64_t> textures;  // their versions
        bool operator==(const Look&) const = default;
    };
    Look GetLook() const;

private:
    std::map<std::string, const Texture*, std::less<>> _textures;
    Values _values;
    std::set<std::string> _keywords;

    BOOST_DESCRIBE_CLASS(Material, (Asset), (blend, shader), (), (_values, _keywords))
};
