#pragma once
#include <functional>
#include "ui/framework/ui_menu.h"
#include "ui/framework/ui_scene_controller.h"

class AdSystem;

// Heads the scene of the menu's HUD, popups and stacked menus. Whenever the player arrives there, it opens
// the prompts that are due; he sees the last one first.
class UIOutgameSceneController : public UISceneController {
public:
    static void ResumeMusic();  // after another loop has taken its place; music that plays goes on
    static bool CanWatchAd();   // the last payback is more than an hour ago

    void Start() override;
    void CheckIfNeedToShowFbPopup();

private:
    Ref<AdSystem> _adSystem;

    BOOST_DESCRIBE_CLASS(UIOutgameSceneController, (UISceneController), (), (), (_adSystem))
};

// The menus that are stacked over the pages. After a mission it begins with the map.
class UIOutgameMenuGroup : public UIMenuGroup {
public:
    // Until it can be opened.
    Routine WaitForPopup(const Type* dataModelType, std::function<void()> callback);

protected:
    void OnInit() override;

    BOOST_DESCRIBE_CLASS(UIOutgameMenuGroup, (UIMenuGroup), (), (), ())
};
