#include "engine/draw/drawing.h"

void Drawing::Start() {}
void Drawing::Stop() {}
void Drawing::DrawFrame() {}
