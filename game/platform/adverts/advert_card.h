#pragma once
#include <vector>
#include "engine/objects/behaviour.h"
#include "platform/adverts/ad_provider.h"

class CanvasGroup;
class Image;
class InteractableElement;
class Text;
struct Sprite;

struct AdvertTip {
    std::string key;  // in the file "Texts"; the heading's ends in "_TITLE"
    const Sprite* picture = nullptr;

    BOOST_DESCRIBE_CLASS(AdvertTip, (), (key, picture), (), ())
};

// What the game shows in place of an advert: a tip over the whole window, and a countdown to the reward. The
// game goes on behind it, but gets no input.
class AdvertCard : public Behaviour {
public:
    static bool Show(std::shared_ptr<Advert> advert, AdUnitType kind);  // false without a free card
    static bool IsShown() { return _instance && _instance->_advert; }

    void Awake() override;
    void Update() override;

private:
    static inline Ref<AdvertCard> _instance;
    std::vector<AdvertTip> _tips;
    Ref<CanvasGroup> _card;
    Ref<Image> _picture, _progress;
    Ref<Text> _heading, _tip, _status;
    Ref<InteractableElement> _close;

    std::shared_ptr<Advert> _advert;
    size_t _tipIndex = 0;
    bool _wantsToClose = false;

    void ShowAnotherTip();
    Routine Play(bool isRewarded);

    BOOST_DESCRIBE_CLASS(AdvertCard, (Behaviour), (), (),
                         (_tips, _card, _picture, _progress, _heading, _tip, _status, _close))
};
