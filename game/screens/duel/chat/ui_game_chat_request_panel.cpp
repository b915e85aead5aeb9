/*
 * Builds the quick chat's options at start-up, one button for each message in the list, and passes
 * on the one that is picked. A click runs the button's callback, which sends the id out through
 * GameChat, shows it in the response panel where one is set, and hides the options again.
 */
#include "screens/duel/chat/ui_game_chat_request_panel.h"
#include "base/register.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "match/gameplay_controller.h"
#include "pvp/online/game_chat.h"
#include "screens/duel/chat/emoticon_selection_panel.h"
#include "screens/duel/chat/ui_game_chat_response_panel.h"

void UIGameChatMessage::Initialize(const GameChatMessages::Message& message,
                                   std::function<void(const std::string&)> onSelected) {
    // The id is kept for OnClick, which calls the callback unchecked, so this has to run before
    // the first click.
    object->name = _messageId = message.Id;
    _callback = std::move(onSelected);
    if (message.Sprite)
        _icon->sprite = message.Sprite;
    else
        _textLabel->SetText(message.GetLocalizedText());
}

void UIGameChatRequestPanel::Awake() {
    for (const GameChatMessages::Message& message : _messages->Messages()) {
        Object* option = message.Sprite ? _emojiTemplate->Copy(_emojiMessagesContainer)
                                        : _textTemplate->Copy(_textMessagesContainer);
        option->Get<UIGameChatMessage>()->Initialize(message, [this](const std::string& id) {
            SendChatMessage(id);
            HideChatPanel();
        });
    }
    // The tutorial has no quick chat: the buttons are made all the same, then the whole object is
    // switched off.
    if (GameplayController::Tutorial()) object->SetActive(false);
}

void UIGameChatRequestPanel::ShowChatPanel() { _optionsPanel->Show(); }
void UIGameChatRequestPanel::HideChatPanel() { _optionsPanel->Hide(); }

void UIGameChatRequestPanel::SendChatMessage(const std::string& id) {
    GameChat::onMessageSelected({id});
    if (_responePanel) _responePanel->ShowMessage(id);
}

void UIGameChatRequestPanel::DisplayRawMessage(const std::string& text) {
    if (_responePanel) _responePanel->ShowMessageRaw(text);
}

REGISTER(UIGameChatMessage);
REGISTER(UIGameChatRequestPanel);
