/*
 * Checks circle casts, overlaps, ray checks and trigger events against boxes, circles and
 * triangles set up through the Queries fixture. Some tests use fixed places with known answers;
 * others fly thousands of random casts from a fixed seed, so a failure comes back on the next run.
 * The first compares the engine with a slow search over plain distance functions. Tests that build
 * several boards hang the colliders on one parent and end it with DestroyNow, because no frame
 * runs in between to carry out a Destroy.
 */
#include "engine/physics/physics.h"
#include <gmock/gmock.h>
#include <bit>
#include <cmath>
#include <functional>
#include "base/math/trigonometry.h"
#include "base/random.h"
#include "engine/physics/collider.h"
#include "tests/engine/engine_test.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

// Used by gtest for failed comparisons as well as by the messages streamed below.
std::ostream& operator<<(std::ostream& out, Vector2 v) { return out << "(" << v.x << ", " << v.y << ")"; }

namespace {
// The side of a brick and the size of the ball. A ball touching a brick's flat side has its centre
// 0.6 + 0.2 = 0.8 from the middle of the brick.
constexpr float cell = 1.2f, radius = 0.2f;

class Queries : public EngineTest {
protected:
    BoxCollider* AddBox(Vector2 place, Vector2 size = {cell, cell}, float angle = 0) {
        auto* box = Object::Create("Box")->Add<BoxCollider>();
        box->SetSize(size);
        box->object->SetPosition(place);
        box->object->SetAngle(angle);
        return box;
    }
    CircleCollider* AddCircle(Vector2 place, float size) {
        auto* circle = Object::Create("Circle")->Add<CircleCollider>();
        circle->SetRadius(size);
        circle->object->SetPosition(place);
        return circle;
    }
    // Half of a brick, with its right angle at the lower left.
    PolygonCollider* AddTriangle(Vector2 place, float angle = 0) {
        auto* triangle = Object::Create("Triangle")->Add<PolygonCollider>();
        triangle->SetCorners({{-0.6f, -0.6f}, {0.6f, -0.6f}, {-0.6f, 0.6f}});
        triangle->object->SetPosition(place);
        triangle->object->SetAngle(angle);
        return triangle;
    }
    // The query fills the buffer and returns how many hits it wrote, and the list is cut to that.
    // The buffer must be larger than the number of hits a test can expect; the random boards have
    // 70 shapes.
    std::vector<CastHit> Cast(Vector2 origin, Vector2 direction, float length = 20) {
        std::vector<CastHit> hits(100);
        hits.resize(size_t(Physics::CastCircle(origin, radius, direction, length, everyLayer, hits)));
        return hits;
    }
    std::vector<Collider*> CollidersHit(Vector2 origin, Vector2 direction) {
        std::vector<Collider*> colliders;
        for (const CastHit& hit : Cast(origin, direction)) colliders.push_back(hit.collider);
        return colliders;
    }
    // Has room for 50 colliders, and uses the ball's own size unless told otherwise.
    std::vector<Collider*> Overlap(Vector2 center, float size = radius) {
        std::vector<Collider*> found(50);
        found.resize(size_t(Physics::OverlapCircle(center, size, everyLayer, found)));
        return found;
    }
};

// ---- The slow way, for comparison: how far is a point from a shape?

struct Point {
    double x, y;
};

// Gives the distance from a point to a convex shape, negative inside. The corners must run
// counter-clockwise and no two neighbours may coincide, or the division by the side's length
// fails. The middle of a brick with sides of 1.2 gives -0.6.
double DistanceToCorners(Point p, const std::vector<Point>& corners) {
    double nearest = 1e9;
    bool inside = true;
    for (size_t i = 0; i < corners.size(); ++i) {
        Point a = corners[i], b = corners[(i + 1) % corners.size()];
        double sideX = b.x - a.x, sideY = b.y - a.y, toX = p.x - a.x, toY = p.y - a.y;
        // Where along the side the nearest point lies, from 0 at `a` to 1 at `b`. For the side
        // from (-1, -1) to (1, -1) and the point (3, -1) this is 8 / 4 = 2, cut to 1, so the
        // distance is measured from the corner and comes to 2.
        double part = std::clamp((toX * sideX + toY * sideY) / (sideX * sideX + sideY * sideY), 0., 1.);
        nearest = std::min(nearest, std::hypot(toX - part * sideX, toY - part * sideY));
        // Negative means that the point is to the right of this side, and one such side is enough
        // to be outside.
        if (sideX * toY - sideY * toX < 0) inside = false;
    }
    return inside ? -nearest : nearest;
}

// Pairs a collider with its signed distance function, so that the search treats circles and
// polygons alike.
struct Reference {
    Collider* collider;
    std::function<double(Point)> distance;
};

// Turns the corners counter-clockwise about the origin and then moves them: (1, 0) turned by 90
// degrees becomes (0, 1) plus the place. It works in doubles with the standard sine and cosine,
// independent of the engine.
std::vector<Point> Turned(std::vector<Point> corners, Point place, double degrees) {
    double s = std::sin(degrees * M_PI / 180), c = std::cos(degrees * M_PI / 180);
    for (Point& p : corners) p = {place.x + p.x * c - p.y * s, place.y + p.x * s + p.y * c};
    return corners;
}
}  // namespace

