#pragma once
#include "engine/objects/behaviour.h"

class Image;
class Text;
class UIFriendItem;

// What binders can't show of a friend: a face that is an avatar or a person's picture, and his last visit in
// the player's language.
class FriendRow : public Behaviour {
public:
    void Show(UIFriendItem* item);

    void OnEnable() override { StartRoutine(FollowClock()); }
    void Update() override;

private:
    Ref<Image> _plate, _avatar, _person;
    Ref<Image> _dot;  // only a friend's row has these two
    Ref<Text> _status;
    Ref<UIFriendItem> _item;
    bool _awaitsPicture = false;

    void Draw();
    void DrawFace();
    Routine FollowClock();

    BOOST_DESCRIBE_CLASS(FriendRow, (Behaviour), (), (), (_plate, _avatar, _person, _dot, _status))
};
