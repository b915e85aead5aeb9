#pragma once
#include <optional>
#include "engine/ui/canvas_group.h"
#include "ui/binding/binding_base.h"

// A component that shows and hides its object in its own way.
class IVisible {
public:
    virtual bool IsVisible() const = 0;
    virtual void Show() = 0;
    virtual void Hide() = 0;

protected:
    ~IVisible() = default;
};

// Shows and hides objects. It must sit neither on one of them nor below: it would never hear to show them
// again.
class VisibilityBinder : public BindingBase {
public:
    BindingInfo ValueBinding{"Value"};
    std::vector<Ref<Object>> Targets, InverseTargets;
    bool WaitFrame = false;

    void Init() override;

private:
    void Apply(bool visible);
    Routine ApplyLater(bool visible);

    BOOST_DESCRIBE_CLASS(VisibilityBinder, (BindingBase), (ValueBinding, Targets, InverseTargets, WaitFrame),
                         (), ())
};

// Gives a canvas group one of two sets of values.
class CanvasGroupBinder : public BindingBase {
public:
    BindingInfo ValueBinding{"Value"};
    float alpha = 0, inverseAlpha = 0;
    bool interactable = false, inverseInteractable = false;
    bool blocksRaycasts = false, inverseBlocksRaycasts = false;
    bool ignoreParentGroups = false, inverseIgnoreParentGroups = false;

    void Init() override;

protected:
    void UpdateState(bool value);

    BOOST_DESCRIBE_CLASS(CanvasGroupBinder, (BindingBase),
                         (ValueBinding, alpha, inverseAlpha, interactable, inverseInteractable,
                          blocksRaycasts, inverseBlocksRaycasts, ignoreParentGroups,
                          inverseIgnoreParentGroups),
                         (), ())
};

// The same for two flags: the first set when either is on.
class CanvasGroupBinderDoubleProperty : public CanvasGroupBinder {
public:
    BindingInfo Value2Binding{"Value 2"};
    bool invertValue = false, invertValue2 = false;

    void Init() override;

private:
    std::optional<bool> _value1, _value2;  // none before they have come

    void Apply();

    BOOST_DESCRIBE_CLASS(CanvasGroupBinderDoubleProperty, (CanvasGroupBinder),
                         (Value2Binding, invertValue, invertValue2), (), ())
};
