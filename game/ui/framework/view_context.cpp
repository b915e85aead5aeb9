#include "ui/framework/view_context.h"
#include "base/register.h"
#include "ui/framework/ui_view.h"

void ViewContext::FindView() {
    ContextMode = BindingContextMode::ViewModelBinding;
    ViewModel = Get<UIView>();
}

void ViewContext::CheckContent() {
    FindView();
    if (ViewModel) BindingContext::CheckContent();  // templates leave the view to the scene
}

void ViewContext::OnEnable() {
    FindView();
    BindingContext::OnEnable();
}

REGISTER(ViewContext);
