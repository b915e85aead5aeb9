/*
 * Keeps rows only for the indices within the viewport. Show sizes the content for the whole count,
 * and each scroll calls Place, which recycles rows that left and has Add position and fill new
 * ones. _seen holds neighbouring indices from _first on, so both ends change together with it.
 */
#include "ui/elements/row_list.h"
#include <cmath>
#include "base/register.h"
#include "engine/ui/scroll_rect.h"

void RowList::Show(int count, std::function<void(ProListElement*, int)> fill) {
    if (!_rows) {
        auto* helper = Get<ProListHelper>();
        _rows = std::make_unique<ProList<ProListElement>>(helper);
        _rowHeight = helper->elementTemplate->Rect()->Height();
        _scrollRect = FindInParents<ScrollRect>();
        _scrollRect->onValueChanged.Add(this, [this](Vector2) { Place(); });
    }
    // Rows on show go back too, so that the new function fills every one.
    for (ProListElement* row : _seen) _rows->Recycle(row);
    _seen.clear();
    _first = 0;
    _count = count;
    _fill = std::move(fill);
    // Three rows of 100 with spacing 14 make 3 * 114 - 14 = 328; no rows would give -14, hence the
    // limit.
    object->Rect()->SetHeight(std::max(0.f, float(count) * (_rowHeight + spacing) - spacing));
    Place();
}

void RowList::OnDestroy() {
    if (_rows) _rows->Dispose();
}

ProListElement* RowList::Add(int index) {
    ProListElement* row = _rows->AddNew();
    if (!row->IsInit()) row->Init(FindInParents<UIView>());
    RectTransform* rect = row->object->Rect();
    rect->SetAnchors({0, 1}, {1, 1});  // as wide as the list
    rect->SetSizeDelta({0, _rowHeight});
    float top = -float(index) * (_rowHeight + spacing);
    // The position is the pivot's: index 2 of such rows has its top at -228, and with a pivot of
    // 0.5 lands at -278.
    rect->SetAnchoredPosition({0, top - (1 - rect->Pivot().y) * _rowHeight});
    _fill(row, index);
    return row;
}

// Lets the rows that have left the viewport stand for those that have come into it.
void RowList::Place() {
    const RectTransform* viewport = _scrollRect->Viewport();
    Rect view = viewport->GetRect(), all = object->Rect()->RectIn(viewport);
    float hidden = all.y + all.height - (view.y + view.height), step = _rowHeight + spacing;
    // With 250 scrolled past and a view of 400, from is 264 / 114 rounded down, 2, and to is 650 /
    // 114 rounded up, 6: rows 2 to 5.
    int from = std::clamp(int(std::floor((hidden + spacing) / step)), 0, _count);
    int to = std::clamp(int(std::ceil((hidden + view.height) / step)), from, _count);

    // Recycling comes before adding, so that the same rows can be used again at the other end.
    while (!_seen.empty() && _first < from) {
        _rows->Recycle(_seen.front());
        _seen.pop_front();
        ++_first;
    }
    while (!_seen.empty() && _first + int(_seen.size()) > to) {
        _rows->Recycle(_seen.back());
        _seen.pop_back();
    }
    // After a jump no row is left, and counting starts afresh.
    if (_seen.empty()) _first = from;
    while (_first > from) _seen.push_front(Add(--_first));
    while (_first + int(_seen.size()) < to) _seen.push_back(Add(_first + int(_seen.size())));
}

REGISTER(RowList);
