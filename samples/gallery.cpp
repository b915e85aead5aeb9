/*
 * Carries out what the gallery's buttons ask. Screens open by handing a new data model to the
 * group of their kind, and a popup takes what it shows or runs from that model. The remaining
 * actions change the bound values and the list, or start effects that last a fixed time.
 */
#include "samples/gallery.h"
#include "base/random.h"
#include "base/register.h"
#include "engine/app/time.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text.h"
#include "ui/framework/floating_text.h"
#include "ui/framework/loading_screen.h"
#include "ui/framework/loading_throbber.h"
#include "ui/localization/localization_service.h"
#include "ui/widgets/color_grading.h"
#include "ui/widgets/scene_dissolve.h"

namespace {
constexpr float waitTime = 2;  // seconds that the throbber and the loading screen stay
constexpr float fadeTime = 1;
}  // namespace

void Gallery::Awake() {
    ObservableBehaviour::Awake();
    for (int i = 0; i < 15; ++i) AddPlayer();
}

void Gallery::SetCoins(int coins) {
    // IsRich is derived from the coins and has no setter to announce it, so it is announced here.
    if (Set(_coins, coins, "Coins")) NotifyProperty("IsRich", IsRich());
}

void Gallery::AddPlayer() {
    auto player = std::make_shared<GalleryPlayer>();
    // Counted before the row is added, so the first is "Player 1".
    player->Name = Concat("Player ", Players.Count() + 1);
    player->Trophies = SharedRandom::Range(0, 3000);
    Players.Add(player);
}

void Gallery::SortPlayers() {
    // Most trophies first; the comparison must stay strict, as equal rows may not each precede the
    // other.
    Players.Sort([](const auto& a, const auto& b) { return a->Trophies > b->Trophies; });
}

void Gallery::ChooseLanguage(std::string abbreviation) {
    LocalizationService::Instance()->SetLanguage(abbreviation);
}

void OpenGalleryPage(int index) {
    // A template argument can't come from a run-time index, so one model of each page is made and
    // the index picks among them. Outside 0 to 4 nothing opens.
    std::shared_ptr<UIMenuDM> pages[] = {
        std::make_shared<GalleryPageDM<0>>(), std::make_shared<GalleryPageDM<1>>(),
        std::make_shared<GalleryPageDM<2>>(), std::make_shared<GalleryPageDM<3>>(),
        std::make_shared<GalleryPageDM<4>>()};
    if (index >= 0 && index < 5) UITivaneMenuGroup::Open(pages[index]);
}

void Gallery::OpenOffer() {
    auto offer = std::make_shared<GalleryOfferDM>();
    offer->price = 250;
    UIPopupGroup::Open(offer);
}

void Gallery::OpenMap() { UIMenuGroup::Open(std::make_shared<GalleryMapDM>()); }
void Gallery::OpenMission() { UIMenuGroup::Open(std::make_shared<GalleryMissionDM>()); }
void Gallery::ShowTip() { UIContextPanelGroup::Open(std::make_shared<GalleryTipDM>()); }
void Gallery::HideTip() { UIContextPanelGroup::CloseAny(); }
void Gallery::ShowText() { FloatingTextController::Show("Not enough <sprite=0>"); }

void Gallery::Wait() {
    // The end is fixed once, when the lambda is made, so asking the condition repeatedly doesn't
    // postpone it.
    GlobalLoadingThrobber::Show([end = Time::Now() + waitTime] { return Time::Now() >= end; },
                                [] {
                                    FloatingTextController::Show("Done!", {0.6f, 1, 0.4f, 1});
                                });
}

void Gallery::Load() {
    // The 2 seconds count from the moment the loading screen calls back, not from the press.
    LoadingScreen::Show(0.1f, [this] { CallAfter(this, waitTime, [] { LoadingScreen::Hide(0.1f); }); });
}

void Gallery::Grade() { _grading->SetLutVisibility(_grading->IsEnabled() ? 0 : 1, fadeTime); }
void Gallery::Dissolve() { _dissolve->Dissolve(0, 1, fadeTime, true); }

void GalleryOffer::OnUpdateView() { _price->SetText("<sprite=0> " + std::to_string(DataModel()->price)); }

// Doesn't close the offer itself, but gives the question a callback that does, so the offer stays
// until Yes.
void GalleryOffer::Buy() {
    auto question = std::make_shared<GalleryQuestionDM>();
    question->onYes = [self = Ref(this)] { self->Close(); };
    UIPopupGroup::Open(question);
}

// Hands the callback to Close instead of calling it here.
void GalleryQuestion::Yes() { UIPopupGroup::Close(DataModelType(), DataModel()->onYes); }

void GalleryBar::Update() {
    // In a bar 500 wide the light is 100 wide, and positions 0, 0.5 and 1 put it at -200, 0 and
    // 200: steps of one width from page to page.
    float width = RTransform()->Width() / 5;
    _light->SetAnchoredPosition({(UITivaneMenuGroup::NormalizedPosition() - 0.5f) * 4 * width, 0});
    _light->SetWidth(width);
}

REGISTER(Gallery);
REGISTER(GalleryPlayer);
REGISTER(GalleryPageDM<0>);
REGISTER(GalleryPageDM<1>);
REGISTER(GalleryPageDM<2>);
REGISTER(GalleryPageDM<3>);
REGISTER(GalleryPageDM<4>);
REGISTER(GalleryPage<0>);
REGISTER(GalleryPage<1>);
REGISTER(GalleryPage<2>);
REGISTER(GalleryPage<3>);
REGISTER(GalleryPage<4>);
REGISTER(GalleryOfferDM);
REGISTER(GalleryOffer);
REGISTER(GalleryQuestionDM);
REGISTER(GalleryQuestion);
REGISTER(GalleryMapDM);
REGISTER(GalleryMap);
REGISTER(GalleryMissionDM);
REGISTER(GalleryMission);
REGISTER(GalleryTipDM);
REGISTER(GalleryTip);
REGISTER(GalleryBarDM);
REGISTER(GalleryBar);
