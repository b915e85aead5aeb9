#pragma once
#include "screens/duel/chat/game_chat_messages.h"
#include "ui/framework/ui_view.h"

class EmoticonSelectionPanel;
class Image;
class Text;
class UIGameChatResponsePanel;

// One thing to say, as a button.
class UIGameChatMessage : public ViewOf<UIPanelDM, UIPanel> {
public:
    void Initialize(const GameChatMessages::Message& message,
                    std::function<void(const std::string&)> onSelected);
    void OnClick() { _callback(_messageId); }

private:
    Ref<Image> _icon;
    Ref<Text> _textLabel;
    std::function<void(const std::string&)> _callback;
    std::string _messageId;

    BOOST_DESCRIBE_CLASS(UIGameChatMessage, (UIPanel), (OnClick), (), (_icon, _textLabel))
};

// The quick chat's button, and the phrases and faces that it offers.
class UIGameChatRequestPanel : public ViewOf<UIPanelDM, UIPanel> {
public:
    void Awake() override;

    void ShowChatPanel();
    void HideChatPanel();
    void SendChatMessage(const std::string& id);      // to the opponent, and into the own bubble
    void DisplayRawMessage(const std::string& text);  // only into the bubble

private:
    Ref<GameChatMessages> _messages;
    Ref<EmoticonSelectionPanel> _optionsPanel;
    Ref<Object> _textMessagesContainer, _emojiMessagesContainer, _textTemplate, _emojiTemplate;
    Ref<UIGameChatResponsePanel> _responePanel;

    BOOST_DESCRIBE_CLASS(UIGameChatRequestPanel, (UIPanel), (ShowChatPanel, HideChatPanel), (),
                         (_messages, _optionsPanel, _textMessagesContainer, _emojiMessagesContainer,
                          _textTemplate, _emojiTemplate, _responePanel))
};
