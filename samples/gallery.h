/*
 * Declares the gallery's central behaviour and the pairs of data model and view for its screens.
 * Controls read the shared values through getters and change them through setters, which pass the
 * field, the new value and the property's name to Set. The buttons' methods open screens by their
 * models, and ViewOf names the model that belongs to each view. The descriptions list members by
 * name, so they must follow any renaming.
 */
#pragma once
#include <algorithm>
#include <string>
#include "ui/binding/observable_behaviour.h"
#include "ui/binding/observable_collection.h"
#include "ui/binding/observable_object.h"
#include "ui/framework/ui_context_panel.h"
#include "ui/framework/ui_popup.h"
#include "ui/framework/ui_tivane_menu.h"

// Only Refs to these are held here, so their names are enough and their headers stay out.
class FastLUTPostprocess;
class SceneDissolvePostprocess;
class Text;

// Every kind of screen and control in one scene, to look at and to try: ./run --scene Gallery

// A row of its list.
struct GalleryPlayer : ObservableObject {
    // Plain fields, which tell nobody when assigned; AddPlayer fills them before the row joins the
    // list.
    std::string Name;
    int Trophies = 0;
    BOOST_DESCRIBE_CLASS(GalleryPlayer, (ObservableObject), (Name, Trophies), (), ())
};

// Needs no Gallery object, so other code can turn the pages too.
void OpenGalleryPage(int index);

// What its buttons do, and the values that its controls share.
class Gallery : public ObservableBehaviour {
public:
    void OpenPage(int index) { OpenGalleryPage(index); }
    void OpenOffer();
    void OpenMap();
    void OpenMission();
    void ShowTip();
    void HideTip();
    void ShowText();
    void Wait();
    void Load();
    void Grade();  // other colours fade in; the next time they go
    void Dissolve();
    void AddPlayer();
    void SortPlayers();
    void ChooseLanguage(std::string abbreviation);

    ObservableCollection<std::shared_ptr<GalleryPlayer>> Players;
    int Coins() const { return _coins; }
    void SetCoins(int coins);
    // Computed from the coins at each call, so a change that bypassed SetCoins would leave its
    // watchers with the old answer.
    bool IsRich() const { return _coins >= 1300; }
    int News() const { return _news; }
    // Stops at 0: from 3, three calls use up the news and a fourth sets 0 again.
    void ReadNews() { Set(_news, std::max(_news - 1, 0), "News"); }
    float Volume() const { return _volume; }
    void SetVolume(float volume) { Set(_volume, volume, "Volume"); }
    bool Music() const { return _music; }
    void SetMusic(bool music) { Set(_music, music, "Music"); }
    std::string PlayerName() const { return _playerName; }
    void SetPlayerName(std::string name) { Set(_playerName, std::move(name), "PlayerName"); }
    // From the first 1200, two calls reach 1300, where IsRich turns true.
    void Earn() { SetCoins(_coins + 50); }

    void Awake() override;

private:
    int _coins = 1200, _news = 3;
    float _volume = 0.6f;
    bool _music = true;
    std::string _playerName = "Felisko";
    // Both must be set before Grade and Dissolve run, which use them directly.
    Ref<FastLUTPostprocess> _grading;
    Ref<SceneDissolvePostprocess> _dissolve;

    // Boost.Describe sees only what is listed: a new action or value has to be added here to be
    // found by name. The plain private fields are left out, so reflection reaches them through
    // their accessors.
    BOOST_DESCRIBE_CLASS(Gallery, (ObservableBehaviour),
                         (OpenPage, OpenOffer, OpenMap, OpenMission, ShowTip, HideTip, ShowText, Wait, Load,
                          Grade, Dissolve, AddPlayer, SortPlayers, ChooseLanguage, Players, Coins, SetCoins,
                          IsRich, News, ReadNews, Volume, SetVolume, Music, SetMusic, PlayerName,
                          SetPlayerName, Earn),
                         (), (_grading, _dissolve))
};

// The index makes a separate type of each page, so each has its own view. It must equal the view's
// MenuIndex, which the shared template argument ensures.
template <int index>
struct GalleryPageDM : UITivanMenuDM {
    GalleryPageDM() { _menuIndex = index; }
    BOOST_DESCRIBE_CLASS(GalleryPageDM, (UITivanMenuDM), (), (), ())
};
template <int index>
class GalleryPage : public ViewOf<GalleryPageDM<index>, UITivanMenu> {
    int MenuIndex() const override { return index; }
    BOOST_DESCRIBE_CLASS(GalleryPage, (UITivanMenu), (), (), ())
};

struct GalleryOfferDM : UIPopupDM {
    // Set before the popup opens, as OnUpdateView turns it into the text of the price.
    int price = 0;
    BOOST_DESCRIBE_CLASS(GalleryOfferDM, (UIPopupDM), (price), (), ())
};
class GalleryOffer : public ViewOf<GalleryOfferDM, UIPopup> {
public:
    void Buy();

private:
    Ref<Text> _price;
    void OnUpdateView() override;
    BOOST_DESCRIBE_CLASS(GalleryOffer, (UIPopup), (Buy), (), (_price))
};

struct GalleryQuestionDM : UIPopupDM {
    // Given in code by whoever opens the question, and not described. Yes passes it on even when
    // it is empty.
    std::function<void()> onYes;
    BOOST_DESCRIBE_CLASS(GalleryQuestionDM, (UIPopupDM), (), (), ())
};
class GalleryQuestion : public ViewOf<GalleryQuestionDM, UIPopup> {
public:
    void Yes();

private:
    BOOST_DESCRIBE_CLASS(GalleryQuestion, (UIPopup), (Yes), (), ())
};

// Adds no data; the type alone tells which screen to open, as with the mission and the tip.
struct GalleryMapDM : UIMenuDM {
    BOOST_DESCRIBE_CLASS(GalleryMapDM, (UIMenuDM), (), (), ())
};
class GalleryMap : public ViewOf<GalleryMapDM, UIMenu> {
    BOOST_DESCRIBE_CLASS(GalleryMap, (UIMenu), (), (), ())
};
struct GalleryMissionDM : UIMenuDM {
    BOOST_DESCRIBE_CLASS(GalleryMissionDM, (UIMenuDM), (), (), ())
};
class GalleryMission : public ViewOf<GalleryMissionDM, UIMenu> {
    BOOST_DESCRIBE_CLASS(GalleryMission, (UIMenu), (), (), ())
};

struct GalleryTipDM : UIContextPanelDM {
    BOOST_DESCRIBE_CLASS(GalleryTipDM, (UIContextPanelDM), (), (), ())
};
class GalleryTip : public ViewOf<GalleryTipDM, UIContextPanel> {
    BOOST_DESCRIBE_CLASS(GalleryTip, (UIContextPanel), (), (), ())
};

// The bar at the lower edge: its light stands below the page that is seen.
struct GalleryBarDM : UIHUDDM {
    BOOST_DESCRIBE_CLASS(GalleryBarDM, (UIHUDDM), (), (), ())
};
class GalleryBar : public ViewOf<GalleryBarDM, UIHUD> {
public:
    void Update() override;

private:
    // Update sets its place and width anew each time, so changes made to these elsewhere don't
    // last.
    Ref<RectTransform> _light;
    BOOST_DESCRIBE_CLASS(GalleryBar, (UIHUD), (), (), (_light))
};
