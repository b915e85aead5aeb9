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
    auto* window = Get<VIDaz::UIWindow>();
    if (!window || window->DataModel()) BindingContext::OnEnable();
}

void ViewContext::Refresh() {
    if (!IsActiveAndEnabled()) return;  // its binders read when they are switched on
    DataInstance().IsNone() ? FindModel() : RefreshAll();
}

REGISTER(ViewContext);
