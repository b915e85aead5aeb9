#pragma once
#include "ui/binding/binding_base.h"

class TransformBinder : public BindingBase {
public:
    BindingInfo PositionBinding{"Position"};  // in the world
    BindingInfo RotationBinding{"Rotation"};  // degrees about the view axis
    BindingInfo ScaleBinding{"Scale"};        // local

    void Init() override;

    BOOST_DESCRIBE_CLASS(TransformBinder, (BindingBase), (PositionBinding, RotationBinding, ScaleBinding), (),
                         ())
};

// Makes its object the first or the last among its siblings.
class HierarchySortBinder : public BindingBase {
public:
    BindingInfo ValueBinding{"HierarchySort"};

    void Init() override;

    BOOST_DESCRIBE_CLASS(HierarchySortBinder, (BindingBase), (ValueBinding), (), ())
};
