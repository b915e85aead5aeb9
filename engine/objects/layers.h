#pragma once
#include <initializer_list>
#include <string_view>

// An object's layer says which physics queries meet it. Layers are known by name; 0 is "Default".
using LayerMask = unsigned;

int LayerByName(std::string_view name);
LayerMask MaskOf(std::initializer_list<std::string_view> names);
constexpr LayerMask everyLayer = ~0u;
