/*
 * Fits a rect into a container by its proportions; the form with an image first takes over the
 * picture's native size, then runs the plain one.
 */
#include "spare/core/extensions/rect_transform_extensions.h"
#include <cmath>
#include "engine/ui/image.h"
#include "engine/ui/rect_transform.h"

void ResizeToContainer(RectTransform* rectTransform, Rect containerRect) {
    if (rectTransform->Height() <= 0) return;  // it has no shape
    float aspect = rectTransform->Width() / rectTransform->Height();
    constexpr Vector2 middle{0.5f, 0.5f};
    rectTransform->SetPivot(middle);
    rectTransform->SetAnchors(middle, middle);
    rectTransform->SetAnchoredPosition({});
    float width = std::floor(containerRect.width), height = std::floor(containerRect.height);
    Vector2 size{std::floor(aspect * height), height};
    // Height is tried first: a 2:1 rect in 150 by 100 would be 200 wide, so it becomes 150 by 75.
    if (size.x > width) size = {width, std::floor(width / aspect)};
    rectTransform->SetSizeDelta(size);
}

void ResizeToContainer(RectTransform* rectTransform, Rect containerRect, Image* image) {
    image->SetNativeSize();
    rectTransform->SetSize(image->GetRectTransform()->Size());
    ResizeToContainer(rectTransform, containerRect);
}
