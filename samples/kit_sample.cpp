/*
 * Fills the gallery scene with made-up content and plays a small shop on it. Start builds the
 * cards and frames from the tables below and ends with ShowPrices, which Earn and Buy call again
 * so that the upgrade button follows the coins. A purchase runs from Ask through the popup's yes
 * to the Buy routine, and a tip from ShowTip through a KitTipDM to KitTip.
 */
#include "samples/kit_sample.h"
#include <cctype>
#include "base/register.h"
#include "engine/draw/sprite.h"
#include "engine/scenes/resources.h"
#include "engine/ui/pointer_events.h"
#include "engine/ui/rect_transform.h"
#include "protocol/player/currency.h"
#include "ui/kit/goods.h"
#include "ui/kit/tooltip.h"

namespace {
constexpr int price = 9000, wage = 2500;  // coins
constexpr float answerTime = 1;           // seconds
constexpr Color rarities[] = {ItemCard::blue, ItemCard::green, ItemCard::purple, ItemCard::gold};
const std::string avatars[] = {"Wolvane",  "Felisko", "Grumbolt", "Harvel",  "Kovemi",
                               "Orvex",    "Ostrevi", "Quenly",   "Sandrel", "Tivanty",
                               "Tumbrock", "Vindrax", "Zorilde",  "Dorrigan"};
const std::string balls[] = {"Comet", "Acorn", "Moonstone", "Thundercloud", "Pumpkin", "Bubble", "Yarn"};

// Takes the name by value because its first letter is lowered for the lookup: Wolvane becomes
// avatar/wolvane.
const Sprite* FaceOf(std::string name) {
    name[0] = char(std::tolower(name[0]));
    return Sprite::Find("avatar/" + name);
}

void AddCard(Object* list, const ItemCard::Look& look) {
    Resources::Template("UI/ItemCard")->Copy(list)->Get<ItemCard>()->Show(look);
}
}  // namespace

void KitSample::Start() {
    for (int i = 0; const std::string& name : avatars) {
        bool isLocked = i >= 11;
        // Three neighbours share a colour, and the fifth group starts over: 0 to 2 are blue, 9 to
        // 11 gold, 12 and 13 blue again. The count may pass the 20 needed, as at index 3 with 21.
        AddCard(_avatars, {.picture = FaceOf(name),
                           .name = name,
                           .color = rarities[i / 3 % 4],
                           .level = isLocked ? 0 : 12 - i,
                           .count = i * 7 % 26,
                           .needed = isLocked ? 0 : 20,
                           .isLocked = isLocked,
                           .isSelected = i == 1,
                           .isNew = i == 6});
        ++i;
    }
    for (int i = 0; const std::string& name : balls) {
        AddCard(_balls, {.picture = Sprite::Find("ball/Ball_" + name),
                         .name = name,
                         .color = rarities[i % 4],
                         .amount = "x" + std::to_string(5 + 10 * i)});
        ++i;
    }
    for (int i = 0; AvatarFrame * frame : _faces->FindAllInChildren<AvatarFrame>()) {
        // Levels fall by three: 7, 4, 1. The scene may hold at most 14 frames, one for each
        // avatar.
        frame->Show(FaceOf(avatars[i]), 7 - 3 * i);
        // i goes up only here, after its last use: even frames get the own colour, odd ones the
        // other.
        frame->SetRingColor(i++ % 2 ? AvatarFrame::other : AvatarFrame::own);
    }
    ShowPrices();
}

void KitSample::ShowPrices() {
    // The buttons are told apart by their order under _prices, which must hold at least two.
    std::vector<PriceButton*> buttons = _prices->FindAllInChildren<PriceButton>();
    buttons[0]->SetPrice(CurrencyCode::Bucks, 1200, false);
    buttons[1]->SetPrice("$4.99");
    _buy->SetCaption("Upgrade");
    _buy->SetPrice(CurrencyCode::Coins, price, _coins->Amount() >= price);
}

void KitSample::Earn() {
    _coins->CountTo(_coins->Amount() + wage);
    ShowPrices();
}

void KitSample::Ask() {
    auto question = std::make_shared<GalleryQuestionDM>();
    question->onYes = [self = Ref(this)] { self->StartRoutine(self->Buy()); };
    UIPopupGroup::Open(question);
}

Routine KitSample::Buy() {
    _buy->SetWaiting(true);
    co_await Seconds{answerTime};
    _buy->SetWaiting(false);
    // The balance is read after the wait, as Earn may have run meanwhile; below 9000 coins nothing
    // is taken.
    if (_coins->Amount() >= price) _coins->CountTo(_coins->Amount() - price);
    ShowPrices();
}

void KitSample::ShowTip(PointerEventData* press) {
    auto tip = std::make_shared<KitTipDM>();
    tip->target = press->pressed->Rect();
    UIContextPanelGroup::Open(tip);
}

void KitSample::HideTip() { UIContextPanelGroup::CloseAny(); }

void KitTip::OnUpdateView() {
    Get<Tooltip>()->Show(
        DataModel()->target, "Wrecking Ball",
        "Swings through the nearest row and takes <color=#f23d50>40</color> life from every brick.");
}

REGISTER(KitSample);
REGISTER(KitTipDM);
REGISTER(KitTip);
REGISTER(KitHud);
