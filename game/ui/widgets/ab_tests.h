#pragma once
#include <functional>
#include <string>
#include <vector>
#include "base/describe.h"
#include "engine/objects/behaviour.h"

class RectTransform;
class RemoteConfig;
struct Sprite;

// Details of the interface that the remote configuration may change, once, as soon as it is there. Without a
// value all stays as it was designed.
class ABTestBehaviour : public Behaviour {
protected:
    std::string _remoteConfigKey;  // empty switches the component off

    void WhenReady(std::function<void(const RemoteConfig&)> apply, float firstLookAfter = 0);  // seconds

private:
    Routine Wait(std::function<void(const RemoteConfig&)> apply, float firstLookAfter);

    BOOST_DESCRIBE_CLASS(ABTestBehaviour, (Behaviour), (), (_remoteConfigKey), ())
};

// The object's place among its siblings. It may be a page of the main menu.
class ABTestHierarchyIndex : public ABTestBehaviour {
public:
    void Awake() override;

    BOOST_DESCRIBE_CLASS(ABTestHierarchyIndex, (ABTestBehaviour), (), (), ())
};

// The image's sprite, by its name; no sprite when none of them has that name.
class ABTestImageSource : public ABTestBehaviour {
public:
    void Awake() override;

private:
    std::vector<const Sprite*> _spriteOptions;

    BOOST_DESCRIBE_CLASS(ABTestImageSource, (ABTestBehaviour), (), (), (_spriteOptions))
};

// The key of a localized text.
class ABTestLocalizationKey : public ABTestBehaviour {
public:
    void Awake() override;

    BOOST_DESCRIBE_CLASS(ABTestLocalizationKey, (ABTestBehaviour), (), (), ())
};

// The bar with a button for each page of the main menu.
class IPageBar {
public:
    virtual ~IPageBar() = default;
    virtual std::vector<Ref<RectTransform>> Buttons() const = 0;  // in the order of the pages
    virtual void SetButtons(std::vector<Ref<RectTransform>> buttons) = 0;
};

// A button's place in that bar, and among its siblings.
class ABTestTivaneMenuButton : public ABTestHierarchyIndex {
public:
    using Buttons = std::vector<Ref<RectTransform>>;
    static Buttons MoveWithinArray(Buttons array, int source, int dest);

    void Awake() override;

private:
    void MoveInBar(int place);

    BOOST_DESCRIBE_CLASS(ABTestTivaneMenuButton, (ABTestHierarchyIndex), (), (), ())
};
