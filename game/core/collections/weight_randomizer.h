#pragma once
#include <utility>
#include <vector>
#include "base/guid.h"
#include "base/log.h"
#include "base/random.h"

// Draws among items by their weights: {{"a", 15}, {"b", 5}} gives "a" three times out of four. For looks and
// names; what both sides of a duel must agree on is drawn with the match's generator.
template <class T>
class WeightRandomizer {
public:
    Random rand{Guid::New().Hash()};

    explicit WeightRandomizer(const std::vector<std::pair<T, double>>& weights) {
        for (const auto& [key, weight] : weights) Add(key, weight);
    }
    void Add(T key, double weight) { _elements.push_back({std::move(key), Total() + weight}); }

    const T& Next() { return At(rand.NextDouble()); }

    // The item at a share of the total weight, from 0 to below 1. An item of weight 0 is never met.
    const T& At(double share) const {
        double x = share * Total();
        for (const Element& element : _elements)
            if (element.cumulativeWeight > x) return element.key;
        LogError("That shoud not occur ", x, " / ", Total());
        return _elements.back().key;
    }

private:
    struct Element {
        T key;
        double cumulativeWeight;  // with all before it
    };
    std::vector<Element> _elements;

    double Total() const { return _elements.empty() ? 0 : _elements.back().cumulativeWeight; }
};
