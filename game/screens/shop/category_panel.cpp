/*
 * Makes views from templates and adds them to a grid. The grid is laid out only when the panel is
 * marked dirty.
 */
#include "screens/shop/category_panel.h"
#include "base/register.h"
#include "ui/widgets/stacked_content.h"

UIView* CreatePart(const Object* partTemplate, Object* place, UIView* parent,
                   std::shared_ptr<UIDataModel> dataModel) {
    auto* part = partTemplate->Copy(place)->Get<UIView>();
    // The parent must be known before the data model arrives, and the data model before the view
    // is drawn.
    part->Init(parent);
    part->Prepare(std::move(dataModel));
    part->UpdateView();
    return part;
}

void UIGridCategoryPanel::Refresh() {
    if (std::exchange(IsDirty, false)) _content->Refresh();
}

UIView* UIGridCategoryPanel::AddElement(std::shared_ptr<UIDataModel> dataModel) {
    UIView* element =
        CreatePart(_elementTemplate, _content->object, dynamic_cast<UIView*>(Parent()), std::move(dataModel));
    _content->AddObject(element->RTransform());
    return element;
}

REGISTER(UICategoryPanel);
REGISTER(UIGridCategoryPanel);
