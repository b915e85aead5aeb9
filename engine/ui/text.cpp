#include "engine/ui/text.h"
#include "engine/register.h"

Vector2 Text::PreferredSize() const { return _lettering.Measure(*this); }

void Text::Draw(Batch& batch) { _lettering.Draw(*this, batch); }

REGISTER(Text);
