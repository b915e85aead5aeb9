#include "engine/physics/physics.h"
#include <algorithm>
#include <bit>
#include <cmath>
#include <utility>
#include <vector>
#include "engine/objects/object.h"
#include "engine/physics/collider.h"
#include "engine/physics/shape.h"

bool Physics::reportsStartOverlaps = true;

namespace {
struct Slot {
    Collider* collider;
    Shape shape;
};
std::vector<Slot> slots;
std::vector<Collider*> changed;

// The bounds of all shapes lie side by side, so that the processor tests four at once for whether a query may
// meet them at all. For a few hundred shapes this is faster than any tree or grid, and a moved shape costs
// nothing but its four numbers.
using Four = float __attribute__((vector_size(16)));
using FourFlags = int32_t __attribute__((vector_size(16)));
struct FourBounds {
    Four x, y, halfX, halfY;
};
std::vector<FourBounds> bounds;
constexpr FourBounds nowhere{{NAN, NAN, NAN, NAN}, {}, {}, {}};  // passes no test
constexpr float roundingMargin = 0.01f;                          // for queries, as bounds are floats

void SetBounds(int slot, const Shape& shape) {
    FourBounds& four = bounds[size_t(slot / 4)];
    int i = slot % 4;
    four.x[i] = shape.kind != Shape::Nothing ? float(shape.center.x) : NAN;
    four.y[i] = float(shape.center.y);
    four.halfX[i] = float(shape.half.x);
    four.halfY[i] = float(shape.half.y);
}

// Calls visit(slot) for all shapes whose bounds pass the test.
template <class Test, class Visit>
void ForShapes(Test test, Visit visit) {
    constexpr size_t most = 16;  // fours at a time: with a bit for each shape
    for (size_t begin = 0; begin < bounds.size(); begin += most) {
        FourFlags passing{}, flag{1, 1, 1, 1};
        size_t end = std::min(bounds.size(), begin + most);
        for (size_t i = begin; i < end; ++i, flag += flag) passing |= flag & test(bounds[i]);
        uint64_t bits = 0;
        for (int i = 0; i < 4; ++i) bits |= uint64_t(uint32_t(passing[i])) << 16 * i;
        for (; bits; bits &= bits - 1) {
            auto bit = size_t(std::countr_zero(bits));
            visit(slots[(begin + bit % 16) * 4 + bit / 16]);
        }
    }
}

auto IsWithin(Vector2 center, Vector2 half) {
    float reachX = half.x + roundingMargin, reachY = half.y + roundingMargin;
    return [=](const FourBounds& b) {
        Four x = b.x - center.x, y = b.y - center.y, mostX = b.halfX + reachX, mostY = b.halfY + reachY;
        return (x <= mostX) & (x >= -mostX) & (y <= mostY) & (y >= -mostY);
    };
}

// Does the line of a moving circle's centre pass within reach? The direction may have any length.
auto IsOnLine(Vector2 origin, Vector2 way, float radius) {
    float side = Cross(origin, way), reach = (radius + roundingMargin) * way.Length();
    float wayX = std::abs(way.x), wayY = std::abs(way.y);
    return [=](const FourBounds& b) {
        Four passing = b.x * way.y - b.y * way.x - side, most = b.halfX * wayY + b.halfY * wayX + reach;
        return (passing <= most) & (passing >= -most);
    };
}

bool IsMet(const Collider* collider, LayerMask mask, bool byRays) {
    return collider->forRays == byRays && (mask >> collider->object->layer & 1);
}

bool ComesBefore(const CastHit& a, const CastHit& b) {
    if (a.distance != b.distance) return a.distance < b.distance;
    if (a.collider->queryOrder != b.collider->queryOrder)
        return a.collider->queryOrder < b.collider->queryOrder;
    // Without an order of their own at least their places decide, never the order of their creation.
    return a.point.x != b.point.x ? a.point.x < b.point.x : a.point.y < b.point.y;
}

// Keeps the first ones, in order, when there are more than the buffer holds.
template <class T, class Before>
void Insert(const T& item, std::span<T> sorted, size_t& count, Before before) {
    size_t at = count;
    if (count < sorted.size())
        ++count;
    else if (count == 0 || !before(item, sorted[--at]))
        return;
    for (; at > 0 && before(item, sorted[at - 1]); --at) sorted[at] = sorted[at - 1];
    sorted[at] = item;
}
}  // namespace

void Physics::Add(Collider* collider) {
    collider->_slot = int(slots.size());
    slots.push_back({collider, {}});
    bounds.resize((slots.size() + 3) / 4, nowhere);
    Changed(collider);
}

