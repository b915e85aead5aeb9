/*
 * Shows sprites, colours and fill shares from the model on images. Init looks the image up once,
 * and the handlers keep a Ref to it that they test at each value, so a missing or destroyed image
 * leaves them without effect. ShowSprite and ShowColorOn build the handlers that several binders
 * have in common.
 */
#include "spare/ui/binding/image_binders.h"
#include <algorithm>
#include "base/log.h"
#include "base/register.h"

namespace {
// The first sprite comes back for whatever is none.
std::function<void(const Value&)> ShowSprite(Ref<Image> image) {
    // Must be read now, while the image still has the sprite it was set up with.
    const Sprite* first = image ? image->sprite : nullptr;
    return [image, first](const Value& value) {
        if (image) image->sprite = value.Is<const Sprite*>() ? value.As<const Sprite*>() : first;
    };
}

// Works for types with a SetColor, here Image and RawImage.
template <class T>
std::function<void(Color)> ShowColorOn(Ref<T> image) {
    return [image](Color color) {
        if (image) image->SetColor(color);
    };
}
}  // namespace

void ImageBinder::Init() {
    _target = Get<Image>();
    SpriteBinding.Action = ShowSprite(_target);
    ColorBinding.Show<Color>(ShowColorOn(_target));
}

void ImageBinderMultiColor::Init() {
    _target = Get<Image>();
    SpriteBinding.Action = ShowSprite(_target);
    ColorIxBinding.Show<int>([this](int index) {
        _index = index;
        ShowColor();
    });
    ColorsBinding.Action = [this](const Value& colors) {
        _colors = colors.As<std::vector<Color>>();
        ShowColor();
    };
}

void ImageBinderMultiColor::ShowColor() {
    // The index and the colours may arrive in either order, so nothing is shown until both are
    // there. With three colours, index 2 shows the last one, while 3 or -1 only warns and leaves
    // the colour as it is.
    if (!_target || !_index || !_colors) return;
    if (*_index >= 0 && size_t(*_index) < _colors->size())
        _target->SetColor((*_colors)[size_t(*_index)]);
    else
        LogWarning(object->name, ": Colors array don't have anything at index: ", *_index);
}

void RawImageBinder::Init() {
    Ref<RawImage> image = Get<RawImage>();
    ColorBinding.Show<Color>(ShowColorOn(image));
    SpriteBinding.Action = [this, image](const Value& value) {
        const auto* sprite = value.As<const Sprite*>();
        if (!image || !sprite) return;
        image->texture = sprite->texture;
        image->source = sprite->source;
        // Comes last, so that the size follows the picture just set.
        if (SetNativeSize) image->SetNativeSize();
    };
}

void FillAmmountBinder::Init() {
    FillValueBinding.Show<float>([image = Ref(Get<Image>())](float share) {
        if (image) image->fillAmount = share;
    });
}

void TweenColorBinder::Init() {
    ValueBinding.Show<float>([this, image = Ref(Get<Image>())](float share) {
        // The clamp keeps the colour between the two ends: 1.5 shows MaxColor. With the default
        // colours, 0.5 gives half red and half green.
        if (image) image->SetColor(Lerp(MinColor, MaxColor, std::clamp(share, 0.0f, 1.0f)));
    });
}

REGISTER(ImageBinder);
REGISTER(ImageBinderMultiColor);
REGISTER(RawImageBinder);
REGISTER(FillAmmountBinder);
REGISTER(TweenColorBinder);
