#pragma once
#include <vector>
#include "base/describe.h"
#include "base/math/vector.h"
#include "engine/objects/behaviour.h"

// A strip of dots that grows and spreads with a value from 0 to 1.
class DotGenerator : public Behaviour {
public:
    void UpdateView(float value);
    void OnDestroy() override;

private:
    int _dotCount = 0;
    float _startPosition = 0;    // of the first dot, upwards
    Vector2 _dotSize, _gapSize;  // at 0 and at 1
    Ref<Object> _dotTemplate;
    std::vector<Ref<Object>> _dots;

    BOOST_DESCRIBE_CLASS(DotGenerator, (Behaviour), (UpdateView), (),
                         (_dotCount, _startPosition, _dotSize, _gapSize, _dotTemplate))
};
