/*
 * Logs the object's path as an error on every Populate call, then draws through Image.
 */
#include "ui/widgets/ui_test_image.h"
#include "engine/log.h"
#include "engine/object.h"
#include "engine/register.h"

void UITestImage::Populate(Quads& quads, Color color, const View& view) {
    LogError("Updating Geometry: ", object->Path());
    Image::Populate(quads, color, view);
}

REGISTER(UITestImage);
