#pragma once
#include <string_view>
#include "base/type.h"
#include "profile/tutorial_controller.h"

class Canvas;

// A lesson over the main menu. It begins when its view gets the focus, dims the screen, lifts controls above
// the dimming, and waits for the player. Its object is active only meanwhile.
class OutgameTutorial : public Behaviour {
public:
    using BlendType = TutorialController::BlendType;

    static inline Event<OutgameTutorial*> onTutorialStarted, onTutorialEnded;

    virtual const Type& ViewType() const = 0;  // the class of its view's data model
    virtual bool Completed() const { return TutorialController::StepCompleted(FinalStep()); }
    virtual bool Ready() const = 0;
    virtual TutorialStep FinalStep() const = 0;
    virtual void OnEnterView(const Type&) {}  // another view has taken the focus, so it is about to end

    void Initialize(TutorialController* controller) { _controller = controller; }
    bool CanShow() const { return !Completed() && Ready(); }
    bool RequiresBlends() const { return _requiresBlends; }
    bool Ongoing() const { return _ongoing; }  // it leads through several views, and outlasts their focus
    void StartTutorial();
    void EndTutorial();  // harmless when it has ended
    void Complete(const TutorialController::Parameters& parameters = {});

    void OnDestroy() override { TellEnd(); }

protected:
    Ref<TutorialController> _controller;
    bool _ongoing = false;

    virtual Routine Run() = 0;
    bool Highlight(std::string_view name, bool allowRaycasting, BlendType blendType);  // false: not found
    void Highlight(Object* target, bool allowRaycasting, BlendType blendType);
    void DisableHighlights();
    Routine WaitForClick();

private:
    struct Lifted {
        Ref<Canvas> canvas;
        bool isAdded, tookPointers;
    };
    bool _requiresBlends = true;
    bool _isRunning = false;
    std::vector<Lifted> _highlightedObjects;

    void TellEnd();

    BOOST_DESCRIBE_CLASS(OutgameTutorial, (Behaviour), (), (), (_requiresBlends))
};

// Marks the object that holds the menu's tutorials.
class OutgameTutorialActions : public Behaviour {
    BOOST_DESCRIBE_CLASS(OutgameTutorialActions, (Behaviour), (), (), ())
};

template <class DataModel>
class OutgameTutorialOf : public OutgameTutorial {
public:
    const Type& ViewType() const override { return TypeOf<DataModel>(); }
};
