#include "engine/objects/layers.h"
#include <iterator>
#include "base/log.h"

namespace {
constexpr std::string_view names[] = {"Default",  "Ball", "GameOverBound", "PlayArea",
                                      "Tutorial", "UI",   "Bonus",         "Common"};
}

int LayerByName(std::string_view name) {
    for (int layer = 0; layer < int(std::size(names)); ++layer)
        if (names[layer] == name) return layer;
    LogError("There is no layer ", name);
    return 0;
}

LayerMask MaskOf(std::initializer_list<std::string_view> wanted) {
    LayerMask mask = 0;
    for (std::string_view name : wanted) mask |= 1u << LayerByName(name);
    return mask;
}
