#include "testing/screen_faults.h"
#include <algorithm>
#include <cmath>
#include "base/log.h"
#include "engine/app/input.h"
#include "engine/scenes/scene.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/event_system.h"
#include "engine/ui/image.h"
#include "engine/ui/layout.h"
#include "engine/ui/mask.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_rect.h"
#include "engine/ui/text.h"
#include "ui/framework/tivane_menu_scroll_rect.h"
#include "ui/framework/ui_popup.h"
#include "ui/framework/ui_tivane_menu.h"
#include "ui/localization/localization_service.h"
#include "ui/widgets/stacked_content.h"

namespace {
constexpr float faint = 0.05f;         // an alpha that nobody sees
constexpr float slack = 2;             // canvas units or pixels that an edge may be missed by
constexpr float leadingShare = 0.35f;  // of a text's size: the empty room above and below its letters

Rect Screen() { return {0, 0, float(Input::ScreenWidth()), float(Input::ScreenHeight())}; }

bool Holds(Rect outer, Rect inner) {
    return inner.x >= outer.x - slack && inner.x + inner.width <= outer.x + outer.width + slack &&
           inner.y >= outer.y - slack && inner.y + inner.height <= outer.y + outer.height + slack;
}

// The box in pixels around an area of the element's own space.
Rect PixelsOf(const Object* element, Rect area) {
    const Matrix& place = element->ToWorld();
    Vector2 low{INFINITY, INFINITY}, high{-INFINITY, -INFINITY};
    for (float x : {area.x, area.x + area.width})
        for (float y : {area.y, area.y + area.height}) {
            Vector2 world = Vector2(place.origin) + Vector2(place.x) * x + Vector2(place.y) * y;
            Vector2 corner = element->Rect()->RootCanvas()->WorldToScreen(world);
            low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
            high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
        }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}
Rect PixelsOf(const Object* element) { return PixelsOf(element, element->Rect()->GetRect()); }

template <class T>
const Object* NearestWith(const Object* element) {
    while (element && !element->Get<T>()) element = element->Parent();
    return element;
}

bool IsAtOrBelow(const Object* element, const Object* above) {
    while (element && element != above) element = element->Parent();
    return element;
}

// The list that can bring the element to another place. The strip of pages is none.
const Object* ListOf(const Object* element) {
    const Object* list = NearestWith<ScrollRect>(element->Parent());
    return list && !list->Get<TivaneMenuScrollRect>() ? list : nullptr;
}

bool IsDrawn(const Graphic* graphic) {
    return graphic && graphic->IsActiveAndEnabled() && graphic->Alpha() >= faint;
}

// Words of capitals with an underscore between them, a known key, or a gap that was never filled.
bool LooksLikeKey(const std::string& text) {
    for (size_t i = 1; i + 1 < text.size(); ++i) {
        auto isCapital = [&](size_t at) { return text[at] >= 'A' && text[at] <= 'Z'; };
        if (text[i] == '_' && i > 1 && isCapital(i - 2) && isCapital(i - 1) && isCapital(i + 1)) return true;
        if (text[i - 1] == '{' && text[i] >= '0' && text[i] <= '9') return true;
    }
    std::string translation = LocalizationService::Instance()->Get(text, text);
    return translation != text && text.size() > 2;
}

// Our own texts close it. The name of a player who opens it must be shown as he typed it.
bool LeavesBoldOpen(const Text& text) {
    if (!text.richText) return false;
    RichText words;
    words.Read(text.GetText() + "!", text.size);
    return words.spans.back().isBold;
}

std::string FaultOf(const Text& text) {
    if (text.GetText().empty()) return {};
    if (LeavesBoldOpen(text)) return "a name acts as a tag";
    if (LooksLikeKey(text.GetText())) return "a key in place of a text";

    const Padding& margins = text.margins;
    Rect box = text.object->Rect()->GetRect();
    box = {box.x + margins.left, box.y + margins.bottom, box.width - margins.left - margins.right,
           box.height - margins.bottom - margins.top};
    Vector2 size = Lettering().Measure(text);
    if (size.x > box.width + slack || size.y > box.height + text.size * leadingShare)
        return Concat("a text of ", int(size.x), " x ", int(size.y), " leaves its box of ", int(box.width),
                      " x ", int(box.height));

    Rect letters{box.x + (box.width - size.x) * float(text.align) / 2,
                 box.y + (box.height - size.y) * (1 - float(text.height) / 2), size.x, size.y};
    if (!ListOf(text.object) && !Holds(Screen(), PixelsOf(text.object, letters)))
        return "a text leaves the screen";
    return {};
}

// Without a sprite an image is a plain area. Those that are meant so have a colour.
std::string FaultOf(const Image& image) {
    Color color = image.GetColor();
    bool isBlank = !image.Shown() && !image.material && std::min({color.r, color.g, color.b, color.a}) >= 1;
    return isBlank ? "a picture is missing" : "";
}

// One of several things that stand side by side or below each other: there may be more of them one day.
bool IsInLine(const Object* element) {
    const Object* line = element->Parent();
    if (!line) return false;
    const auto* column = line->Get<GUIVerticalContent>();
    const auto* own = element->Get<LayoutElement>();
    return (column && column->HasObject(element->Rect())) ||
           (line->Get<LayoutGroup>() && !(own && own->ignoreLayout));
}

// It needs room on every picture that it stands on, unless it can be pulled to where it is seen. A button
// that hangs over an edge on purpose stands directly on that picture.
std::string FaultOfPlace(const Object* element) {
    const Rect pixels = PixelsOf(element);
    const Object* list = ListOf(element);
    const Object* mayHangOver = IsInLine(element) ? nullptr : element->Parent();
    for (const Object* above = element->Parent(); above && above->Rect(); above = above->Parent()) {
        const bool isPulled = list && list->Get<ScrollRect>()->content == above->Rect();
        const bool isGround = above != mayHangOver && IsDrawn(above->Get<Image>());
        if ((isPulled || isGround) && !Holds(PixelsOf(above), pixels)) return "it leaves " + above->Path();
        if (isPulled) return {};
    }
    return Holds(Screen(), pixels) ? "" : "it is off the screen";
}

std::string FaultOfButton(const Object* button) {
    const Rect pixels = PixelsOf(button);
    if (Holds(pixels, Screen())) return {};  // it takes the taps that miss all else
    if (std::string fault = FaultOfPlace(button); !fault.empty()) return fault;

    const Object* list = ListOf(button);
    std::vector<Ref<Object>> under = EventSystem::ElementsUnder(pixels.Center());
    auto own = std::ranges::find_if(under, [&](const Object* hit) { return IsAtOrBelow(hit, button); });
    if (own == under.begin() || own == under.end()) return {};  // free, or it takes no pointers just now
    for (auto above = under.begin(); above != own; ++above) {
        // Popups, lessons and menus put a veil as wide as the screen over all that isn't theirs.
        const Object* popup = NearestWith<UIPopup>(button);
        bool isVeil =
            PixelsOf(*above).width >= Screen().width - slack &&
            (Holds(PixelsOf(*above), Screen()) || NearestWith<Canvas>(*above) != NearestWith<Canvas>(button));
        if (isVeil && !(popup && IsAtOrBelow(*above, popup))) return {};
    }
    if (list && !IsAtOrBelow(under[0], list)) return {};  // it can be pulled out
    return "a button lies under " + under[0]->Path();
}

bool IsButton(const Object* element) {
    return std::ranges::any_of(element->Behaviours(), [](Behaviour* behaviour) {
        return behaviour->IsActiveAndEnabled() && dynamic_cast<IPointerClickHandler*>(behaviour);
    });
}
}  // namespace

