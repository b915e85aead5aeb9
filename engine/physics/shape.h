#pragma once
#include <cstdint>
#include <span>
#include "base/math/vector.h"

// Shapes this close still only touch. Positions are rounded to 0.001 between two queries, and the bricks of a
// wall stand flush: neither may count as a collision.
constexpr double touchDepth = 0.001;

// A convex shape in the world.
struct Shape {
    enum Kind : uint8_t { Nothing, Circle, Box, Polygon };  // a box stands upright; a turned one is a polygon
    static constexpr int mostCorners = 8;

    Vector2d center, half;  // of its bounds; half of a circle is its radius
    Kind kind = Nothing;
    uint8_t count = 0;
    Vector2d corners[mostCorners];  // counter-clockwise
    Vector2d normals[mostCorners];  // out of the side that begins at this corner

    static Shape AroundCircle(Vector2d center, double radius);
    static Shape AroundCorners(std::span<const Vector2d> corners);  // nothing when it has no area
    bool IsConvex() const;
};

struct Contact {
    double distance;
    Vector2d normal;  // out of the shape
};

// From the shape's nearest point to this one; negative inside.
Contact NearestTo(const Shape& shape, Vector2d point);
bool AreOverlapping(const Shape& a, const Shape& b);

// A circle on its way, with what all shapes ask of it.
struct MovingCircle {
    Vector2d origin, direction;  // of length 1
    double radius;
    double signX, signY;    // the way it goes
    double speedX, speedY;  // of each unit of way
    double timeX, timeY;    // the way it takes for a unit; endless along an axis

    MovingCircle(Vector2d origin, Vector2d towards, double radius);

    // Finds the way to the contact. It is negative when they overlap at the start, by as much.
    bool Meets(const Shape& shape, double longest, Contact& contact) const;

private:
    bool MeetsOutline(const Shape& shape, Contact& contact) const;
    // These two look for a nearer contact than the given one.
    bool MeetsSide(const Shape& shape, int side, Contact& contact) const;
    bool MeetsCorner(Vector2d corner, double reach, Contact& contact) const;
    double Passing(Vector2d point) const { return std::abs(Cross(point - origin, direction)); }
};

inline bool MovingCircle::MeetsCorner(Vector2d corner, double reach, Contact& contact) const {
    // A corner grazed less deeply is passed by. A bit more than a touch, for the way along a side before it.
    constexpr double grazeDepth = touchDepth * 1.1;
    Vector2d from = origin - corner;
    double along = Dot(from, direction), passing = Passing(corner);
    if (along >= 0 || passing >= reach - grazeDepth) return false;
    double way = std::max(-along - std::sqrt(reach * reach - passing * passing), 0.);
    if (way >= contact.distance) return false;
    Vector2d out = from + direction * way;
    contact = {way, out * (1 / (way > 0 ? reach : out.Length()))};
    return true;
}

// Most shapes on the way are upright boxes that are met on a side, from outside. These are dealt with here,
// the others in MeetsOutline: that makes a cast twice as fast.
inline bool MovingCircle::Meets(const Shape& shape, double longest, Contact& contact) const {
    double aheadX = (shape.center.x - origin.x) * signX, aheadY = (shape.center.y - origin.y) * signY;
    double reachX = shape.half.x + radius, reachY = shape.half.y + radius;
    double wayX = (aheadX - reachX) * timeX, wayY = (aheadY - reachY) * timeY;
    double way = std::max(wayX, wayY);
    if (way > longest || aheadX + reachX < 0 || aheadY + reachY < 0) return false;

    // Where on the side that it reaches last, from its middle?
    bool onX = wayX > wayY;
    double at = onX ? way * speedY - aheadY : way * speedX - aheadX;
    double end = onX ? shape.half.y : shape.half.x;
    // With some room: a circle that comes straight at a corner is just at this end.
    if (std::abs(at) > end + radius + touchDepth) return false;
    if (way > 0 && shape.kind == Shape::Box) {
        contact = {way, onX ? Vector2d(-signX, 0) : Vector2d(0, -signY)};
        if (std::abs(at) <= end) return true;
        double side = at < 0 ? -1 : 1;
        Vector2d corner = shape.center + (onX ? Vector2d(-signX * shape.half.x, side * signY * shape.half.y)
                                              : Vector2d(side * signX * shape.half.x, -signY * shape.half.y));
        contact.distance = longest;
        if (MeetsCorner(corner, radius, contact)) return true;
        if (Passing(corner) >= radius) return false;
    }
    return MeetsOutline(shape, contact) && contact.distance <= longest;
}
