#pragma once
#include "base/math/vector.h"

class Image;
class RectTransform;

// Makes a rect as large as fits into a container of this size, in its middle, and keeps its shape.
void ResizeToContainer(RectTransform* rectTransform, Rect containerRect);
// The same with the shape of the image's picture.
void ResizeToContainer(RectTransform* rectTransform, Rect containerRect, Image* image);
