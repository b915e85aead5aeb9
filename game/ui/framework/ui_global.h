#pragma once

class Camera;
class Canvas;
class RectTransform;

// What holds for the whole interface.
struct UIGlobal {
    static constexpr float MinHoldTime = 0.5f;       // seconds after which a press is a hold
    static constexpr float MinDragDistance = 10.0f;  // canvas units after which it is a drag
    static constexpr const char* InactiveButtonClickDefaultTextLocKey = "FT_GENERIC_INACTIVE_CLICK";

    // The shaders of images with a colour in their material; the second also cuts off at a rectangle.
    static constexpr const char* DefaultUIShader = "Tamso/GUI/Colored";
    static constexpr const char* DefaultUIClippingRectShader = "Tamso/GUI/ColoredWithClipingRect";
    static constexpr const char* DefaultUITextureShader = "Tamso/GUI/SimpleTexture";

    static inline bool ignoreAnyInteraction = false;
    static inline bool isMultiTouchEnabled = false;  // off: only the first finger counts

    // The first canvas there is. None, with a warning, without one.
    static Canvas* DefaultCanvas();
    static RectTransform* DefaultCanvasRT();
    // Spare from here on: no caller in the game yet.
    static Camera* DefaultCanvasCamera();
};
