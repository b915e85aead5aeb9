// Fires skills in a window and photographs each play at even steps, to be looked at as a strip (`montage`):
//
//     trial_skill_strips FOLDER bottom|top|turned|mission [ID...]
//
// Without ids it fires all avatars' skills, or in a mission all power-ups and boosters that need only a
// board.
#include <cstdio>
#include "config/arena_set.h"
#include "config/init_data.h"
#include "engine/app/app.h"
#include "engine/draw/drawing.h"
#include "engine/draw/sprite.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/scenes/resources.h"
#include "engine/scenes/scene.h"
#include "match/aiming/shoot_handler.h"
#include "match/board/grid_controller.h"
#include "match/match_mode.h"
#include "match/player_controller.h"
#include "pvp/gameplay_controller_pvp.h"
#include "pvp/lineup.h"
#include "pvp/shoot_pvp.h"

namespace {
constexpr double frame = 0.05;  // seconds
// At 0.05 seconds a frame, a picture is taken every 0.2 seconds, and the 28 frames of aftermath
// last 1.4 seconds, which gives seven pictures.
constexpr int framesPerPicture = 4, framesOfAftermath = 28, level = 2;

// From the enemy's edge: his bricks are positive, the user's negative.
constexpr int board[][9] = {{},
                            {9, 0, 12, 9, 0, 9, 30, 0, 9},
                            {0, 6, 4, 0, 8, 6, 0, 14, 0},
                            {3, 0, 7, 5, 0, 2, 6, 0, 0},
                            {0, 0, 3, 0, 0, 9, -5, 2, 0},
                            {0, 0, -6, 0, 0, 0, 0, 0, 0},
                            {},
                            {0, -4, 0, 0, -7, 0, 0, -3, 0},
                            {-8, 0, 0, -6, 0, 0, -8, 0, 0},
                            {0, -9, -9, 0, 0, -9, 0, 0, -9}};

// A mission without turns.
class BareMission : public GameplayController {
public:
    // LayBoard asks this and then leaves out the user's own bricks.
    bool IsMission() const override { return true; }
    void Initialize() override {
        _statesContainer = object->Add<GameplayStatesContainer>();
        // The copy stays asleep until its type and controller are set, so that nothing in it wakes
        // without them. The one side serves as starting, current and local player.
        Object* side = Resources::Template("Match/PlayerBottom")->CopyAsleep(object);
        _startingPlayer = _currentPlayer = _localPlayerController = side->Get<PlayerController>();
        _currentPlayer->Type = PlayerType::Bottom;
        _currentPlayer->SetController(this);
        side->Wake();
        _currentPlayer->SetPlayerProps({});
    }
};

void Frames(int count, double seconds = frame) {
    while (count-- > 0) App::Frame(seconds);
}

// Needs a current player, whose side decides which way up the table is laid. What lay on the grid
// before is cleared.
void LayBoard(GameplayController* match) {
    const PlayerType user = match->CurrentPlayer()->Type;
    GridController* grid = match->Grid();
    grid->Clear();
    for (int row = 0; row < int(std::size(board)); ++row)
        for (int x = 0; x < grid->Width(); ++x) {
            // The rows are mirrored for a user at the top, the columns are not: row 9, the user's
            // last, lands at y = 9 for the bottom and at Height() - 10 for the top. The table has
            // nine columns, so the grid must not be wider.
            const int life = board[row][x], y = user == PlayerType::Bottom ? row : grid->Height() - 1 - row;
            if (life == 0 || (life < 0 && match->IsMission())) continue;
            auto model = std::make_shared<BrickObjectModel>();
            model->Value = std::abs(life);
            // Each brick starts at half of its maximum: a 9 in the table becomes 9 of 18.
            model->MaxValue = 2 * model->Value;
            grid->CreateArenaObject(model, x, y, life < 0 ? user : Opponent(user), false);
        }
    Frames(2, 0.3);
}

// Just after its use.
void Photograph(Skill& skill, const std::string& path) {
    // Frames without a playing effect use up the aftermath even if they come before the effect or
    // between two parts of it. A skill that shows no effect thus gets 28 frames and the pictures
    // 100 to 106.
    for (int count = 0, left = framesOfAftermath; left > 0; ++count) {
        Frames(1);
        if (!skill.Effect() || !skill.Effect()->IsPlaying()) --left;
        // Counting from 100 keeps the names equally long, so that sorting by name gives the order
        // in time. The first picture comes after two frames, 0.1 seconds after the use.
        if (count % framesPerPicture == 1)
            Drawing::SaveScreenshot(Concat(path, "-", 100 + count / framesPerPicture, ".png"));
    }
}

void FireInDuel(const AvatarStat& avatar, PlayerType side, const std::string& path) {
    // Both sides get the same avatar, so the skill is there whichever side is to fire it.
    Lineup::local = Lineup::opponent = Lineup{avatar.Id, level};
    Resources::FindAsset<ArenaSet>("ArenaSet")->SelectArena("arena_1");
    Scenes::Load("UIGameplayPVP");
    Scenes::Load("GameplayPVP");
    auto* duel = Scenes::FindFirst<GameplayControllerPVP>();
    while (!duel->CurrentPlayer() || !duel->CurrentPlayer()->HasTurn()) Frames(1, 0.3);
    PlayerController* user = side == PlayerType::Bottom ? duel->BottomPlayer() : duel->TopPlayer();
    // The duel may have begun with the other side. The turn is ended and handed over by hand,
    // listeners included, before the shooting state is entered.
    duel->CurrentPlayer()->OnTurnEnd();
    duel->SetCurrentPlayer(user);
    GameplayController::onTurnChanged(duel);
    duel->GoToState<GameplayStateShootPVP>();
    user->shootHandler->SetStatus(ShootState::WaitForSkillEnd);  // nobody aims
    // The user goes into the skill with about half of his health gone.
    user->DealDamage(user->Health() / 2, DamageSourceType::Other, true);
    LayBoard(duel);
    duel->GetState<GameplayStateShootPVP>()->UseSkill(user->CurrentSkill());
    Photograph(*user->CurrentSkill(), path);
}

// Builds a mission by hand from templates, without loading a scene, and takes it down again, so
// that each record starts on a fresh stage.
void FireInMission(const std::vector<SkillDataPVE>& records, const std::string& id, const std::string& path) {
    Object* stage = Object::Create("Stage");  // in no scene, so it is not unloaded
    for (const char* name : {"SoundManager", "ColorsManager", "Match/Camera", "Match/Bounds", "Match/Effects",
                             "Match/SkillHolder"})
        Resources::Template(name)->Copy(stage);
    auto* background = Object::Create("Background", stage)->Add<SpriteRenderer>();
    background->sprite = Sprite::Find("background/mission");
    Object* place = Object::Create("Board", stage);
    place->Add<GridController>();
    auto* mission = place->Add<BareMission>();
    Frames(1);
    mission->StartGame(false);
    LayBoard(mission);
    auto skill = Skill::Factory<SkillDataPVE>(records).GetSkill(id, mission, 0);
    skill->Use();
    Photograph(*skill, path);
    // The skill was made for this mission, so it is released while the mission still exists.
    skill.reset();
    stage->Destroy();
    Frames(1);
}
}  // namespace

