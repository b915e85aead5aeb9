#pragma once
#include "ui/binding/observable_object.h"

struct Sprite;

// One line of what a bundle holds.
class ShortItemInfo : public ObservableObject {
public:
    static constexpr const char* BucksIconId = "Cash_Category";
    static constexpr const char* CoinsIconId = "Coins_Category";
    static constexpr const char* BucksTextIconId = "<sprite index=1>";
    static constexpr const char* CoinsTextIconId = "<sprite index=0>";

    // A localized text is the id of a ball or an avatar, and reads as its name.
    ShortItemInfo(const std::string& iconId, const std::string& text, bool isLocalized);

    const std::string& IconId() const { return _iconId; }
    void SetIconId(const std::string& iconId);
    const Sprite* Icon() const { return _icon; }
    void SetIcon(const Sprite* icon);
    std::string Text() const;
    void SetText(const std::string& text);

private:
    std::string _iconId, _text;
    const Sprite* _icon;
    bool _isLocalized;

    BOOST_DESCRIBE_CLASS(ShortItemInfo, (ObservableObject), (IconId, SetIconId, Icon, SetIcon, Text, SetText),
                         (), ())
};
