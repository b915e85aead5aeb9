#pragma once
#include "engine/ui/image.h"

// For finding out what makes the interface draw anew: an image that logs whenever its shape is built.
class UITestImage : public Image {
    void Populate(Quads& quads, Color color, const View& view) override;

    BOOST_DESCRIBE_CLASS(UITestImage, (Image), (), (), ())
};
