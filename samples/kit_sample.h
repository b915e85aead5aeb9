/*
 * Declares the kit scene's behaviour, with its handlers and Ref fields described for
 * Boost.Describe, and beside it the tip's data model and the views for the tip and the HUD.
 */
#pragma once
#include "samples/gallery.h"

class CurrencyPill;
class PriceButton;
struct PointerEventData;

// Fills the kit's pieces as a screen would: ./run --scene Kit
class KitSample : public Behaviour {
public:
    void OpenPage(int index) { OpenGalleryPage(index); }
    void Earn();
    void Ask();  // whether to buy
    void ShowTip(PointerEventData* press);
    void HideTip();

    void Start() override;

private:
    Ref<CurrencyPill> _coins;
    Ref<PriceButton> _buy;
    Ref<Object> _avatars, _balls, _faces, _prices;

    void ShowPrices();
    // A coroutine, started by the yes in Ask, because it pauses before it takes the coins.
    Routine Buy();

    BOOST_DESCRIBE_CLASS(KitSample, (Behaviour), (OpenPage, Earn, Ask, ShowTip, HideTip), (),
                         (_coins, _buy, _avatars, _balls, _faces, _prices))
};

struct KitTipDM : UIContextPanelDM {
    // Set by ShowTip before the panel opens; KitTip hands it on to the Tooltip.
    Ref<RectTransform> target;
    BOOST_DESCRIBE_CLASS(KitTipDM, (UIContextPanelDM), (), (), ())
};
class KitTip : public ViewOf<KitTipDM, UIContextPanel> {
    void OnUpdateView() override;
    BOOST_DESCRIBE_CLASS(KitTip, (UIContextPanel), (), (), ())
};

class KitHud : public ViewOf<UIHUDDM, UIHUD> {
    BOOST_DESCRIBE_CLASS(KitHud, (UIHUD), (), (), ())
};