// The distance to a convex shape falls and then rises again along a line, so its lowest point and the first
// contact are easily found without any of the engine's formulas.
TEST_F(Queries, MeetTheShapesThatASlowSearchMeets) {
    Random random(5);
    auto any = [&](double low, double high) { return low + (high - low) * random.NextDouble(); };
    int compared = 0;
    for (int board = 0; board < 12; ++board) {
        Object* parent = Object::Create("Board");
        std::vector<Reference> shapes;
        for (int i = 0; i < 70; ++i) {
            Vector2 place{float(any(-6, 6)), float(any(-7, 7))};
            // Taken from the rounded floats, so the reference stands exactly where the collider
            // does.
            Point at{place.x, place.y};
            // About half the shapes get a multiple of 90 degrees, since sides parallel to the axes
            // are a case of their own.
            float angle = random.Next(2) ? float(90 * random.Next(4)) : float(any(-180, 180));
            std::vector<Point> corners;
            Collider* collider;
            if (int kind = random.Next(3); kind == 0) {
                float size = float(any(0.1, 0.8));
                collider = AddCircle(place, size);
                shapes.push_back(
                    {collider, [=](Point p) { return std::hypot(p.x - at.x, p.y - at.y) - size; }});
            } else {
                if (kind == 1) {
                    Vector2 size{float(any(0.2, 2)), float(any(0.2, 2))};
                    double x = size.x / 2, y = size.y / 2;
                    corners = {{-x, -y}, {x, -y}, {x, y}, {-x, y}};
                    collider = AddBox(place, size, angle);
                } else {
                    corners = {{-0.6, -0.6}, {0.6, -0.6}, {-0.6, 0.6}};
                    collider = AddTriangle(place, angle);
                }
                corners = Turned(corners, at, angle);
                shapes.push_back({collider, [=](Point p) { return DistanceToCorners(p, corners); }});
            }
            // The parent stands at the origin and is there so that one call can clear the board.
            collider->object->SetParent(parent);
        }
        for (int shot = 0; shot < 60; ++shot) {
            Vector2 origin{float(any(-7, 7)), float(any(-8, 8))};
            double angle = random.Next(3) ? any(-180, 180) : 45. * random.Next(8);
            Vector2 direction{float(CosDegrees(angle)), float(SinDegrees(angle))};
            float length = float(any(1, 20));
            // The direction is three times too long on purpose: the length alone must decide how
            // far the cast goes.
            std::vector<CastHit> hits = Cast(origin, direction * 3, length);
            std::vector<Collider*> overlapping = Overlap(origin);
            for (size_t i = 1; i < hits.size(); ++i) EXPECT_LE(hits[i - 1].distance, hits[i].distance);

            for (const Reference& shape : shapes) {
                // The space between the ball and the shape once the ball has flown this far;
                // negative when they overlap.
                auto gap = [&](double way) {
                    return shape.distance({origin.x + direction.x * way, origin.y + direction.y * way}) -
                           radius;
                };
                double low = 0, high = length;
                // Each round drops the third that cannot hold the lowest point. After 60 rounds
                // (2/3)^60 of the way is left, less than a billionth even for a length of 20.
                for (int i = 0; i < 60; ++i) {
                    double third = (high - low) / 3;
                    if (gap(low + third) < gap(high - third))
                        high -= third;
                    else
                        low += third;
                }
                double deepest = gap(low), first = 0;
                if (std::abs(deepest) < 0.003 || std::abs(gap(0)) < 0.002)
                    continue;  // touches have their own test
                // Halves the stretch between a free place and the lowest point until the first
                // contact is pinned down. If the ball overlaps the shape at the start, the loop is
                // skipped and `first` stays 0, which is the distance the engine must report. For a
                // shape that is missed the result is not used.
                for (double end = low; gap(0) > 0 && end - first > 1e-9;) {
                    double middle = (first + end) / 2;
                    (gap(middle) > 0 ? first : end) = middle;
                }

                auto hit = std::ranges::find(hits, shape.collider, &CastHit::collider);
                // Checks both ways: a missing hit fails, and so does a hit on a shape the ball
                // never reaches.
                ASSERT_EQ(hit != hits.end(), deepest < 0) << "board " << board << ", shot " << shot;
                EXPECT_EQ(std::ranges::count(overlapping, shape.collider), gap(0) < 0);
                if (hit == hits.end()) continue;
                ++compared;
                EXPECT_NEAR(hit->distance, first, 1e-4) << "board " << board << ", shot " << shot;
                EXPECT_NEAR(hit->fraction, first / length, 1e-4);
                EXPECT_NEAR(hit->centroid.x, origin.x + direction.x * first, 1e-4);
                EXPECT_NEAR(hit->centroid.y, origin.y + direction.y * first, 1e-4);
                // The contact point lies on the surface, and the normal leads away from it.
                Point point{hit->point.x, hit->point.y};
                EXPECT_NEAR(shape.distance(point), 0, 1e-4);
                EXPECT_NEAR(hit->normal.Length(), 1, 1e-5);
                EXPECT_NEAR(shape.distance({point.x + hit->normal.x * 0.01, point.y + hit->normal.y * 0.01}),
                            0.01, 1e-4);
            }
        }
        parent->DestroyNow();
    }
    // Guards against a test that passes because it compared next to nothing. There are 12 * 60 *
    // 70 = 50400 pairs of shot and shape.
    EXPECT_GT(compared, 2000);
}

