#pragma once
#include <cmath>
#include <map>
#include <typeindex>
#include <vector>
#include "core/singleton.h"
#include "ui/windows/ui_window.h"

// Knows the windows below its object, one of each class, and keeps a stack of those that are open. Opening
// another one closes the top; closing the top opens the one below it, if that is still there.
class UIWindowManager : public Singleton<UIWindowManager> {
public:
    Event<int> onActiveWindowCountChanged;
    Event<UIWindow*> onFullscreenWindowShowCompleted, onFullscreenWindowHide;

    // The class must have a window here.
    void OpenWindow(std::type_index type) { _windows.at(type)->Open(); }
    template <class T>
    void OpenWindow() {
        OpenWindow(typeid(T));
    }
    template <class T>
    T* GetWindow() const {
        return static_cast<T*>(_windows.at(typeid(T)).Get());
    }

    bool CloseTop(bool isBackButton);  // false when none is open
    void OpenTop();
    void CloseAll();
    void CloseAllInstant();  // without any tweens

    // The back button leaves the game when it is pressed again within two seconds.
    static inline double LastTimeExitConfirmationShowed = -INFINITY;  // real seconds since the start
    static void ExitWithBackButton();
    static void Quit();

    void Awake() override;
    void Start() override;

private:
    std::map<std::type_index, Ref<UIWindow>> _windows;
    std::vector<Ref<UIWindow>> _windowStack;  // the last one is on top

    bool Register(UIWindow* window);
    UIWindow* Top();
    void OnShown(UIWindow* window);
    void OnHidden(UIWindow* window);

    BOOST_DESCRIBE_CLASS(UIWindowManager, (Behaviour), (OpenTop, CloseAll, CloseAllInstant), (), ())
};
