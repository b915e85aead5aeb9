/*
 * Runs common errands in the menus through GameDriver's waits, taps and drags, so a button that
 * doesn't become tappable in time ends the errand with GameDriver's exception. The loops that
 * pull, tap or press keys give up or finish quietly, and leave any complaint to the step that
 * follows.
 */
#include "testing/menu_driver.h"
#include "engine/app/input.h"
#include "testing/game_driver.h"
#include "ui/framework/ui_popup.h"

namespace {
using Driver = GameDriver;
constexpr const char* firstArena = "Arena Panel(Clone) (0)/Body";
}  // namespace

void MenuDriver::GoTo(const std::string& page) {
    Driver::Tap("PageBar/" + page);
    Driver::Wait(0.5);
}

// Pulls at most ten times, 150 pixels each, and returns either way. The caller's own tap tells
// whether the thing was reached.
void MenuDriver::ScrollTo(std::string_view thing) {
    for (int pulls = 0; pulls < 10 && !Driver::CanTap(thing); ++pulls) {
        Driver::Drag({270, 400}, {270, 550}, 0.5);
        Driver::Wait(0.5);
    }
}

void MenuDriver::WaveAwayOffers() {
    // A second passes before each check, so an offer that opens just after the last one closed is
    // caught too.
    for (Driver::Wait(1); UIPopupGroup::IsPopupOpen(); Driver::Wait(1)) Driver::PressKey("Escape");
}

void MenuDriver::EmptyChest() {
    Driver::WaitFor("Tap to open!");
    for (int taps = 0; taps < 60 && !Driver::Sees("Summary"); ++taps) Driver::TapAt({270, 480});
    Driver::Tap("Claim/Button");
}

void MenuDriver::Rename(const std::string& name) {
    Driver::Tap("Header/Rename");
    Driver::Tap("Content/InputField");
    Input::FeedText(name);
    Driver::Wait(0.1);
    Driver::Tap("Content/Yes");
}

void MenuDriver::PickArena() {
    Driver::Wait(0.6);
    if (!Driver::CanTap(firstArena)) {  // three wins open the next one
        Driver::Drag({60, 400}, {480, 400});
        Driver::Wait(1);
    }
    Driver::Tap(firstArena);
}

void MenuDriver::SearchDuel() {
    Driver::Tap("PageBar/Main");
    Driver::Tap("Duel!");
    PickArena();
}