TEST_F(Queries, TellTouchesFromHits) {
    AddBox({0, 0}, {2, 2});
    AddCircle({10, 0}, 1);
    // Sine and cosine of 45 degrees. A ball touching the box's corner diagonally has its centre at
    // 1 + 0.2 * 0.7071 = 1.1414 on both axes.
    constexpr float slant = 0.70710678f;
    struct Case {
        const char* what;
        Vector2 origin, direction;
        bool hits;
        // Compared only for the cases that hit.
        Vector2 normal;
    } cases[] = {
        {"into a side", {0.3f, 1.2f}, {0, -1}, true, {0, 1}},
        {"into a side, slantwise", {0.3f, 1.2f}, {1, -1}, true, {0, 1}},
        {"into a side, already a little deep", {0.3f, 1.1993f}, {1, -1}, true, {0, 1}},
        {"away", {0.3f, 1.2f}, {0, 1}, false, {}},
        {"away, a little deep", {0.3f, 1.1993f}, {0.1f, 1}, false, {}},
        {"along", {0.3f, 1.2f}, {1, 0}, false, {}},
        {"along, a little deep", {-0.9f, 1.1993f}, {1, 0}, false, {}},
        {"along, coming from outside", {-5, 1.1995f}, {1, 0}, false, {}},
        {"into a corner", {1 + radius * slant, 1 + radius * slant}, {-1, -1}, true, {slant, slant}},
        {"away from a corner", {1 + radius * slant, 1 + radius * slant}, {1, 0.5f}, false, {}},
        {"into a circle", {8.8f, 0}, {1, 0.1f}, true, {-1, 0}},
        {"along a circle", {8.8f, 0}, {0, 1}, false, {}},
    };
    for (const Case& c : cases) {
        // With a length of 7 no cast from the box reaches the circle: the farthest ball ends at
        // 7.3 + 0.2 = 7.5, and the circle begins at 9.
        std::vector<CastHit> hits = Cast(c.origin, c.direction, 7);
        ASSERT_EQ(hits.size(), size_t(c.hits)) << c.what;
        EXPECT_THAT(Overlap(c.origin), IsEmpty()) << c.what;
        if (!c.hits) continue;
        EXPECT_LT(hits[0].distance, 1e-5f) << c.what;
        EXPECT_LT((hits[0].normal - c.normal).Length(), 1e-5f) << c.what << ": " << hits[0].normal;
    }
}

