#pragma once
#include "ui/binding/binding_context.h"

// Binds what is below a view to that view: its buttons call the view's own methods, and its binders read the
// view's members anew after each UpdateView. Those of a menu or popup wait until that has a data model.
//
//     "ViewContext": {}, "UIOfferPopup": {}, ... "InteractableElementBinder": {"OnClick": "Buy"}
class ViewContext : public BindingContext {
public:
    void Refresh();

    void CheckContent() override;
    void OnEnable() override;

private:
    void FindView();

    BOOST_DESCRIBE_CLASS(ViewContext, (BindingContext), (), (), ())
};
