#include "engine/motion/tween.h"

void Tweens::Clear() {}
void Tweens::Advance() {}
