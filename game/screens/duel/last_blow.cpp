#include "screens/duel/last_blow.h"
#include <algorithm>
#include <cmath>
#include <numbers>
#include "base/register.h"
#include "core/sound/play_sound.h"
#include "engine/ui/image.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/tweens.h"
#include "match/aiming/pointer.h"
#include "match/board/grid_controller.h"
#include "match/match_mode.h"
#include "match/player_controller.h"
#include "match/show/camera_controller.h"
#include "match/show/effects_controller.h"
#include "pvp/gameplay_controller_pvp.h"
#include "screens/duel/players/ui_player_pvp_panel.h"

namespace {
constexpr float shakeTime = 0.6f;   // seconds
constexpr float burstStep = 0.03f;  // seconds from one column to the next

// Of what falls, in board units and seconds.
constexpr float gravity = 42;
constexpr float leap = 5, drift = 1.6f;  // speeds with which it comes loose
constexpr float spin = 160;              // degrees a second
constexpr float raggedness = 0.05f;      // between the bricks of a row
constexpr float collapseTime = 1.5f;     // until the last one has left the screen

constexpr float bounceHeight = 0.5f, bounceTime = 0.4f;
constexpr float bounceDelay = 1, bounceStep = 0.06f;  // until the first column, and from one to the next

constexpr float fireworksDelay = 1.3f, fireworksStep = 0.22f;  // seconds
constexpr int rockets = 10;

// Of portraits, in canvas units, degrees and seconds.
constexpr Vector2 wayOut{30, 78};  // towards the board
constexpr float growth = 0.45f;
constexpr float jumpHeight = 50, jumpTilt = 8, jumpTime = 0.42f;
constexpr int jumpsOfJoy = 9;
constexpr float bowDepth = 14, bowAngle = -24, bowTime = 0.7f;

float Down() { return MatchMode::isRotated ? 1 : -1; }
float Thrown(float share) { return 4 * share * (1 - share); }  // up to 1 and back

// Seconds from there until it is out of sight.
float TimeOfFall(const GameplayController& duel, Vector3 from) {
    const float way = duel.GameCamera()->Cam()->halfHeight - Down() * from.y + 1;
    return (leap + std::sqrt(leap * leap + 2 * gravity * way)) / gravity;
}
}  // namespace

void LastBlow::Awake() {
    UIPlayerPVPPanel::onPanelInitialized.Add(this, &LastBlow::OnPanelInitialized);
    PlayerController::onAnyHealthValueChanged.Add(this, &LastBlow::OnHealthChanged);
    GameplayControllerPVP::OnEndGameRequestCall.Add(this, &LastBlow::OnGameEnded);
    GameplayController::onGameRestart.Add(this, [this] { Tweens::CancelAll(object); });
    // The other game's board may have taken a last blow back.
    GameplayController::onTurnChanged.Add(this, [this](GameplayController*) { _struck = nullptr; });
    _fading = _grayscale->Copy();
}

// With every duel.
void LastBlow::OnPanelInitialized(UIPlayerPVPPanel* panel) {
    _panels[panel->LocalPlayerPanel()] = panel;
    Object* portrait = panel->Portrait();
    Tweens::CancelAllBelow(portrait);
    portrait->Rect()->SetAnchoredPosition({});
    portrait->SetLocalAngle(0);
    portrait->SetLocalScale({1, 1, 1});
    for (Image* image : portrait->FindAllInChildren<Image>(true)) image->material = nullptr;
}

// His edge bursts from the middle outwards.
void LastBlow::OnHealthChanged(PlayerController* player, int, int now) {
    if (now > 0 || _struck == player) return;  // knights that land together tell it one after the other
    _struck = player;
    // Later in this frame: the brick that has struck him shakes the view, too, and would cut this short.
    CallAfter(this, 0, [] { CameraShakeTrigger::ShakeScreen(shakeTime); });
    const float edge = player->pointer->object->Position().y;
    const int reach = player->Controller()->Grid()->Width() / 2;
    for (int column = -reach; column <= reach; ++column)
        CallAfter(this, burstStep * float(std::abs(column)), [=, this, isAlly = player->IsLocal()] {
            _effects->Burst({float(column) * GridController::CellSize, edge}, isAlly);
        });
}

void LastBlow::OnGameEnded(GameplayController* controller) {
    auto& duel = static_cast<GameplayControllerPVP&>(*controller);
    if (duel.PvpGameInfo()->IsUndecided) return;  // nobody knows yet who has lost
    const MatchResult result = duel.PvpGameInfo()->LocalPlayerMatchResult;
    if (result == MatchResult::Draw) {
        for (PlayerController* player : duel.Players()) Bounce(player, 0);
        for (UIPlayerPVPPanel* panel : _panels) Jump(panel, 1, false);
        return;
    }
    const bool hasWon = result == MatchResult::Win;
    PlayerController* winner = hasWon ? duel.LocalPlayerController() : duel.RemotePlayerController();
    Collapse(winner->Enemy);
    Bounce(winner, bounceDelay);
    if (hasWon) LightFireworks(*duel.Grid());
    Jump(_panels[hasWon], jumpsOfJoy, true);
    HangHead(_panels[!hasWon]);
}

