/*
 * Writes balances, prices, cards and portraits into the children of their templates. Most calls
 * just overwrite what is shown, so they can be repeated with new values in any order. The currency
 * pill alone works over time: it keeps the balance it is heading for apart from the number now on
 * its label, and a tween closes the gap between them.
 */
#include "ui/kit/goods.h"
#include <algorithm>
#include <cmath>
#include "base/format.h"
#include "base/register.h"
#include "engine/objects/object.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "ui/localization/sprite_strings.h"

namespace {
constexpr float countTime = 0.6f;  // seconds
constexpr float hopGrowth = 0.3f;
constexpr Color white{1, 1, 1, 1}, tooDear{1, 0.6f, 0.54f, 1};
constexpr Color lockedCard{0.42f, 0.46f, 0.66f, 1}, lockedPicture{0.1f, 0.12f, 0.3f, 0.85f};

std::string WithSeparators(int64_t number) { return Format("{0:n0}", number); }

// A part with a number on it, which is off without one.
void ShowLevel(Object* badge, int level) {
    badge->SetActive(level > 0);
    badge->FindInChildren<Text>(true)->SetText(std::to_string(level));
}
}  // namespace

// ---- Currency pill

void CurrencyPill::SetAmount(int64_t amount) {
    // A count still running would write over the new amount, and, cut short, it leaves the icon
    // enlarged, hence the reset of its size.
    _counting.Cancel();
    _icon->SetLocalScale({1, 1, 1});
    Write(_amount = amount);
}

void CurrencyPill::CountTo(int64_t amount) {
    // Asking again for the same amount lets a running count go on instead of starting it anew.
    if (amount == _amount) return;
    _amount = amount;
    _counting.Cancel();
    // Starts from the number on the label: a count from 100 to 200 that is sent to 300 while it
    // shows 150 runs on from 150.
    _counting = ValueTo(this, 0, 1, countTime,
                        [this, from = _written](float share) {
                            Write(from + std::llround(double(_amount - from) * share));
                            // A parabola that is 0 at both ends and 1 halfway, so the icon grows
                            // from 1 to 1.3 and back.
                            float scale = 1 + hopGrowth * 4 * share * (1 - share);
                            _icon->SetLocalScale({scale, scale, 1});
                        })
                    .WithEase(Ease::OutSine)
                    .OnDone([this] { SetAmount(_amount); });
}

void CurrencyPill::Write(int64_t amount) {
    _written = amount;
    _label->SetText(WithSeparators(amount));
}

// ---- Price button

void PriceButton::SetPrice(std::string_view currency, int64_t amount, bool isAffordable) {
    SetPrice(TMPSpriteStrings::GetCurrency(currency) + " " + WithSeparators(amount));
    // The other overload has just made the text white, so the red must come after it.
    if (!isAffordable) _price->SetColor(tooDear);
}

void PriceButton::SetPrice(const std::string& text) {
    _price->SetText(text);
    _price->SetColor(white);
}

void PriceButton::SetCaption(const std::string& text) {
    _caption->SetText(text);
    _caption->object->SetActive(!text.empty());
}

void PriceButton::SetWaiting(bool isWaiting) {
    _lines->SetActive(!isWaiting);
    _waiting->SetActive(isWaiting);
}

// ---- Item card

void ItemCard::Show(const Look& look) {
    auto part = [this](const char* path) { return object->FindChild(path); };
    Get<Image>()->SetColor(look.isLocked ? lockedCard : look.color);
    part("Shine")->SetActive(!look.isLocked);
    auto* picture = part("Picture")->Get<Image>();
    picture->object->SetActive(look.picture);
    picture->sprite = look.picture;
    picture->SetColor(look.isLocked ? lockedPicture : white);
    part("Name")->Get<Text>()->SetText(look.name);
    part("Amount")->Get<Text>()->SetText(look.amount);
    ShowLevel(part("Level"), look.level);
    part("Lock")->SetActive(look.isLocked);
    part("Selected")->SetActive(look.isSelected);
    part("New")->SetActive(look.isNew);

    part("Bar")->SetActive(look.needed > 0);
    // Leaves the bar's parts as they were, and keeps the division below from a zero.
    if (look.needed <= 0) return;
    bool isFull = look.count >= look.needed;
    auto* fill = part("Bar/Fill")->Get<Image>();
    fill->sprite = Sprite::Find(isFull ? "kit/bar_fill_green" : "kit/bar_fill_blue");
    // 5 of 20 fills a quarter. 15 of 10 stays at a full bar, while the label still reads 15/10.
    fill->fillAmount = std::clamp(float(look.count) / float(look.needed), 0.f, 1.f);
    part("Bar/Label")->Get<Text>()->SetText(Format("{0:n0}/{1:n0}", look.count, look.needed));
    part("Bar/Ready")->SetActive(isFull);
}

// ---- Avatar frame

void AvatarFrame::Show(const Sprite* picture, int level) {
    // A missing picture falls back to the default face, so the ring isn't left with the previous
    // one.
    _picture->sprite = picture ? picture : Sprite::Find("avatar/Avatar_Default");
    ShowLevel(_level, level);
}

void AvatarFrame::SetRingColor(Color color) { _ring->SetColor(color); }

REGISTER(CurrencyPill);
REGISTER(PriceButton);
REGISTER(ItemCard);
REGISTER(AvatarFrame);
