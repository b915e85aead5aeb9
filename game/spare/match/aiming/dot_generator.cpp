/*
 * Lays out a column of dots along y, with spacing and size blended by one value.
 */
#include "spare/match/aiming/dot_generator.h"
#include "base/register.h"
#include "engine/objects/object.h"

void DotGenerator::UpdateView(float value) {
    while (int(_dots.size()) < _dotCount) _dots.push_back(_dotTemplate->Copy(object));
    // With gaps from 10 to 20, a value of 0.5 gives 15, so the third dot sits 30 past the start.
    const float gap = Lerp(_gapSize.x, _gapSize.y, value), size = Lerp(_dotSize.x, _dotSize.y, value);
    for (size_t i = 0; i < _dots.size(); ++i) {
        _dots[i]->SetLocalPosition({0, _startPosition + gap * float(i), 0});
        _dots[i]->SetLocalScale({size, size, size});
    }
}

void DotGenerator::OnDestroy() {
    for (Object* dot : _dots)
        if (dot) dot->Destroy();
}

REGISTER(DotGenerator);
