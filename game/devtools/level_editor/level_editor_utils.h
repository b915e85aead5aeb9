#pragma once
#include <vector>
#include "engine/objects/object.h"
#include "engine/ui/rect_transform.h"

struct LevelEditorUtils {
    // The first whose rect contains the point of the screen, or none.
    template <class T>
    static T* FindObjectUnderPoint(Vector2 screenPoint, const std::vector<Ref<T>>& elements) {
        for (const Ref<T>& element : elements)
            if (element->object->Rect()->Contains(screenPoint)) return element;
        return nullptr;
    }
};
