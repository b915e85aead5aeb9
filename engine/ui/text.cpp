#include "engine/ui/text.h"

Vector2 Text::PreferredSize() const { return _lettering.Measure(*this); }

void Text::Draw(Batch& batch) { _lettering.Draw(*this, batch); }
