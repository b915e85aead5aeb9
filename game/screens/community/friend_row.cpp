#include "screens/community/friend_row.h"
#include "base/date_conversions.h"
#include "base/register.h"
#include "config/time_manager.h"
#include "engine/app/time.h"
#include "engine/draw/sprite.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "screens/shop/shop_texts.h"
#include "social/friend_item.h"

namespace {
constexpr float clockStep = 1;          // seconds
constexpr double longestAbsence = 999;  // days; beyond it his last visit is unknown
constexpr double momentAgo = 10;        // minutes; last visits are known no better
constexpr Color onlineText{0.53f, 0.9f, 0.3f, 1}, offlineText{0.66f, 0.72f, 0.95f, 1};
// Brings the rows' two colours down to those of the boards.
constexpr Color plateTint{0.36f, 0.35f, 0.56f, 1};

// Each takes up to a millisecond, and the scroll bar brings ten at once.
constexpr int newPicturesPerFrame = 2;

bool TakeTurnToDraw() {
    static int64_t frame = -1;
    static int drawn = 0;
    if (std::exchange(frame, Time::Frame()) != Time::Frame()) drawn = 0;
    return drawn++ < newPicturesPerFrame;
}

std::string StatusOf(const UIFriendItem& item) {
    if (item.IsOnline()) return GuiText("FRIENDS_ONLINE");
    TimeSpan absence = TimeManager::UtcNow() - item.LastOnlineTime;
    if (absence.TotalDays() > longestAbsence) return GuiText("FRIENDS_OFFLINE");
    if (absence.TotalMinutes() < momentAgo) return GuiText("FRIENDS_JUST_LEFT");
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
    DrawFace();
    _plate->SetColor(_item->BackgroundColor() * plateTint);
    if (!_status) return;
    _dot->SetColor(_item->StatusColor());
    _status->SetText(StatusOf(*_item));
    _status->SetColor(_item->IsOnline() ? onlineText : offlineText);
}

void FriendRow::Update() {
    if (_awaitsPicture && _item) DrawFace();
}

void FriendRow::DrawFace() {
    _awaitsPicture = !_item->IsPictureReady() && !TakeTurnToDraw();
    const Sprite* picture = _awaitsPicture ? nullptr : _item->Picture();
    // An avatar reaches over the ring; a person stays inside.
    bool isAvatar = picture && picture->folder == "avatar";
    if (picture) (isAvatar ? _avatar : _person)->sprite = picture;
    _avatar->object->SetActive(isAvatar);
    _person->object->SetActive(picture && !isAvatar);
}

Routine FriendRow::FollowClock() {
    for (;;) {
        co_await RealSeconds{clockStep};
        if (_item) Draw();
    }
}

REGISTER(FriendRow);
