#pragma once
#include <string>

struct WelcomeMessage;

// How often the configuration's welcome message is shown. Its period is for the screen to check.
namespace Welcome {
bool ShouldBeShown(const WelcomeMessage& message);
std::string GetTextToDisplay(WelcomeMessage& message);  // counts as showing it
void OpenLink(const WelcomeMessage& message);
}  // namespace Welcome
