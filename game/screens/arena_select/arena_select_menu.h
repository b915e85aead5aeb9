#pragma once
#include "config/arena_set.h"
#include "ui/framework/ui_menu.h"

class Image;
class SnapList;
class Text;
class UIArenaPanel;
class UIBallSelectPanel;
class UIFriendItem;
class UserProfile;

// Opens the choice of an arena for a duel.
struct UIArenaSelectMenuDM : UIMenuDM {
    std::shared_ptr<UIFriendItem> ChallengedPlayer;  // none for a search

    explicit UIArenaSelectMenuDM(std::shared_ptr<UIFriendItem> challenged = nullptr)
        : ChallengedPlayer(std::move(challenged)) {}
    BOOST_DESCRIBE_CLASS(UIArenaSelectMenuDM, (UIMenuDM), (), (), ())
};

// A strip of arenas, the way to the next one, and the ball to take along. A tap on a card begins the search,
// or challenges a friend.
class UIArenaSelectMenu : public ViewOf<UIArenaSelectMenuDM, UIMenu> {
public:
    static inline Event<> onPlayInTutorial;  // before the menu's scene is left

    void Awake() override;
    UIArenaPanel* SelectedArena() const { return _selectedArena; }  // the card that the strip rests on
    void OnArenaButtonClick(const std::string& arenaId);
    // Back to where he thought of challenging a friend. False when he does no such thing.
    bool LeaveChallenge();
    void OnChallengedPlayer(const std::string& arenaId);
    void OnArenaChanged(int page);
    Routine ScrollToArena(int index, float animationTime);

private:
    Ref<ArenaSet> _arenaSet;
    Ref<UserProfile> _userProfile;
    Ref<UIBallSelectPanel> _ballSelectPanel;
    Ref<Object> _arenaTemplate, _arenasRoot;
    Ref<Object> _next;  // the way to the next arena, in whose place a challenge has the friend's name
    Ref<Image> _slider;
    Ref<Text> _nextArenaTMP, _progressToArenaTMP, _challenged;
    Ref<SnapList> _horizontalScrollSnap;

    struct Card {
        ArenaPointer arena;
        Ref<UIArenaPanel> panel;
    };
    std::vector<Card> _arenas;  // the visible ones
    Ref<UIArenaPanel> _selectedArena;
    bool _isLeaving = false;

    void OnInit() override;
    void OnPrepare() override;
    void OnUpdateView() override;
    void ShowNextArena(int trophies);
    void OpenForChallenge(std::shared_ptr<UIFriendItem> player);

    BOOST_DESCRIBE_CLASS(UIArenaSelectMenu, (UIMenu), (), (),
                         (_arenaSet, _userProfile, _ballSelectPanel, _arenaTemplate, _arenasRoot, _next,
                          _slider, _nextArenaTMP, _progressToArenaTMP, _challenged, _horizontalScrollSnap))
};
