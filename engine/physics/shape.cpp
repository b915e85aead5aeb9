#include "engine/physics/shape.h"
#include <cmath>
#include <limits>

namespace {
// A circle that moves along a side, but for rounding, doesn't move into it.
constexpr double alongSpeed = 1e-6;

// Along the side that has this normal, from its first corner to its second.
Vector2d AlongSide(Vector2d normal) { return {-normal.y, normal.x}; }
}  // namespace

Shape Shape::AroundCircle(Vector2d center, double radius) {
    Shape shape;
    shape.center = center;
    shape.half = {radius, radius};
    if (radius > 0) shape.kind = Circle;
    return shape;
}

Shape Shape::AroundCorners(std::span<const Vector2d> corners) {
    constexpr double shortest = 1e-6;
    Shape shape;
    double area = 0;
    for (size_t i = 0; i < corners.size(); ++i) area += Cross(corners[i], corners[(i + 1) % corners.size()]);
    if (std::abs(area) < shortest || corners.size() > mostCorners) return shape;

    Vector2d low = corners[0], high = corners[0];
    for (size_t i = 0; i < corners.size(); ++i) {
        Vector2d corner = corners[area > 0 ? i : corners.size() - 1 - i];
        if (shape.count > 0 && (corner - shape.corners[shape.count - 1]).Length() < shortest) continue;
        shape.corners[shape.count++] = corner;
        low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
        high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
    }
    if ((shape.corners[0] - shape.corners[shape.count - 1]).Length() < shortest) --shape.count;
    bool isUpright = shape.count == 4;
    for (int i = 0; i < shape.count; ++i) {
        Vector2d side = shape.corners[(i + 1) % shape.count] - shape.corners[i];
        if (side.x != 0 && side.y != 0) isUpright = false;
        shape.normals[i] = Vector2d(side.y, -side.x) / side.Length();
    }
    shape.center = (low + high) / 2;
    shape.half = (high - low) / 2;
    shape.kind = isUpright ? Box : Polygon;
    return shape;
}

bool Shape::IsConvex() const {
    for (int i = 0; i < count; ++i)
        if (Cross(normals[i], normals[(i + 1) % count]) <= 0) return false;
    return true;
}

Contact NearestTo(const Shape& shape, Vector2d point) {
    if (shape.kind == Shape::Circle) {
        Vector2d out = point - shape.center;
        double length = out.Length();
        return {length - shape.half.x, length > 0 ? out / length : Vector2d(0, 1)};
    }
    // The side that the point is farthest in front of has the nearest point, on itself or at its ends.
    int side = 0;
    double distance = -std::numeric_limits<double>::infinity();
    for (int i = 0; i < shape.count; ++i) {
        double before = Dot(point - shape.corners[i], shape.normals[i]);
        if (before > distance) distance = before, side = i;
    }
    Contact nearest{distance, shape.normals[side]};
    if (distance <= 0) return nearest;
    Vector2d corner = shape.corners[side], next = shape.corners[side + 1 < shape.count ? side + 1 : 0];
    Vector2d tangent = AlongSide(nearest.normal);
    if (Dot(point - next, tangent) > 0)
        corner = next;
    else if (Dot(point - corner, tangent) >= 0)
        return nearest;
    Vector2d out = point - corner;
    double length = out.Length();
    return {length, out / length};
}

bool AreOverlapping(const Shape& a, const Shape& b) {
    if (a.kind == Shape::Nothing || b.kind == Shape::Nothing) return false;
    if (a.kind == Shape::Circle) return NearestTo(b, a.center).distance < a.half.x - touchDepth;
    if (b.kind == Shape::Circle) return AreOverlapping(b, a);
    // Convex shapes are apart when one lies wholly before a side of the other.
    auto isApart = [](const Shape& from, const Shape& other) {
        for (int side = 0; side < from.count; ++side) {
            double lowest = std::numeric_limits<double>::infinity();
            for (int i = 0; i < other.count; ++i)
                lowest = std::min(lowest, Dot(other.corners[i] - from.corners[side], from.normals[side]));
            if (lowest >= -touchDepth) return true;
        }
        return false;
    };
    return !isApart(a, b) && !isApart(b, a);
}

MovingCircle::MovingCircle(Vector2d origin, Vector2d towards, double radius)
    : origin(origin), radius(radius) {
    double length = towards.Length();
    if (length > 0) direction = towards * (1 / length);
    speedX = std::abs(direction.x);
    speedY = std::abs(direction.y);
    signX = direction.x < 0 ? -1 : 1;
    signY = direction.y < 0 ? -1 : 1;
    timeX = speedX < alongSpeed ? 1e30 : length / std::abs(towards.x);
    timeY = speedY < alongSpeed ? 1e30 : length / std::abs(towards.y);
}

bool MovingCircle::MeetsOutline(const Shape& shape, Contact& contact) const {
    contact = NearestTo(shape, origin);
    contact.distance -= radius;
    if (contact.distance < -touchDepth) return true;

    contact.distance = std::numeric_limits<double>::infinity();
    bool onSide = false, onCorner = false;
    for (int i = 0; i < shape.count; ++i) onSide |= MeetsSide(shape, i, contact);
    for (int i = 0; i < shape.count; ++i) onCorner |= MeetsCorner(shape.corners[i], radius, contact);
    if (shape.kind == Shape::Circle) onCorner = MeetsCorner(shape.center, shape.half.x + radius, contact);
    // Where two neighbours in a wall are touched at once, the one below the circle comes before the one
    // beside it.
    constexpr double hardly = 1e-30;
    if (onCorner) contact.distance = std::max(contact.distance, hardly);
    return onSide || onCorner;
}

bool MovingCircle::MeetsSide(const Shape& shape, int side, Contact& contact) const {
    Vector2d normal = shape.normals[side];
    double speed = -Dot(direction, normal);
    if (speed < alongSpeed) return false;
    Vector2d corner = shape.corners[side], next = shape.corners[side + 1 < shape.count ? side + 1 : 0];
    double gap = Dot(origin - corner, normal) - radius;
    if (gap < -touchDepth) return false;  // behind this side already
    double way = std::max(gap, 0.) / speed;

    Vector2d tangent = AlongSide(normal);
    double sideways = Dot(direction, tangent);
    double at = Dot(origin - corner, tangent) + sideways * way, end = Dot(next - corner, tangent);
    if (at < 0 || at > end) {
        // It misses the side here, but may come over it before it is deeper than a touch.
        double missing = at < 0 ? -at : end - at;
        if (missing * sideways <= 0) return false;
        way += missing / sideways;
        if (speed * way - gap > touchDepth) return false;
    }
    if (way >= contact.distance) return false;
    contact = {way, normal};
    return true;
}
