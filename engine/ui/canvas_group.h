#pragma once
#include "base/describe.h"
#include "engine/objects/behaviour.h"

// Fades and disables everything on its object and below.
class CanvasGroup : public Behaviour {
public:
    bool blocksPointers = true;  // off: pointers pass through to what lies behind
    bool ignoreParentGroups = false;

    float Alpha() const { return _alpha; }
    void SetAlpha(float alpha) { _alpha = alpha; }
    // Off disables the controls below and makes them look so. Pointer events still arrive.
    bool Interactable() const { return _interactable; }
    void SetInteractable(bool interactable);

    // Together with the groups above.
    float TotalAlpha() const;
    bool AllowsInteraction() const;
    bool AllowsPointers() const;

    void OnEnable() override;
    void OnDisable() override;

private:
    float _alpha = 1;
    bool _interactable = true;

    const CanvasGroup* Above() const;
    void Tell() const;

    BOOST_DESCRIBE_CLASS(CanvasGroup, (Behaviour), (blocksPointers, ignoreParentGroups), (),
                         (_alpha, _interactable))
};

// A behaviour that must know when a group on its object or above has switched `Interactable`, come or gone.
class ICanvasGroupListener {
public:
    virtual ~ICanvasGroupListener() = default;
    virtual void OnCanvasGroupChanged() = 0;
};
