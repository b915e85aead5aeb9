#include "screens/community/friend_row.h"
#include "base/date_conversions.h"
#include "base/register.h"
#include "engine/draw/sprite.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "screens/shop/shop_texts.h"
#include "social/friend_item.h"

namespace {
constexpr float clockStep = 1;          // seconds
constexpr double longestAbsence = 999;  // days; beyond it his last visit is unknown
constexpr Color plateTint{0.36f, 0.35f, 0.56f,
                          1};  // brings the rows' two colours down to those of the boards
constexpr Color onlineText{0.53f, 0.9f, 0.3f, 1}, offlineText{0.66f, 0.72f, 0.95f, 1};

std::string StatusOf(const UIFriendItem& item) {
    if (item.IsOnline()) return GuiText("FRIENDS_ONLINE");
    TimeSpan absence = DateTime::UtcNow() - item.LastOnlineTime;
    if (absence.TotalDays() > longestAbsence || absence.TotalMinutes() < 1) return GuiText("FRIENDS_OFFLINE");
    return GuiText("FRIENDS_LAST_SEEN", ToTimeString(absence, 1));
}
}  // namespace

void FriendRow::Show(UIFriendItem* item) {
    if (_item) _item->onBindingUpdate.RemoveAll(this);
    _item = item;
    item->onBindingUpdate.Add(this, [this](const ObservableMessage&) { Draw(); });
    Draw();
}

void FriendRow::Draw() {
    const Sprite* picture = _item->Picture();
    bool isAvatar = picture->folder == "avatar";  // it reaches over the ring; a person stays inside
    (isAvatar ? _avatar : _person)->sprite = picture;
    _avatar->object->SetActive(isAvatar);
    _person->object->SetActive(!isAvatar);
    _plate->SetColor(_item->BackgroundColor() * plateTint);
    if (!_status) return;
    _dot->SetColor(_item->StatusColor());
    _status->SetText(StatusOf(*_item));
    _status->SetColor(_item->IsOnline() ? onlineText : offlineText);
}

Routine FriendRow::FollowClock() {
    for (;;) {
        co_await RealSeconds{clockStep};
        if (_item) Draw();
    }
}

REGISTER(FriendRow);
