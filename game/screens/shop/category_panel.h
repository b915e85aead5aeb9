#pragma once
#include "ui/framework/ui_view.h"

class GUIGridContent;

// Copies a template that has a view on its root, and lets that show a data model as a part of `parent`.
UIView* CreatePart(const Object* partTemplate, Object* place, UIView* parent,
                   std::shared_ptr<UIDataModel> dataModel);

// A section of the shop or the inventory. It makes its elements when it is prepared, so prepare it once.
class UICategoryPanel : public UIPanel {
public:
    bool IsDirty = false;

    virtual void Refresh() {}

    BOOST_DESCRIBE_CLASS(UICategoryPanel, (UIPanel), (), (), ())
};

// One whose elements stand in a grid.
class UIGridCategoryPanel : public UICategoryPanel {
public:
    void Refresh() override;

protected:
    UIView* AddElement(std::shared_ptr<UIDataModel> dataModel);  // it belongs to this panel's own parent

private:
    Ref<GUIGridContent> _content;
    Ref<Object> _elementTemplate;

    BOOST_DESCRIBE_CLASS(UIGridCategoryPanel, (UICategoryPanel), (), (), (_content, _elementTemplate))
};
