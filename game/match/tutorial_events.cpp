/*
 * Looks up the key among the "Tutorial" texts and raises onSay with the line, which hides itself
 * by default.
 */
#include "match/tutorial_events.h"
#include "ui/localization/localization_service.h"

void TutorialEvents::Say(bool isLocal, std::string_view key, float showTime, float showDelay) {
    onSay({isLocal, LocalizationService::Instance()->GetFromFile("Tutorial", std::string(key)), showTime,
           showDelay});
}
