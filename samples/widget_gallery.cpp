/*
 * Shows animated widgets in an endless cycle beside a grid of copied cells. Start fills the grid
 * once and leaves the rest to the Play routine.
 */
#include "samples/widget_gallery.h"
#include "base/register.h"
#include "engine/objects/object.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text.h"
#include "ui/widgets/clash_of_trans.h"
#include "ui/widgets/color_grading.h"
#include "ui/widgets/currency_animation.h"
#include "ui/widgets/explosion_glow.h"
#include "ui/widgets/grayscale_helper.h"
#include "ui/widgets/scene_dissolve.h"
#include "ui/widgets/stacked_content.h"

void WidgetGallery::Start() {
    FillGrid(7);
    StartRoutine(Play());
}

void WidgetGallery::FillGrid(int count) {
    while (count-- > 0) {
        Object* cell = _cell->Copy(_grid->object);
        // The copy is switched on explicitly, so _cell itself can stay inactive as a template.
        cell->SetActive(true);
        _grid->AddObject(cell->Rect());
    }
}

Routine WidgetGallery::Play() {
    // One round takes 8 seconds: 1 + 1 + 2 + 1.5 + 2.5.
    while (true) {
        _coins->Animate(_from->object->Position(), _to->object->Position(), 100, _from, _to);
        co_await Seconds{1};
        _glow->Trigger();
        co_await Seconds{1};
        _gray->SetGrayscale(true);
        _grading->SetLutVisibility(1, 1);
        // Gray and the LUT hold for these two seconds and are taken back just after the dissolve
        // starts.
        co_await Seconds{2};
        _dissolve->Dissolve(0, 1, 1, true);
        _gray->SetGrayscale(false);
        _grading->SetLutVisibility(0, 0);
        co_await Seconds{1.5f};
        _clash->Clash();
        co_await Seconds{2.5f};
    }
}

REGISTER(WidgetGallery);