// The last one takes its place.
void Physics::Remove(Collider* collider) {
    if (std::exchange(collider->_isChanged, false)) std::erase(changed, collider);
    int slot = collider->_slot;
    slots[size_t(slot)] = slots.back();
    slots[size_t(slot)].collider->_slot = slot;
    SetBounds(slot, slots.back().shape);
    SetBounds(int(slots.size()) - 1, {});
    slots.pop_back();
    bounds.resize((slots.size() + 3) / 4);
    collider->_slot = -1;
}

void Physics::Changed(Collider* collider) {
    if (collider->_slot < 0 || collider->_isChanged) return;
    collider->_isChanged = true;
    changed.push_back(collider);
}

void Physics::Refresh() {
    for (Collider* collider : changed) {
        collider->_isChanged = false;
        Slot& slot = slots[size_t(collider->_slot)];
        slot.shape = collider->WorldShape();
        SetBounds(collider->_slot, slot.shape);
    }
    changed.clear();
}

template <class Report>
void Physics::Cast(Vector2 origin, float radius, Vector2 direction, float length, LayerMask mask,
                   Report report) {
    if (!changed.empty()) Refresh();
    MovingCircle circle(Vector2d(origin), Vector2d(direction), radius);
    double longest = length, part = length > 0 ? 1 / double(length) : 0;

    ForShapes(IsOnLine(origin, direction, radius), [&](const Slot& slot) {
        Contact contact;
        if (!circle.Meets(slot.shape, longest, contact) || !IsMet(slot.collider, mask, false)) return;
        double overlap = std::max(-contact.distance, 0.), distance = std::max(contact.distance, 0.);
        if (overlap > 0 && !reportsStartOverlaps) return;
        Vector2d centroid = circle.origin + circle.direction * distance;
        Vector2d point = centroid - contact.normal * (circle.radius - overlap);
        longest = report({slot.collider, Vector2(centroid), Vector2(point), Vector2(contact.normal),
                          float(distance), float(distance * part)});
    });
}

int Physics::CastCircle(Vector2 origin, float radius, Vector2 direction, float length, LayerMask mask,
                        std::span<CastHit> hits) {
    size_t count = 0;
    Cast(origin, radius, direction, length, mask, [&](const CastHit& hit) {
        Insert(hit, hits, count, ComesBefore);
        return length;
    });
    return int(count);
}

bool Physics::CastCircleFirst(Vector2 origin, float radius, Vector2 direction, float length, LayerMask mask,
                              CastHit& first) {
    bool found = false;
    Cast(origin, radius, direction, length, mask, [&](const CastHit& hit) {
        if (!found || ComesBefore(hit, first)) first = hit;
        found = true;
        return std::nextafter(first.distance, length);
    });
    return found;
}

int Physics::OverlapCircle(Vector2 center, float radius, LayerMask mask, std::span<Collider*> found) {
    if (!changed.empty()) Refresh();
    size_t count = 0;
    ForShapes(IsWithin(center, {radius, radius}), [&](const Slot& slot) {
        if (!IsMet(slot.collider, mask, false)) return;
        if (NearestTo(slot.shape, Vector2d(center)).distance >= radius - touchDepth) return;
        Insert(slot.collider, found, count,
               [](const Collider* a, const Collider* b) { return a->queryOrder < b->queryOrder; });
    });
    return int(count);
}

bool Physics::IsUnderRay(Vector2 point, LayerMask mask) {
    if (!changed.empty()) Refresh();
    bool isUnder = false;
    ForShapes(IsWithin(point, {}), [&](const Slot& slot) {
        isUnder |= IsMet(slot.collider, mask, true) && NearestTo(slot.shape, Vector2d(point)).distance <= 0;
    });
    return isUnder;
}

namespace {
struct Meeting {
    Ref<Collider> trigger, other;
    bool operator==(const Meeting&) const = default;
};
std::vector<Meeting> meetings, lastMeetings;
}  // namespace

void Physics::TellTriggers() {
    if (!changed.empty()) Refresh();
    std::swap(meetings, lastMeetings);
    meetings.clear();
    for (const Slot& area : slots) {
        if (!area.collider->isTrigger) continue;
        ForShapes(IsWithin(Vector2(area.shape.center), Vector2(area.shape.half)), [&](const Slot& slot) {
            if (slot.collider->isTrigger || slot.collider->forRays) return;
            if (AreOverlapping(area.shape, slot.shape)) meetings.push_back({area.collider, slot.collider});
        });
    }
    std::ranges::sort(meetings, {}, [](const Meeting& meeting) {
        return std::pair(meeting.trigger->queryOrder, meeting.other->queryOrder);
    });
    // Handlers may change the colliders.
    for (const Meeting& meeting : meetings)
        if (meeting.trigger && meeting.other &&
            std::ranges::find(lastMeetings, meeting) == lastMeetings.end())
            onTriggerEnter(meeting.trigger, meeting.other);
}
