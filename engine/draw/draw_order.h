#pragma once
#include <cstddef>
#include <vector>

class Batch;
class Drawable;

// Every enabled drawable, back to front. It is sorted anew only when something has changed.
class DrawOrder {
public:
    static void Add(Drawable* drawable);
    static void Remove(Drawable* drawable);
    static void Update();  // before the cameras of a frame draw
    static void Draw(Batch& batch);
    static void Draw(const std::vector<Drawable*>& drawables, Batch& batch);
    static const std::vector<Drawable*>& Outermost();  // those in no group, back to front
};
