/*
 * Declares the popup of a single ball, the panel for each pack offered in it, and their data
 * models. The popup's model brings the ball, the configuration and a buying callback; the popup
 * derives a model for each pack from these. After a successful purchase the buyer raises the
 * model's event, which brings the popup up to date.
 */
#pragma once
#include "base/event.h"
#include "base/math/vector.h"
#include "protocol/config/game_config.h"
#include "ui/framework/ui_popup.h"

class BallItem;
class Image;
class RectTransform;
class Text;
struct Sprite;

struct UIBallPackPanelDM : UIPanelDM {
    std::shared_ptr<BallItem> Ball;
    int PackCount = 0;  // how many packs stand on this heap
    int BallCount = 0;
    // For the whole heap, not for one ball or one pack.
    int Price = 0;  // bucks
    // Gets the number of balls, not of packs.
    std::function<void(int ballCount)> OnClick;

    const Sprite* Icon() const;

    BOOST_DESCRIBE_CLASS(UIBallPackPanelDM, (UIPanelDM), (), (), ())
};

// A heap of balls with its price.
class UIBallPackPanel : public ViewOf<UIBallPackPanelDM, UIPanel> {
public:
    void OnClick();

private:
    Ref<Object> _heap;  // every image below it shows the ball
    Ref<Text> _ballCountTMP, _priceTMP;

    void OnUpdateView() override;

    BOOST_DESCRIBE_CLASS(UIBallPackPanel, (UIPanel), (OnClick), (), (_heap, _ballCountTMP, _priceTMP))
};

struct UIBallInfoPopupDM : UIPopupDM {
    std::shared_ptr<BallItem> Ball;
    // A copy, so the packs offered stay as they were when the popup was opened.
    GameConfig Config;
    // Receives the model itself, not const, so that the buyer can raise OnBallsBought on it once
    // the answer has come.
    std::function<void(UIBallInfoPopupDM&, int ballCount)> OnBuyClick;
    Event<> OnBallsBought;

    BOOST_DESCRIBE_CLASS(UIBallInfoPopupDM, (UIPopupDM), (), (), ())
};

// What a ball can do, and packs of it for bucks.
class UIBallInfoPopup : public ViewOf<UIBallInfoPopupDM, UIPopup> {
public:
    void OnBuyClick(int count);
    static std::string GetRarityName(int rarity);
    static Color GetRarityColor(int rarity);

private:
    Ref<Image> _ballImage, _topBarImage, _bottomBarImage;
    Ref<Text> _ballNameTMP, _ballRarityTMP, _packsTMP;
    Ref<Text> _ballHPValueTMP, _startingBallsValueTMP, _guidelineLengthValueTMP;
    // Their order is that of the configured bundles, and their number limits how many can be
    // offered.
    std::vector<Ref<UIBallPackPanel>> _ballPackPanels;
    Ref<RectTransform> _window;
    // Set from the described members below; the popup picks one according to whether it has packs.
    float _heightWithPacks = 0, _heightWithoutPacks = 0;  // of the window, canvas units

    void OnInit() override;
    void OnPrepare() override;
    void OnUpdateView() override;

    BOOST_DESCRIBE_CLASS(UIBallInfoPopup, (UIPopup), (), (),
                         (_ballImage, _topBarImage, _bottomBarImage, _ballNameTMP, _ballRarityTMP, _packsTMP,
                          _ballHPValueTMP, _startingBallsValueTMP, _guidelineLengthValueTMP, _ballPackPanels,
                          _window, _heightWithPacks, _heightWithoutPacks))
};
