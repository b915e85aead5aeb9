#pragma once
#include "engine/motion/tween.h"

class CanvasGroup;
class RectTransform;

// Movements on a canvas, in canvas units. The rest is in engine/motion/tween.h.
Tween MoveAnchoredTo(RectTransform* target, Vector2 anchoredPosition, float seconds);
Tween ResizeTo(RectTransform* target, Vector2 sizeDelta, float seconds);
Tween FadeTo(CanvasGroup* target, float alpha, float seconds);
