/*
 * Fills the speech bubble with a picture or a text and takes it away after a while. Messages by id
 * and raw texts both end in Show, which replaces what is there and starts the timer anew.
 */
#include "screens/duel/chat/ui_game_chat_response_panel.h"
#include "base/register.h"
#include "core/sound/play_sound.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "pvp/online/game_chat.h"
#include "screens/duel/chat/game_chat_messages.h"

namespace {
constexpr float messageTime = 1.5f, freeTextTime = 3;  // seconds
}

void UIGameChatResponsePanel::Awake() {
    _container->SetActive(false);
    if (_localMessages) return;
    GameChat::onMessageRecieved.Add(
        this, [this](const GameChat::Message& message) { ShowMessage(message.MessageId); });
}

void UIGameChatResponsePanel::ShowMessage(const std::string& id) {
    GameChatMessages::Message message = _messages->GetById(id);
    Show(message.Sprite, message.Sprite ? "" : message.GetLocalizedText(), messageTime);
}

void UIGameChatResponsePanel::ShowMessageRaw(const std::string& text) { Show(nullptr, text, freeTextTime); }

void UIGameChatResponsePanel::Show(const Sprite* picture, const std::string& text, float seconds) {
    // With nothing to show it returns before any change, so a message already on view keeps its
    // text and its time.
    if (!object->IsActive() || (!picture && text.empty())) return;
    _icon->sprite = picture;
    _icon->object->SetActive(picture);
    _textLabel->SetText(text);
    _textLabel->object->SetActive(!picture);
    _container->SetActive(false);  // so that it pops up anew
    _container->SetActive(true);
    PlaySound(SoundId::gameplay_chat_click);
    // Without this, a message that follows another after 1 s would vanish 0.5 s later, when the
    // first one's 1.5 s are over.
    StopRoutines();
    StartRoutine(HideAfter(seconds));
}

Routine UIGameChatResponsePanel::HideAfter(float seconds) {
    co_await Seconds{seconds};
    _container->SetActive(false);
}

REGISTER(UIGameChatResponsePanel);