bool IsOnShow(const Object* element) {
    const RectTransform* rect = element->Rect();
    if (!rect || !rect->RootCanvas() || !rect->RootCanvas()->GetCamera()) return false;
    if (rect->Group() && rect->Group()->TotalAlpha() < faint) return false;
    if (PixelsOf(element, {0, 0, 100, 100}).width < 1) return false;
    const Object* page = NearestWith<UITivanMenu>(element);
    return !page || Screen().Contains(PixelsOf(page).Center());
}

std::vector<std::string> FindScreenFaults() {
    std::vector<std::string> faults;
    for (RectTransform* rect : Scenes::FindAll<RectTransform>()) {
        const Object* element = rect->object;
        if (!IsOnShow(element)) continue;
        auto note = [&](const std::string& fault, const std::string& words = {}) {
            if (!fault.empty()) faults.push_back(Concat(element->Path(), ": ", fault, words));
        };
        if (auto* text = element->Get<Text>(); IsDrawn(text)) note(FaultOf(*text), ": " + text->GetText());
        if (auto* image = element->Get<Image>(); IsDrawn(image)) note(FaultOf(*image));
        if (IsButton(element))
            note(FaultOfButton(element));
        else if (IsInLine(element))
            note(FaultOfPlace(element));
    }
    return faults;
}
