/*
 * Puts buttons into the terminal; the one for spam logs the UTC time 50 times, 0.1 seconds apart,
 * so for about five seconds.
 */
#include "devtools/terminal/terminal_commands.h"
#include "base/date_time.h"
#include "base/register.h"

namespace {
constexpr int spamLines = 50;
constexpr float spamPause = 0.1f;  // seconds
}  // namespace

void TerminalButton::Offer(std::string label, std::function<void()> method) {
    // Kept, because OnDestroy finds the button in the list by this pointer.
    _command = std::make_shared<TerminalCommand>(TerminalCommand{std::move(label), std::move(method)});
    Terminal::Add(_command);
}

void SpamCommand::Awake() {
    Offer("Spam", [this] { StartRoutine(Spam()); });
}

Routine SpamCommand::Spam() {
    for (int line = 0; line < spamLines; ++line) {
        co_await Seconds{spamPause};
        Terminal::Log(DateTime::UtcNow().Format("HH:mm:ss"));
    }
}

REGISTER(ClearCommand);
REGISTER(SpamCommand);
