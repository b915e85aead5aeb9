/*
 * Chooses the angle of one shot for each way of aiming. Careful and ordinary players score a fan
 * of angles with LookAhead, while beginners and dreamers point at one brick; both results then go
 * through Missing, which adds a random error and clamps to the limit. The bot's angle and the
 * random one skip that step. LetsTurnPass has to be asked before ChooseAngle, which gives a
 * dreamer an angle in any round.
 */
#include "trials/tournament/aim.h"
#include <algorithm>
#include <tuple>
#include "base/math/trigonometry.h"
#include "base/random.h"
#include "engine/objects/object.h"
#include "match/aiming/ai.h"
#include "match/aiming/drag_handler.h"
#include "match/aiming/shoot_handler.h"
#include "match/board/grid_controller.h"
#include "match/gameplay_controller.h"
#include "match/objects/brick.h"
#include "match/player_controller.h"
#include "trials/tournament/look_ahead.h"

namespace {
constexpr float aimError = 2, ordinaryError = 3;  // of a person, standard deviation in degrees
constexpr int ordinarySight = 3;                  // hits
constexpr float step = 2;                         // between the angles that he considers, degrees
constexpr double nearby[] = {1, 0.607, 0.135};    // how often he hits as many steps beside his choice
constexpr float limit = DragHandler::rotationLimit;

float Missing(float angle, float error = aimError) {
    return std::clamp(AI::NextGaussian(angle, error), -limit, limit);
}

// A good shot among bad ones is a bad choice for a hand that misses.
float BestStretch(PlayerController& player, int sight = 0) {
    LookAhead volley(player);
    std::vector<double> worth;
    for (float angle = -limit; angle <= limit; angle += step) worth.push_back(volley.Worth(angle, sight));
    float best = 0;
    double most = -1;
    for (int i = 0; i < int(worth.size()); ++i) {
        double sum = 0, parts = 0;
        for (int beside = -2; beside <= 2; ++beside) {
            // Neighbours outside the fan are left out of both sums, so an angle at the edge is not
            // marked down for them. The first one divides by 1 + 0.607 + 0.135 = 1.742, one in the
            // middle by 2.484.
            if (i + beside < 0 || i + beside >= int(worth.size())) continue;
            sum += worth[size_t(i + beside)] * nearby[std::abs(beside)];
            parts += nearby[std::abs(beside)];
        }
        // A later angle must be strictly better, so of equals the lowest stays.
        if (sum / parts <= most) continue;
        most = sum / parts;
        best = -limit + float(i) * step;
    }
    return best;
}

float AtNearest(PlayerController& player) {
    std::vector<Brick*> bricks = player.Controller()->Grid()->GetObjectsOfType<Brick>(player.Enemy->Type);
    if (bricks.empty()) return 0;
    const Brick* nearest = *std::ranges::min_element(bricks, {}, [](const Brick* brick) {
        // Rounds are compared first, then life with its sign turned: of two bricks 2 rounds away,
        // the one with 30 lives goes before the one with 10.
        return std::tuple(LookAhead::RoundsToArrival(*brick), -brick->Life());
    });
    Vector2 way = Vector2(nearest->object->Position() - player.shootHandler->ActualShootPosition());
    if (player.Type == PlayerType::Top) way = -way;
    return float(AngleOf(way.y, -way.x));
}
}  // namespace

bool LetsTurnPass(Aim aim, const PlayerController& player) {
    return aim == Aim::Dreamer && player.Controller()->CurrentWave() % 3 == 0;
}

float ChooseAngle(Aim aim, PlayerController& player) {
    switch (aim) {
        case Aim::Careful: return Missing(BestStretch(player));
        case Aim::Ordinary: return Missing(BestStretch(player, ordinarySight), ordinaryError);
        case Aim::Bot: return player.autoShooter->ComputeShootAngle();
        case Aim::Dreamer:
        case Aim::Beginner: return Missing(AtNearest(player));
        case Aim::Anywhere: return SharedRandom::Range(-limit, limit);
    }
    return 0;
}
