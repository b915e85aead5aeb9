#pragma once
#include "base/math/vector.h"

class Batch;

struct PixelBox {
    int left, bottom, right, top;
    int Width() const { return right - left; }
    int Height() const { return top - bottom; }
    bool IsEmpty() const { return Width() < 1 || Height() < 1; }
    static PixelBox From(const Rect& pixels);  // to whole ones
    bool operator==(const PixelBox&) const = default;
};

// Hands finished batches to the driver.
class BatchSender {
public:
    static void Start();
    static void Stop();
    // Into the present target, of which the view fills this part.
    static void Send(const Batch& batch, const PixelBox& screen);
};
