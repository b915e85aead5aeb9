/*
 * Slides a sheet in from below by its own height and out again, and lets it take taps only while
 * it stands.
 */
#include "screens/duel/chat/emoticon_selection_panel.h"
#include "base/register.h"
#include "engine/objects/object.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/tweens.h"

namespace {
constexpr float sheetTime = 0.4f;  // seconds
}

void EmoticonSelectionPanel::Show() {
    Object* sheet = _sheet->object;
    // A Hide still under way would otherwise switch the sheet off at its end.
    Tweens::CancelAll(sheet);
    // Only a hidden sheet is put below the edge; one caught halfway turns back from where it is.
    if (!sheet->IsActiveSelf()) sheet->Rect()->SetAnchoredPosition({0, -sheet->Rect()->Height()});
    sheet->SetActive(true);
    // Until it stands, taps pass through: the second half of a double click would close it, or say something.
    _sheet->blocksPointers = false;
    MoveAnchoredTo(sheet->Rect(), {}, sheetTime).WithEase(Ease::InCubic).OnDone([this] {
        _sheet->blocksPointers = true;
    });
}

void EmoticonSelectionPanel::Hide() {
    Object* sheet = _sheet->object;
    if (!sheet->IsActiveSelf()) return;
    Tweens::CancelAll(sheet);
    _sheet->blocksPointers = false;
    MoveAnchoredTo(sheet->Rect(), {0, -sheet->Rect()->Height()}, sheetTime)
        .WithEase(Ease::InOutCubic)
        .OnDone([sheet] { sheet->SetActive(false); });
}

void EmoticonSelectionPanel::OnDisable() {
    // At once and without a slide, so the next Show starts from below.
    if (_sheet) _sheet->object->SetActive(false);
}

REGISTER(EmoticonSelectionPanel);
