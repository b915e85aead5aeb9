/*
 * Keeps the layer names in one list, where the index of a name is its layer number.
 */
#include "engine/objects/layers.h"
#include <algorithm>
#include <vector>
#include "base/log.h"

namespace {
std::vector<std::string_view>& Names() {
    // Made at first use, so that NewLayers constants in other files can add to it during static
    // initialisation, whatever their order.
    static std::vector<std::string_view> names = {"Default", "UI"};
    return names;
}
}  // namespace

NewLayers::NewLayers(std::initializer_list<std::string_view> names) {
    Names().insert(Names().end(), names.begin(), names.end());
}

int LayerByName(std::string_view name) {
    auto found = std::ranges::find(Names(), name);
    if (found != Names().end()) return int(found - Names().begin());
    LogError("There is no layer ", name);
    return 0;
}

LayerMask MaskOf(std::initializer_list<std::string_view> wanted) {
    LayerMask mask = 0;
    // "Default" and "UI" give 1 | 2 = 3; an unknown name counts as layer 0.
    for (std::string_view name : wanted) mask |= 1u << LayerByName(name);
    return mask;
}
