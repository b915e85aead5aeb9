#pragma once
#include "ui/binding/binding_context.h"

// Binds what is below a view to that view: its buttons call the view's own methods.
//
//     "ViewContext": {}, "UIOfferPopup": {}, ... "InteractableElementBinder": {"OnClick": "Buy"}
class ViewContext : public BindingContext {
public:
    void CheckContent() override;
    void OnEnable() override;

private:
    void FindView();

    BOOST_DESCRIBE_CLASS(ViewContext, (BindingContext), (), (), ())
};
