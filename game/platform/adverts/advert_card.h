#pragma once
#include "engine/objects/behaviour.h"
#include "platform/adverts/ad_provider.h"

class CanvasGroup;
class Image;
class InteractableElement;
class Text;

// What the game shows in place of an advert: a tip over the whole window, and a countdown to the reward. The
// game goes on behind it, but gets no input. The tips come in their order, also over restarts.
class AdvertCard : public Behaviour {
public:
    static bool Show(std::shared_ptr<Advert> advert, AdUnitType kind);  // false without a free card
    static bool IsShown() { return _instance && _instance->_advert; }

    void Awake() override;
    void Update() override;

private:
    static inline Ref<AdvertCard> _instance;
    Ref<CanvasGroup> _card;
    Ref<Object> _tips;  // a picture for each, named after its text's key; the heading's ends in "_TITLE"
    Ref<Image> _progress;
    Ref<Text> _heading, _tip, _status;
    Ref<InteractableElement> _close;

    std::shared_ptr<Advert> _advert;
    bool _wantsToClose = false;

    void ShowNextTip();
    Routine Play(bool isRewarded);

    BOOST_DESCRIBE_CLASS(AdvertCard, (Behaviour), (), (),
                         (_card, _tips, _progress, _heading, _tip, _status, _close))
};
