#pragma once
#include <optional>
#include "engine/ui/image.h"
#include "spare/engine/ui/raw_image.h"
#include "ui/binding/binding_base.h"

// Models give all pictures as `const Sprite*`, a downloaded one by Sprite::From(texture).
class ImageBinder : public BindingBase {
public:
    BindingInfo ColorBinding{"Color"};
    BindingInfo SpriteBinding{"Sprite"};  // anything that is none brings back the first sprite

    void Init() override;

private:
    Ref<Image> _target;

    BOOST_DESCRIBE_CLASS(ImageBinder, (BindingBase), (ColorBinding, SpriteBinding), (), ())
};

// Shows one colour of a list.
class ImageBinderMultiColor : public BindingBase {
public:
    BindingInfo ColorIxBinding{"ColorIx"};  // its index
    BindingInfo ColorsBinding{"Colors"};    // std::vector<Color>
    BindingInfo SpriteBinding{"Sprite"};

    void Init() override;

private:
    Ref<Image> _target;
    std::optional<int> _index;  // none before it has come
    std::optional<std::vector<Color>> _colors;

    void ShowColor();

    BOOST_DESCRIBE_CLASS(ImageBinderMultiColor, (BindingBase), (ColorIxBinding, ColorsBinding, SpriteBinding),
                         (), ())
};

// Shows a picture to its full extent, without borders.
class RawImageBinder : public BindingBase {
public:
    BindingInfo ColorBinding{"Color"};
    BindingInfo SpriteBinding{"Sprite"};  // none changes nothing
    bool SetNativeSize = false;           // the image becomes as large as the picture

    void Init() override;

    BOOST_DESCRIBE_CLASS(RawImageBinder, (BindingBase), (ColorBinding, SpriteBinding, SetNativeSize), (), ())
};

// How much of a filled image is seen, 0 to 1.
class FillAmmountBinder : public BindingBase {
public:
    BindingInfo FillValueBinding{"FillValue"};

    void Init() override;

    BOOST_DESCRIBE_CLASS(FillAmmountBinder, (BindingBase), (FillValueBinding), (), ())
};

// Colours an image between two colours, by a value from 0 to 1.
class TweenColorBinder : public BindingBase {
public:
    BindingInfo ValueBinding{"Value"};
    Color MinColor{1, 0, 0, 1}, MaxColor{0, 1, 0, 1};

    void Init() override;

    BOOST_DESCRIBE_CLASS(TweenColorBinder, (BindingBase), (ValueBinding, MinColor, MaxColor), (), ())
};
