/*
 * Pressing S starts a routine that saves one picture of the screen for each label, all with the
 * same number in their names. Each series waits for the one before it, so keys pressed meanwhile
 * queue up. Only then does it move on to a number that no label has a file for, which keeps the
 * pictures of earlier runs.
 */
#include "devtools/screen_shooter.h"
#include <algorithm>
#include <filesystem>
#include "base/register.h"
#include "devtools/shortcut.h"
#include "engine/app/app.h"
#include "engine/draw/drawing.h"
#include "engine/scenes/scene.h"

namespace {
std::string Folder() { return App::DataFolder() + "/screenshots"; }
}  // namespace

std::string ScreenShooter::PathOf(size_t label) const {
    std::string name = labels[label];
    // Windows allows no colon in a file name: "9:16" as label 0 of series 1 becomes
    // "0_1_9-16.png".
    std::ranges::replace(name, ':', '-');
    return Concat(Folder(), "/", label, "_", number, "_", name, ".png");
}

bool ScreenShooter::IsNumberTaken() const {
    for (size_t label = 0; label < labels.size(); ++label)
        if (std::filesystem::exists(PathOf(label))) return true;
    return false;
}

void ScreenShooter::Update() {
    if (IsShortcutDown("S")) _series = StartRoutine(TakeSeries(_series));
}

Routine ScreenShooter::TakeSeries(RoutineHandle before) {
    co_await before;
    std::filesystem::create_directories(Folder());
    while (IsNumberTaken()) ++number;
    Ref<Object> stamp = Scenes::FindObject("DevelopmentVersion");
    if (stamp) stamp->SetActive(false);
    for (size_t label = 0; label < labels.size(); ++label) {
        co_await NextFrame{};
        co_await EndOfFrame{};
        if (Drawing::SaveScreenshot(PathOf(label))) LogInfo("Saved ", PathOf(label));
        co_await NextFrame{};
    }
    if (stamp) stamp->SetActive(true);
    ++number;
}

REGISTER(ScreenShooter);
