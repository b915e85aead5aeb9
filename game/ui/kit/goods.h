#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include "base/math/vector.h"
#include "engine/motion/tween.h"
#include "engine/objects/behaviour.h"

class Image;
class Text;
struct Sprite;

// The pieces that show what a player has and can buy. Each stands on the template of its name, and a view
// fills it in OnUpdateView; none needs to be active for that.

// A balance with its sign: "12,500".
class CurrencyPill : public Behaviour {
public:
    int64_t Amount() const { return _amount; }
    void SetAmount(int64_t amount);
    void CountTo(int64_t amount);           // the number runs there, and the sign gives a hop
    Object* Icon() const { return _icon; }  // where coins fly to

    void Awake() override { Write(_amount); }

private:
    Ref<Text> _label;
    Ref<Object> _icon;
    int64_t _amount = 0, _written = 0;
    Tween _counting;

    void Write(int64_t amount);

    BOOST_DESCRIBE_CLASS(CurrencyPill, (Behaviour), (), (), (_label, _icon, _amount))
};

// A button that says what it costs.
class PriceButton : public Behaviour {
public:
    // By CurrencyCode. A price that the player can't pay is red; the button still takes his tap.
    void SetPrice(std::string_view currency, int64_t amount, bool isAffordable = true);
    void SetPrice(const std::string& text);    // "$4.99", "Free"
    void SetCaption(const std::string& text);  // a small line above the price; none when empty
    void SetWaiting(bool isWaiting);           // a spinner stands for the price, and no tap is taken

private:
    Ref<Text> _price, _caption;
    Ref<Object> _lines, _waiting;

    BOOST_DESCRIBE_CLASS(PriceButton, (Behaviour), (), (), (_price, _caption, _lines, _waiting))
};

// An avatar, a ball or a reward as a card.
class ItemCard : public Behaviour {
public:
    static constexpr Color blue{0.3f, 0.68f, 1, 1}, green{0.42f, 0.88f, 0.32f, 1}, purple{0.74f, 0.45f, 1, 1},
        gold{1, 0.76f, 0.2f, 1};

    struct Look {
        const Sprite* picture = nullptr;
        std::string name{};
        Color color = blue;         // tells its rarity
        int level = 0;              // 0 shows none
        std::string amount{};       // "x12", on the picture's corner
        int count = 0, needed = 0;  // the bar, green when full; there is none while nothing is needed
        bool isLocked = false, isSelected = false, isNew = false;
    };
    void Show(const Look& look);

    BOOST_DESCRIBE_CLASS(ItemCard, (Behaviour), (), (), ())
};

// A face in a ring.
class AvatarFrame : public Behaviour {
public:
    static constexpr Color own{0.3f, 0.7f, 1, 1}, other{1, 0.42f, 0.4f, 1};

    void Show(const Sprite* picture, int level = 0);  // 0 shows none
    void SetRingColor(Color color);

private:
    Ref<Image> _picture, _ring;
    Ref<Object> _level;

    BOOST_DESCRIBE_CLASS(AvatarFrame, (Behaviour), (), (), (_picture, _ring, _level))
};
