#pragma once
#include <functional>
#include <optional>
#include <string>
#include "base/math/vector.h"
#include "base/ref.h"

class GameplayController;
class Object;

// What a player can make out on the screen.
namespace Sight {
struct Button {
    std::string name;  // the end of its path
    std::string view;  // the class of its menu or popup, if it has one
    Vector2 place;     // its middle, in pixels
    Vector2 size;
    std::string text;  // the first one on it
    Ref<Object> object;
};

// Of the buttons that a finger can reach, the one with the lowest rank.
std::optional<Button> BestButton(const std::function<double(const std::string& name)>& rank);
std::optional<Button> ButtonAt(Vector2 place);  // that a tap there would press

GameplayController* AnyMatch();  // also while an opponent is sought, and at the results
GameplayController* Match();     // the one that is running, if any
bool IsInMatchScene();
bool IsAtResults();
bool IsVersus();  // an opponent is found, and the duel hasn't begun
bool CanShoot();
bool IsSkillAtWork();  // from its rule to the end of its show
bool IsOnMainPage();
bool IsAtRest();       // there, and no call to the server is under way
bool IsBlocked();      // by the throbber or the loading screen
std::string Screen();  // the app's state, and the popup over it
}  // namespace Sight
