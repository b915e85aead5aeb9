#pragma once
#include <functional>
#include <memory>
#include "ui/elements/pro_list.h"

class ScrollRect;

// Shows any number of rows with the few that are seen. It stands on the content of a scroll rect, beside a
// ProListHelper with the rows' template:
//
//     _rows->Show(int(friends.size()), [this](ProListElement* row, int index) {
//         row->Prepare(friends[index]);
//         row->UpdateView();
//     });
class RowList : public Behaviour {
public:
    float spacing = 14;  // canvas units

    // The function fills a row whenever that comes to stand for another index.
    void Show(int count, std::function<void(ProListElement*, int)> fill);

    void OnDestroy() override;

private:
    std::unique_ptr<ProList<ProListElement>> _rows;
    std::function<void(ProListElement*, int)> _fill;
    int _count = 0;
    std::deque<Ref<ProListElement>> _seen;  // in order, from row _first on
    int _first = 0;
    float _rowHeight = 0;
    Ref<ScrollRect> _scrollRect;

    void Place();
    ProListElement* Add(int index);

    BOOST_DESCRIBE_CLASS(RowList, (Behaviour), (spacing), (), ())
};
