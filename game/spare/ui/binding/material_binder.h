#pragma once
#include <memory>
#include <optional>
#include "engine/draw/material.h"
#include "ui/binding/binding_base.h"

// Drives a number of the shader of an image, on a copy of its material. With a flag, the number counts only
// while that is on.
class MaterialBinder : public BindingBase {
public:
    BindingInfo FlagBinding{"Flag"};
    BindingInfo ValueBinding{"Value"};
    std::string propertyName = "_Progress";  // what the shader calls it
    bool flagDependent = false;

    void Init() override;

private:
    std::unique_ptr<Material> _material;
    float _value = 0, _default = 0;  // the default is what the image came with
    std::optional<bool> _flag;       // none before it has come

    void Apply();

    BOOST_DESCRIBE_CLASS(MaterialBinder, (BindingBase),
                         (FlagBinding, ValueBinding, propertyName, flagDependent), (), ())
};
