#include "base/ref.h"
#include <algorithm>
#include <vector>

namespace {
constexpr size_t firstSlots = 1 << 14;

// Slot 0 stands for "none": its generation never equals the 0 that an empty Ref carries.
std::vector<uint32_t>& Generations() {
    static auto* all = new std::vector<uint32_t>{~0u};
    return *all;
}
std::vector<uint32_t>& FreeSlots() {
    static auto* all = new std::vector<uint32_t>;
    return *all;
}
}  // namespace

uint32_t* ref_detail::generations = Generations().data();

Referable::Referable() {
    auto& all = Generations();
    auto& free = FreeSlots();
    if (free.empty()) {
        if (all.size() == all.capacity()) all.reserve(std::max<size_t>(2 * all.size(), firstSlots));
        free.reserve(all.capacity());  // returning a slot never allocates
        _slot = uint32_t(all.size());
        all.push_back(1);
        ref_detail::generations = all.data();
    } else {
        _slot = free.back();
        free.pop_back();
    }
    _generation = all[_slot];
}

void Referable::Expire() {
    if (!_slot) return;
    ++Generations()[_slot];
    FreeSlots().push_back(_slot);
    _slot = 0;
}