// An overlap at the start comes first in the list, with distance 0 and the centroid at the origin
// of the cast. In the second case the nearest point is the corner (-1, 1). The centre lies (-0.06,
// 0.08) from it, a length of 0.1, which makes the normal (-0.6, 0.8).
TEST_F(Queries, ReportOverlapsAtTheStartUnlessSwitchedOff) {
    auto* near = AddBox({0, 0}, {2, 2});
    auto* far = AddBox({5, 0}, {2, 2});
    struct Case {
        Vector2 origin, normal, point;
    } cases[] = {
        {{0.3f, 1.1f}, {0, 1}, {0.3f, 1}},  // centre outside: from the nearest point, whatever the direction
        {{-1.06f, 1.08f}, {-0.6f, 0.8f}, {-1, 1}},
        {{0.5f, -0.7f}, {0, -1}, {0.5f, -1}},  // centre inside: out through the nearest side
    };
    for (const Case& c : cases) {
        std::vector<CastHit> hits = Cast(c.origin, {1, 0});
        ASSERT_EQ(hits.size(), 2u);
        EXPECT_EQ(hits[0].collider, near);
        EXPECT_EQ(hits[0].distance, 0);
        EXPECT_EQ(hits[0].centroid, c.origin);
        EXPECT_LT((hits[0].normal - c.normal).Length(), 1e-5f) << hits[0].normal;
        EXPECT_LT((hits[0].point - c.point).Length(), 1e-5f) << hits[0].point;
        EXPECT_THAT(Overlap(c.origin), ElementsAre(near));
        Physics::reportsStartOverlaps = false;
        EXPECT_THAT(CollidersHit(c.origin, {1, 0}), ElementsAre(far));
        // The switch is shared by all casts, so it goes back on before the next case, which
        // expects both boxes again.
        Physics::reportsStartOverlaps = true;
    }
}

// Positions are rounded to 0.001 between two casts, so a ball at a wall stands a little off or a little deep.
TEST_F(Queries, NeverCatchOnTheEdgesInsideAFlatWall) {
    // Builds three walls of nine pieces each, from -5.4 to 5.4: a floor of boxes, a floor of
    // triangles ten units lower, and an upright wall of boxes whose left face is at 19.4.
    for (int i = -4; i <= 4; ++i) {
        AddBox({float(i) * cell, 0});
        AddTriangle({float(i) * cell, -10}, -90);  // flush legs, their right angles at the upper left
        AddBox({20, float(i) * cell});
    }
    Random random(2);
    constexpr float top = 0.6f + radius;
    for (int i = 0; i < 20000; ++i) {
        // At most 0.0009 off the wall or deep in it, on either side of an exact touch.
        float along = float(random.NextDouble() * 9 - 4.5),
              off = float(random.NextDouble() * 0.0018 - 0.0009);
        // Two thirds of the slopes are spread evenly over the powers of ten from 10 down to a
        // millionth, as shallow angles are where seams would catch. The rest fly exactly along the
        // wall.
        float slope = random.Next(3) ? float(std::pow(10, 1 - random.NextDouble() * 7)) : 0;
        if (random.Next(2)) slope = -slope;
        float side = random.Next(2) ? 1 : -1;
        struct Case {
            Vector2 origin, direction, normal;
        } cases[] = {{{along, top + off}, {side, slope}, {0, 1}},
                     {{along, top - 10 + off}, {side, slope}, {0, 1}},
                     {{20 - top - off, along}, {-slope, side}, {-1, 0}}};
        for (const Case& c : cases) {
            CastHit hit;
            if (!Physics::CastCircleFirst(c.origin, radius, c.direction, 8, everyLayer, hit)) {
                // The ball starts no farther out than 4.5 and so has at least 0.9 of wall ahead.
                // At a slope of -0.0012 it sinks 0.9 * 0.0012 = 0.00108 on that stretch, more than
                // the 0.0009 it can be off.
                EXPECT_GT(slope, -0.0012f) << "it must have met the wall";
                continue;
            }
            EXPECT_LT(slope, 0);
            // At the outer corner of the last piece a slanted normal is right, so those hits are
            // left out. An upright wall is measured along y, the floors along x.
            bool atTheEnd = std::abs(c.normal.x ? hit.centroid.y : hit.centroid.x) > 5.39f;
            if (atTheEnd) continue;
            // A ball caught by a corner at a seam would show a slanted normal here and bounce the
            // wrong way.
            ASSERT_LT((hit.normal - c.normal).Length(), 0.0005f)
                << hit.normal << " from " << c.origin << " towards " << c.direction;
        }
    }
}

