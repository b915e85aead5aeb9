/*
 * Decides whether a message appears, from its own count and two strings kept in Prefs: the last
 * one shown and the last link opened.
 */
#include "spare/services/news/welcome_message.h"
#include "config/web_addresses.h"
#include "engine/app/prefs.h"
#include "protocol/config/message_records.h"

namespace {
constexpr const char *lastShownKey = "LastWelcomeMessage", *lastLinkKey = "LastWelcomeMessageLinkClicked";

// Includes the start, so the same text with a new start counts as a new message.
std::string Signature(const WelcomeMessage& message) { return message.text + ToText(message.start); }
}  // namespace

bool Welcome::ShouldBeShown(const WelcomeMessage& message) {
    using enum WelcomeMessage::MessageType;
    // A link once opened hides its message, even one that may repeat.
    if (message.type == Link && message.link == Prefs::GetString(lastLinkKey)) return false;
    if (!message.showOnce) return true;
    if (message.type != Maintanance && Prefs::GetString(lastShownKey) == Signature(message)) return false;
    return message.displayedCount < 0;
}

std::string Welcome::GetTextToDisplay(WelcomeMessage& message) {
    // From -1, calls give the main text, then rotation texts 0, 1 and so on, wrapping round.
    int count = message.displayedCount++;
    Prefs::SetString(lastShownKey, Signature(message));
    if (count < 0 || message.rotationTexts.empty()) return message.text;
    return message.rotationTexts[size_t(count) % message.rotationTexts.size()];
}

void Welcome::OpenLink(const WelcomeMessage& message) {
    Prefs::SetString(lastLinkKey, message.link);
    WebAddresses::Open(message.link);
}
