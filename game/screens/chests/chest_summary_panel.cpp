/*
 * Lays out the cards of an opened chest in a centred grid and pops them up one after another, with
 * the claim button last. Preparing makes enough card panels and fills them; updating the view then
 * places and animates them, so it relies on the preparation having run for the same data.
 */
#include "screens/chests/chest_summary_panel.h"
#include <cmath>
#include "base/register.h"
#include "engine/motion/tween.h"
#include "engine/ui/rect_transform.h"

namespace {
constexpr Vector2 gap{28, 28};   // canvas units between cards
constexpr float largest = 1.3f;  // how much a few cards may grow
}  // namespace

void UIOpenChestSummaryPanel::OnPrepare() {
    const RewardCards& cards = DataModel()->RewardInfoPanels;
    _infoPanelTemplate->SetActive(false);
    // Panels are kept for the next chest and only added to: after five cards, a chest with three
    // hides the last two.
    while (_infoPanels.size() < cards.size()) {
        _infoPanels.push_back(
            _infoPanelTemplate->Copy(_rootTransform->object)->Get<UIChestRewardInfoPanel>());
        _infoPanels.back()->Init(this);
    }
    for (size_t i = 0; i < _infoPanels.size(); ++i) {
        if (i < cards.size())
            _infoPanels[i]->Prepare(cards[i]);
        else
            _infoPanels[i]->object->SetActive(false);
    }
    _claimButton->SetActive(false);
}

void UIOpenChestSummaryPanel::OnUpdateView() {
    int count = int(DataModel()->RewardInfoPanels.size());
    Arrange(count);
    for (int i = 0; i < count; ++i) {
        _infoPanels[size_t(i)]->UpdateView();
        PopUp(_infoPanels[size_t(i)]->object, i);
    }
    PopUp(_claimButton, count);
}

// In centred rows that make about a square, as large as its room allows.
void UIOpenChestSummaryPanel::Arrange(int count) {
    if (count == 0) return;
    // Up to three cards share one row. Five give 3 columns and 2 rows, seven give 3 and 3.
    int columns = count <= 3 ? count : int(std::ceil(std::sqrt(count)));
    int rows = (count + columns - 1) / columns;
    Vector2 cell = _infoPanelTemplate->Rect()->Size() + gap, room = _rootTransform->Size();
    for (int i = 0; i < count; ++i) {
        // A short last row is centred by its own length: with five cards its two stand at -0.5 and
        // 0.5 cells.
        int row = i / columns, inRow = std::min(columns, count - row * columns);
        Vector2 place{float(i % columns) - float(inRow - 1) / 2, float(rows - 1) / 2 - float(row)};
        _infoPanels[size_t(i)]->RTransform()->SetAnchoredPosition(place * cell);
    }
    // The tightest limit wins: three columns of 228 in a room of 513 give 0.75.
    float scale = std::min({largest, room.x / (cell.x * float(columns)), room.y / (cell.y * float(rows))});
    _rootTransform->object->SetLocalScale({scale, scale, 1});
}

void UIOpenChestSummaryPanel::PopUp(Object* thing, int turn) {
    // A tween left from an earlier showing would fight over the same scale.
    Tweens::CancelAll(thing);
    thing->SetActive(true);
    thing->SetLocalScale({0, 0, 1});
    ScaleTo(thing, {1, 1, 1}, _itemTweenTime).After(_itemTweenDelay * float(turn)).WithEase(Ease::OutBack);
}

REGISTER(UIOpenChestSummaryPanelDM);
REGISTER(UIOpenChestSummaryPanel);