// The ball flies along the diagonal, straight at the upper left corner, where both sides and the
// corner itself meet. Rounding must not let each of them leave the hit to another. It starts at
// least 1 away on both axes, which is clear of the box.
TEST_F(Queries, HitACornerThatIsStraightAhead) {
    auto* box = AddBox({0, 0});
    Random random(3);
    for (int i = 0; i < 20000; ++i) {
        Vector2 place{float(random.NextDouble()), float(random.NextDouble())};
        float way = 1 + float(random.NextDouble() * 5);
        box->SetPlace(place);
        ASSERT_EQ(Cast(place + Vector2{-way, way}, {0.7f, -0.7f}).size(), 1u) << place << " from " << way;
    }
}

// As the game flies them: from contact to contact, with rounded places and normals.
TEST_F(Queries, KeepABouncingBallOutOfEverything) {
    Random random(11);
    for (int board = 0; board < 20; ++board) {
        Object* parent = Object::Create("Board");
        auto keep = [&](Collider* collider) { collider->object->SetParent(parent); };
        // The inner faces stand at -5.4 and 5.4 across and at -7.2 and 7.2 in height, so the board
        // is closed.
        for (int side : {-1, 1}) {
            keep(AddBox({float(side) * 6.4f, 0}, {2, 20}));
            keep(AddBox({0, float(side) * 8.2f}, {20, 2}));
        }
        for (int row = -5; row <= 5; ++row)
            for (int column = -4; column <= 4; ++column) {
                Vector2 place{float(column) * cell, float(row) * cell};
                // The lowest row stays empty, because the ball starts there at (0, -6). Elsewhere
                // about four places in ten get a box and one gets a triangle.
                int kind = row == -5 ? 9 : random.Next(10);
                if (kind < 4) keep(AddBox(place));
                if (kind == 4) keep(AddTriangle(place, float(random.Next(4)) * 90));
            }
        for (int shot = 0; shot < 20; ++shot) {
            Vector2 at{0, -6}, direction;
            double angle = random.NextDouble() * 160 + 10;
            direction = {float(CosDegrees(angle)), float(SinDegrees(angle))};
            Collider* last = nullptr;
            for (int bounce = 0; bounce < 100; ++bounce) {
                CastHit found;
                // Takes the nearest hit that the ball can bounce off. The shape it just left is
                // passed over, as rounding may have left the ball slightly inside it, and a
                // straight flight cannot meet the same convex shape twice in a row. Hits whose
                // normal points along the flight are passed over too.
                for (const CastHit& hit : Cast(at, direction))
                    if (hit.collider != last && Dot(direction, hit.normal) <= 0) {
                        found = hit;
                        break;
                    }
                ASSERT_TRUE(found.collider) << "left the board from " << at << " towards " << direction;
                auto round = [](float v) { return float(std::round(double(v) * 1000) / 1000); };
                at = {round(found.centroid.x), round(found.centroid.y)};
                direction = Reflect(direction, {round(found.normal.x), round(found.normal.y)});
                last = found.collider;
                // Rounding moves the centre by up to 0.0005 on each axis, about 0.0007 in all. A
                // ball smaller by 0.001 must therefore be free of everything, or errors are adding
                // up from bounce to bounce.
                ASSERT_THAT(Overlap(at, radius - 0.001f), IsEmpty())
                    << at << " board " << board << " shot " << shot;
            }
        }
        parent->DestroyNow();
    }
}

