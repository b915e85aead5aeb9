#pragma once
#include "ui/framework/ui_tivane_menu.h"

class Image;
class Text;
class UIAvatarSpeechBubblePanel;
class UserProfile;

struct UIMainMenuDM : UITivanMenuDM {
    int MenuIndex() const override { return 2; }

    BOOST_DESCRIBE_CLASS(UIMainMenuDM, (UITivanMenuDM), (), (), ())
};

// The page in the middle: the player's avatar, his chests, and the ways into a duel and to the missions.
class UIMainMenu : public ViewOf<UIMainMenuDM, UITivanMenu> {
public:
    int MenuIndex() const override { return 2; }

    void OnMultiplayerButtonClick();
    void OnSinglePlayerButtonClick();
    void OnAvatarPanelButtonClick();
    void ShowSpeechBubble();  // the avatar greets once in the page's life

private:
    Ref<UserProfile> _userProfile;
    Ref<Object> _chestSlotsPanel, _brickChestPanel, _freeChestPanel;
    Ref<Image> _avatarImage;
    std::vector<Ref<Image>> _volley;  // the castle shoots with the player's own ball
    Ref<Text> _trophiesTMP, _avatarLevel;
    Ref<UIAvatarSpeechBubblePanel> _speechBubble;
    bool _speechBubbleShown = false;

    void OnInit() override;
    void OnUpdateView() override;
    void OnDeInit() override;

    std::vector<UIPanel*> ChestPanels() const;
    void ShowAvatar();
    void ShowTrophies();

    BOOST_DESCRIBE_CLASS(UIMainMenu, (UITivanMenu),
                         (OnMultiplayerButtonClick, OnSinglePlayerButtonClick, OnAvatarPanelButtonClick), (),
                         (_userProfile, _chestSlotsPanel, _brickChestPanel, _freeChestPanel, _avatarImage,
                          _volley, _trophiesTMP, _avatarLevel, _speechBubble))
};