int main(int count, char** arguments) {
    if (count < 3) return std::puts("trial_skill_strips FOLDER bottom|top|turned|mission [ID...]"), 2;
    const std::string folder = arguments[1], view = arguments[2];
    const std::vector<std::string> ids(arguments + 3, arguments + count);
    // Without ids everything is asked for.
    auto isAsked = [&](const std::string& id) { return ids.empty() || std::ranges::count(ids, id) > 0; };
    auto pathOf = [&](const std::string& id) { return Concat(folder, "/", id, "-", view); };

    App::Options options;
    options.width = 270, options.height = 480;
    App::Start(options);
    MatchMode::isRotated = view == "turned";
    const InitData& data = *Resources::FindAsset<InitData>("InitData");
    if (view == "mission") {
        for (const SkillDataPVE& record : data.SkillsPVE.SkillsPVE) {
            // These two are left out even when they are asked for by id.
            if (!isAsked(record.Id) || record.Id == "PowerUp_RevertMove" || record.Id == "PowerUp_StepBack")
                continue;
            FireInMission(data.SkillsPVE.SkillsPVE, record.Id, pathOf(record.Id));
        }
    } else {
        for (const AvatarStat& avatar : data.AvatarStats.AvatarStats) {
            // In a duel the ids are those of skills, not of avatars, and the pictures are named
            // after them too.
            if (!isAsked(avatar.SkillId)) continue;
            // Any view but "bottom" fires from the top; "turned" differs from "top" only in the
            // rotation set above.
            FireInDuel(avatar, view == "bottom" ? PlayerType::Bottom : PlayerType::Top,
                       pathOf(avatar.SkillId));
            // The next duel loads the same two scenes again, and FindFirst must not come upon the
            // old one.
            Scenes::UnloadAll();
        }
    }
    App::Stop();
    // A counted error makes the run fail with 1, even when all pictures were written; wrong usage
    // gives 2.
    return ErrorCount() > 0;
}