// ---- The board

// Row after row, from his edge on.
void LastBlow::Collapse(PlayerController* loser) {
    const GridController& grid = *loser->Controller()->Grid();
    const int edge = grid.GetMaxLineIndex(loser->Type), rows = grid.Height();
    const float lastFall =
        TimeOfFall(*loser->Controller(), grid.GetWorldPosition(0, grid.GetMaxLineIndex(loser->Enemy->Type)));
    const float step = std::max(0.f, collapseTime - raggedness - lastFall) / float(rows);
    float delay = 0;
    for (int away = 0; away < rows; ++away) {
        bool isEmpty = true;
        for (GridCell* cell : grid.GetHorizontalLine(std::abs(edge - away))) {
            if (!cell->Taken() || cell->ArenaObject()->Owner() != loser->Type) continue;
            Fall(cell->ArenaObject(), delay + Between(0, raggedness));
            isEmpty = false;
        }
        if (isEmpty) continue;
        CallAfter(this, delay, [] { PlaySound(SoundId::gameplay_ball_hit_block); });
        delay += step;
    }
}

// Down the screen and out of it. Then it is back in its cell, and too small to be seen: the pool gives it out
// at its full size again.
void LastBlow::Fall(ArenaObject* piece, float delay) {
    const GameplayController& duel = *piece->Controller();
    const Vector3 home = duel.Grid()->GetWorldPosition(piece->Cell());
    const float time = TimeOfFall(duel, home);
    const float aside = Between(-drift, drift), turn = Between(-spin, spin);
    const float angle = piece->object->LocalAngle();
    ValueTo(piece->object, 0, time, time, [=, fallen = piece->object](float now) {
        const float sunk = (gravity * now / 2 - leap) * now;
        fallen->SetLocalPosition(home + Vector3{aside * now, Down() * sunk, 0});
        fallen->SetLocalAngle(angle + turn * now);
        if (now < time) return;
        fallen->SetLocalPosition(home);
        fallen->SetLocalScale({});
    }).After(delay);
}

void LastBlow::Bounce(PlayerController* player, float delay) {
    CallAfter(this, delay, [] { PlaySound(SoundId::gameplay_blocks_advance); });
    const GridController& grid = *player->Controller()->Grid();
    for (ArenaObject* piece : grid.GetObjects(player->Type)) {
        const Vector3 home = grid.GetWorldPosition(piece->Cell());
        ValueTo(piece->object, 0, 1, bounceTime, [home, bounced = piece->object](float share) {
            bounced->SetLocalPosition(home - Vector3{0, Down() * Thrown(share) * bounceHeight, 0});
        }).After(delay + bounceStep * float(piece->Cell()->X()));
    }
}

void LastBlow::LightFireworks(const GridController& grid) {
    for (int rocket = 0; rocket < rockets; ++rocket)
        CallAfter(this, fireworksDelay + fireworksStep * float(rocket), [=, this, grid = Ref(&grid)] {
            const Vector3 corner = grid->GetWorldPosition(0, 0);
            const float side = rocket % 2 ? 1 : -1;
            _effects->Burst({side * Between(0, corner.x), Between(-corner.y, corner.y)}, true);
            PlaySound(SoundId::gameplay_block_destroyed);
        });
}

// ---- The portraits

// Leaning to one side and to the other. Who has won grows out of his panel.
void LastBlow::Jump(UIPlayerPVPPanel* panel, int times, bool hasWon) {
    if (!panel) return;
    const Vector2 out =
        hasWon ? Vector2{wayOut.x, panel->LocalPlayerPanel() ? wayOut.y : -wayOut.y} : Vector2{};
    ValueTo(panel->Portrait(), 0, float(times), float(times) * jumpTime,
            [=, portrait = panel->Portrait()](float jumps) {
                const float grown = Eased(Ease::OutBack, std::min(jumps, 1.f));
                const float height = Thrown(jumps - std::floor(jumps)) * jumpHeight;
                portrait->Rect()->SetAnchoredPosition(out * grown + Vector2{0, height});
                portrait->SetLocalAngle(std::sin(jumps * std::numbers::pi_v<float>) * jumpTilt);
                if (hasWon) portrait->SetLocalScale(Vector3(1, 1, 1) * (1 + growth * grown));
            });
}

void LastBlow::HangHead(UIPlayerPVPPanel* panel) {
    if (!panel) return;
    Object* portrait = panel->Portrait();
    MoveAnchoredTo(portrait->Rect(), {0, -bowDepth}, bowTime).WithEase(Ease::InOutCubic);
    TurnTo(portrait, bowAngle, bowTime).WithEase(Ease::InOutCubic);
    for (Image* image : portrait->FindAllInChildren<Image>(true)) image->material = _fading.get();
    ValueTo(this, 1, 0, bowTime, [this](float left) { _fading->SetFloat("_Saturation", left); });
}

REGISTER(LastBlow);