TEST_F(Queries, OrderEqualDistancesByTheCollidersOrderAlone) {
    std::vector<std::vector<CastHit>> runs;
    for (bool reversed : {false, true}) {
        Object* parent = Object::Create("Board");
        for (int i = 0; i < 8; ++i) {
            // Builds the same board again in reverse, so any influence of the order of creation
            // would show.
            int column = reversed ? 7 - i : i;
            auto* box = AddBox({float(column) * cell, float(column / 4) * 5});
            // Gives the columns 0 to 7 the numbers 0, 5, 2, 7, 4, 1, 6, 3: all different, and not
            // in the order of their places.
            box->queryOrder = column * 5 % 8;
            box->object->SetParent(parent);
        }
        // Straight down on the seam of two bricks, and over the whole row from the side.
        for (Vector2 direction : {Vector2{0, -1}, Vector2{-1, 0}, Vector2{0.3f, -0.9f}}) {
            runs.push_back(Cast({0.6f, 3}, direction));
            // With room for a single hit, the query must keep the nearest one and not just the
            // first it comes across.
            std::vector<CastHit> nearest(1);
            ASSERT_EQ(Physics::CastCircle({0.6f, 3}, radius, direction, 20, everyLayer, nearest),
                      int(!runs.back().empty()));
            CastHit first;
            if (Physics::CastCircleFirst({0.6f, 3}, radius, direction, 20, everyLayer, first)) {
                EXPECT_EQ(first.collider, runs.back()[0].collider);
                EXPECT_EQ(nearest[0].collider, first.collider);
            }
            // The two boards have different addresses, so the pointers give way to the order
            // numbers before the comparison. This has to happen while the colliders still exist.
            for (CastHit& hit : runs.back())
                hit.collider = reinterpret_cast<Collider*>(intptr_t(hit.collider->queryOrder));
        }
        parent->DestroyNow();
    }
    ASSERT_EQ(runs[0].size(), 2u);
    EXPECT_EQ(runs[0][0].distance, runs[0][1].distance);
    // Columns 0 and 1 are equally far from the seam; their numbers are 0 and 5, so column 0 leads.
    EXPECT_EQ(intptr_t(runs[0][0].collider), 0);
    for (size_t i = 0; i < 3; ++i) {
        ASSERT_EQ(runs[i].size(), runs[i + 3].size());
        // Compares bytes, so the distances must agree to the last bit. Runs 0 to 2 belong to the
        // first board and 3 to 5 to the reversed one.
        EXPECT_EQ(std::memcmp(runs[i].data(), runs[i + 3].data(), runs[i].size() * sizeof(CastHit)), 0);
    }
}

