#pragma once
#include "engine/draw/camera.h"
#include "engine/draw/sorting_group.h"
#include "engine/objects/object.h"

class RectTransform;

// Where an interface stands: its object's rect fills what a camera sees, and counts in canvas units. All
// below is drawn as one, in hierarchy order, and only by that camera.
//
// It follows its camera. A camera that lies inside the canvas slides over it instead: the canvas then stands
// still, and the camera's local position counts in canvas units.
//
// On an object inside another canvas it can lift what is below into a layer of its own.
class Canvas : public SortingGroup {
public:
    Ref<Camera> camera;  // the main camera when none is set
    Vector2 reference{1080, 1920};
    // The canvas is as wide as the reference (0) or as high (1). Below 0 it is whichever shows all of it.
    float match = -1;
    bool takesPointers = true;     // inside another canvas it decides for what is below
    bool overrideSorting = false;  // inside another canvas: be sorted among the outermost ones

    bool IsRoot() const;
    Camera* GetCamera() const;
    Rect PixelRect() const;     // of the screen
    float ScaleFactor() const;  // pixels of a canvas unit
    Vector2 ScreenToWorld(Vector2 pixels) const;
    Vector2 WorldToScreen(Vector2 world) const;

    // All enabled canvases, also those inside others.
    static const std::vector<Canvas*>& All();
    // Appends its elements under a point of the screen that pointers can meet, the topmost first.
    void FindUnder(Vector2 screenPoint, std::vector<Ref<Object>>& found) const;
    // Lays out all that is waiting for it: sizes after a change of screen or camera, and layout groups.
    static void LayOutNow();

    void Draw(Batch& batch) override;
    bool StandsAlone() const override { return IsRoot() || overrideSorting; }
    void Awake() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    bool _isListedAlone = false;
    void Fit();

    BOOST_DESCRIBE_CLASS(Canvas, (SortingGroup), (camera, reference, match, takesPointers, overrideSorting),
                         (), ())
};
