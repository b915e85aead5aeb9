#pragma once
#include <initializer_list>
#include <string_view>

// An object's layer says which physics queries meet it, and which cameras show it. Layers are known by name.
// The engine has "Default", which is 0, and "UI"; a game adds its own, up to 32 in all.
using LayerMask = unsigned;

int LayerByName(std::string_view name);
LayerMask MaskOf(std::initializer_list<std::string_view> names);
constexpr LayerMask everyLayer = ~0u;

// A constant of this type adds layers. The names must outlive it, as literals do.
struct NewLayers {
    explicit NewLayers(std::initializer_list<std::string_view> names);
};
