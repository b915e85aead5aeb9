#pragma once
#include <span>
#include "base/event.h"
#include "base/math/vector.h"
#include "engine/objects/layers.h"

class Collider;

struct CastHit {
    Collider* collider = nullptr;
    Vector2 centroid;    // the circle's centre at contact
    Vector2 point;       // where the shapes meet
    Vector2 normal;      // out of the surface: from its nearest point to the circle's centre
    float distance = 0;  // that the circle moved
    float fraction = 0;  // of the cast's length
};

// Exact questions to the colliders of all active objects. A change counts from the very next question, and
// equal questions give equal bits on every machine. Results go into the caller's buffers.
class Physics {
public:
    // In the colliders' order. Shapes that are only touched, less than 0.001 deep, don't count.
    static int OverlapCircle(Vector2 center, float radius, LayerMask mask, std::span<Collider*> found);

    // Hits by distance, then by the colliders' order; the nearest ones when the buffer is too short.
    // - A shape overlapped at the start, deeper than 0.001, is reported at distance 0.
    // - One that is only touched is hit at distance 0 if the circle moves into it, and not at all otherwise.
    // - Along a flat wall of flush shapes the circle never catches on an edge between them.
    static int CastCircle(Vector2 origin, float radius, Vector2 direction, float length, LayerMask mask,
                          std::span<CastHit> hits);
    static bool CastCircleFirst(Vector2 origin, float radius, Vector2 direction, float length, LayerMask mask,
                                CastHit& hit);
    static bool reportsStartOverlaps;  // on unless switched off: then these are left out

    // Is there a collider made for rays under this point of the world, seen along the view axis?
    static bool IsUnderRay(Vector2 worldPoint, LayerMask mask);

    // A collider and a trigger area began to overlap, whichever of them moved. Told once per fixed step.
    static inline Event<Collider*, Collider*> onTriggerEnter;  // the trigger, then the other one
    static void TellTriggers();

private:
    friend class Collider;
    static void Add(Collider* collider);
    static void Remove(Collider* collider);
    static void Changed(Collider* collider);
    static void Refresh();
    template <class Report>
    static void Cast(Vector2 origin, float radius, Vector2 direction, float length, LayerMask mask,
                     Report report);
};
