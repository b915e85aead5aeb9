#pragma once
#include <string>
#include "base/math/vector.h"
#include "ui/framework/ui_view.h"

class ClipPlayer;
class Text;

// A short notice that moves over the screen and is gone. It has a ClipPlayer with the clip "Show".
class FloatingText : public UIController {
public:
    void Show(const std::string& text, Color color);
    void Hide();
    bool IsHidden() const { return _isHidden; }

    void Update() override;

private:
    Ref<Text> _text;
    Ref<ClipPlayer> _animation;
    bool _isHidden = false;

    BOOST_DESCRIBE_CLASS(FloatingText, (UIController), (), (), (_text, _animation))
};

// Tells the player what he must see: not enough coins, no connection. A new text replaces the old one.
class FloatingTextController : public Behaviour {
public:
    static void Show(const std::string& text, Color color = {});

    void Awake() override { _instance = this; }

private:
    static Ref<FloatingTextController> _instance;
    Ref<FloatingText> _floatingText;

    BOOST_DESCRIBE_CLASS(FloatingTextController, (Behaviour), (), (), (_floatingText))
};
