#pragma once
#include "ui/framework/ui_view.h"

class GameChatMessages;
class Image;
class Text;

// A player's speech bubble. A new message takes the place of the last.
class UIGameChatResponsePanel : public ViewOf<UIPanelDM, UIPanel> {
public:
    void Awake() override;
    void OnDisable() override { _container->SetActive(false); }

    void ShowMessage(const std::string& id);
    void ShowMessageRaw(const std::string& text);

private:
    Ref<GameChatMessages> _messages;
    Ref<Image> _icon;
    Ref<Text> _textLabel;
    Ref<Object> _container;
    bool _localMessages = false;  // otherwise it shows what arrives

    void Show(const struct Sprite* picture, const std::string& text, float seconds);
    Routine HideAfter(float seconds);

    BOOST_DESCRIBE_CLASS(UIGameChatResponsePanel, (UIPanel), (), (),
                         (_messages, _icon, _textLabel, _container, _localMessages))
};
