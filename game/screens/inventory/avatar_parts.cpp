/*
 * Draws an avatar's card progress and builds the text of a skill. The bar takes its two numbers
 * from an avatar or directly from the caller, and both ways end in SetFill, which keeps the fill
 * between 0 and 1.
 */
#include "screens/inventory/avatar_parts.h"
#include <algorithm>
#include "base/format.h"
#include "base/register.h"
#include "config/init_data.h"
#include "engine/objects/object.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "profile/items/item_kinds.h"
#include "ui/localization/gui_text.h"

void CardProgressBar::Show(const AvatarItem& avatar) { Show(avatar.Count(), avatar.AmountToUpgrade()); }

void CardProgressBar::Show(int count, int needed) {
    // Needing 0 cards marks the top level: it shows the full bar and the MAX label, but neither
    // gold nor the arrow.
    bool isEnough = needed > 0 && count >= needed;
    _label->SetText(needed > 0 ? Format("{0:n0}/{1:n0}", count, needed) : GuiText("MAX"));
    _fill->sprite = Sprite::Find(isEnough ? "kit/bar_fill_gold" : "kit/bar_fill_green");
    _arrow->SetActive(isEnough);
    SetFill(needed > 0 ? float(count) / float(needed) : 1);
}

float CardProgressBar::Fill() const { return _fill->fillAmount; }
void CardProgressBar::SetFill(float share) { _fill->fillAmount = std::clamp(share, 0.f, 1.f); }

std::string SkillText(const std::string& key, const SkillDataPVP& skill, int level, int next) {
    std::vector<FormatValue> arguments, totals;
    for (const auto* values : {&skill.Value1, &skill.Value2, &skill.Value3}) {
        // A skipped value takes no placeholder, so the values after it move up.
        if (values->empty() || values->front() == 0) continue;
        // Levels past the end of the list read its last entry, so at the top level the gain is 0
        // and its text stays empty.
        auto at = [&](int index) { return (*values)[size_t(std::clamp(index, 0, int(values->size()) - 1))]; };
        auto gain = at(next) - at(level);
        arguments.emplace_back(at(level));
        arguments.emplace_back(gain > 0 ? Format("<color=green> +{0}</color>", gain) : std::string());
        totals.emplace_back(at(next));
    }
    // Totals go last: two used values fill {0} to {3}, which puts their totals at {4} and {5}.
    arguments.insert(arguments.end(), totals.begin(), totals.end());
    return GuiText(key, arguments);
}

REGISTER(CardProgressBar);
