/*
 * Logs the object's path whenever the image's quads are built, then builds them as usual.
 */
#include "spare/ui/widgets/ui_test_image.h"
#include "base/log.h"
#include "base/register.h"
#include "engine/objects/object.h"

void UITestImage::Populate(Quads& quads, Color color, const View& view) {
    LogError("Updating Geometry: ", object->Path());
    Image::Populate(quads, color, view);
}

REGISTER(UITestImage);