// No frame runs between a change and the cast that checks it, so the queries have to pick up each
// change by themselves.
TEST_F(Queries, SeeEveryChangeAtOnce) {
    Object* parent = Object::Create("Parent");
    auto* box = AddBox({0, 5});
    box->object->SetParent(parent);
    auto isHitAt = [&](float x) { return !Cast({x, 0}, {0, 1}).empty(); };
    EXPECT_TRUE(isHitAt(0));
    parent->SetPosition({3, 0});
    EXPECT_FALSE(isHitAt(0));
    EXPECT_TRUE(isHitAt(3));
    // From here on the collider keeps this place and no longer moves with its object, as the next
    // move of the parent shows.
    box->SetPlace({0, 5});
    parent->SetPosition({6, 0});
    EXPECT_TRUE(isHitAt(0));
    // The upright box is met up to 0.6 + 0.2 = 0.8 from its middle. Turned by 45 degrees its
    // corner reaches 0.85, so the ball meets it up to 1.05 and 0.95 becomes a hit.
    EXPECT_FALSE(isHitAt(0.95f));
    box->object->SetAngle(45);  // the angle still follows
    EXPECT_TRUE(isHitAt(0.95f));
    // The second argument makes the box smaller, and its corner no longer reaches the ball.
    box->SetPlace({0, 5}, {0.5f, 0.5f});
    EXPECT_FALSE(isHitAt(0.95f));
    // Undoes SetPlace: the box is back with its object, which the parent has meanwhile carried to
    // x = 6.
    box->FollowObject();
    EXPECT_FALSE(isHitAt(0));
    EXPECT_TRUE(isHitAt(6));
    parent->SetPosition({0, 0});
    box->object->SetAngle(0);
    box->SetSize({8, 1});
    EXPECT_TRUE(isHitAt(4));
    EXPECT_EQ(Vector2(box->WorldBounds().size), (Vector2{8, 1}));

    parent->SetActive(false);
    EXPECT_FALSE(isHitAt(0));
    parent->SetActive(true);
    box->SetEnabled(false);
    EXPECT_FALSE(isHitAt(0));
    box->SetEnabled(true);
    EXPECT_TRUE(isHitAt(0));
    CastHit hit;
    LayerMask balls = MaskOf({"Ball"});
    EXPECT_FALSE(Physics::CastCircleFirst({0, 0}, radius, {0, 1}, 20, balls, hit));
    // Changing the object's layer is enough; the collider itself is not touched.
    box->object->layer = LayerByName("Ball");
    EXPECT_TRUE(Physics::CastCircleFirst({0, 0}, radius, {0, 1}, 20, balls, hit));
    box->object->DestroyNow();
    EXPECT_FALSE(isHitAt(0));
}

TEST_F(Queries, KeepRaysAndCirclesApart) {
    auto* area = AddBox({0, 0}, {10, 10});
    // Takes the area out of circle queries, so just the brick is found inside it. The brick in
    // turn is not seen by rays.
    area->forRays = true;
    area->object->layer = LayerByName("PlayArea");
    auto* brick = AddBox({0, 0});
    EXPECT_THAT(Overlap({0, 0}), ElementsAre(brick));
    EXPECT_THAT(CollidersHit({-4, 0}, {1, 0}), ElementsAre(brick));
    EXPECT_TRUE(Physics::IsUnderRay({4.9f, 4.9f}, MaskOf({"PlayArea"})));
    EXPECT_FALSE(Physics::IsUnderRay({5.1f, 0}, MaskOf({"PlayArea"})));
    EXPECT_FALSE(Physics::IsUnderRay({0, 0}, MaskOf({"Default"})));
}

TEST_F(Queries, TellOnceWhenATriggerAreaIsEntered) {
    auto* area = AddBox({0, 0}, {10, 2});
    area->isTrigger = true;
    auto* brick = AddBox({0, 5});
    // The area ends at a height of 1 and the circle's lowest point is 1.4 - 0.4 = 1, so they share
    // a point but do not overlap.
    auto* bonus = AddCircle({3, 1.4f}, 0.4f);  // touches it only
    std::vector<std::pair<Collider*, Collider*>> told;
    Physics::onTriggerEnter.Add(area, [&](Collider* trigger, Collider* other) {
        told.push_back({trigger, other});
    });
    Frames(3, 0.02);
    EXPECT_THAT(told, IsEmpty());
    // The brick's lower side is now at 0.9, which is 0.1 deep in the area. Three frames pass, and
    // it is told once.
    brick->object->SetPosition({0, 1.5f});
    Frames(3, 0.02);
    EXPECT_THAT(std::exchange(told, {}), ElementsAre(std::pair(area, brick)));
    // Raises the top of the area to 1.1, enough to reach the circle. The brick was inside already
    // and is not told again.
    area->object->SetPosition({0, 0.1f});  // whichever of them moves
    Frames(3, 0.02);
    EXPECT_THAT(std::exchange(told, {}), ElementsAre(std::pair(area, bonus)));
    brick->object->SetPosition({0, 5});
    // One frame outside is enough for the next entry to count as new. Leaving is not told.
    Frames(1, 0.02);
    brick->object->SetPosition({0, 1});
    brick->object->SetAngle(45);
    Frames(1, 0.02);
    EXPECT_THAT(told, ElementsAre(std::pair(area, brick)));
}
