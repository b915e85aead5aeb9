#pragma once
#include <functional>
#include <string>
#include "base/math/vector.h"
#include "ui/framework/ui_view.h"

class ClipPlayer;
class Text;

// A short notice that comes up, stands as long as its words take to read, and is gone. It has a ClipPlayer
// with the clips "Show" and "Hide".
class FloatingText : public UIController {
public:
    void Show(const std::string& text, Color color, std::function<void()> onRead);
    void Hide();
    bool IsHidden() const { return !object->IsActive(); }

private:
    Ref<Text> _text;
    Ref<ClipPlayer> _animation;

    Routine Stand(float readingTime, std::function<void()> onRead);

    BOOST_DESCRIBE_CLASS(FloatingText, (UIController), (), (), (_text, _animation))
};

// Tells the player what he must see: not enough coins, no connection. A new text replaces the old one, and
// only one that has stood for as long as its words take counts as read.
class FloatingTextController : public Behaviour {
public:
    static void Show(const std::string& text, Color color = {}, std::function<void()> onRead = {});
    static void GiveWay();  // to what lies below and must be read: the menu tells later what it has cut off
    static bool IsShown();

    void Awake() override { _instance = this; }

private:
    static Ref<FloatingTextController> _instance;
    Ref<FloatingText> _floatingText;
    bool _isToldAgain = false;  // by the menu, unless it has been read

    BOOST_DESCRIBE_CLASS(FloatingTextController, (Behaviour), (), (), (_floatingText))
};
