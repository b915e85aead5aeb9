#include "social/popup_queue.h"
#include "backend/backend_client.h"
#include "backend/offline_manager.h"
#include "base/register.h"
#include "config/init_data.h"
#include "core/game_state_manager.h"
#include "protocol/functions/social.h"
#include "pvp/network_manager.h"
#include "services/notifications/notification_platforms.h"
#include "social/challenge_popup.h"
#include "social/engagement.h"
#include "social/friends_client.h"
#include "social/friends_manager.h"
#include "ui/framework/floating_text.h"

using Kind = Challenges::PopUpData::Type;

namespace {
// A mission has no arenas to choose from, and a popup would take the player's aim away.
bool IsToldInPassing(const Challenges::PopUpData& item) {
    return GameStateManager::CurrentType() == GameStateType::GamePVE &&
           dynamic_cast<const Challenges::OffersChallenge*>(&item);
}
}  // namespace

void PopUpQueue::Awake() {
    _instance = this;
    UIPopupGroup::onPopupClosed.Add(this, &PopUpQueue::OnPopupClosed);
    BaseFirebaseNotificationPlatform::onChallengePushed.Add(
        this, [this](const ChallengePush& push, bool wasOpened) {
            auto item = std::make_shared<Challenges::ChallengeReceivedPopUpData>(push.FromId, push.ArenaId);
            item->Version = push.Version;
            auto add = [self = Ref(this), item, wasOpened] {
                if (self) self->Add(item, true, wasOpened);
            };
            if (FriendsManager* friends = FriendsManager::Instance()) friends->OnceKnown(push.FromId, add);
        });
    if (FriendsManager* friends = FriendsManager::Instance())
        friends->onFriendsInitialized.Add(this, &PopUpQueue::ShowNext);
    if (ZelmotChatFriendsClient* channel = NetworkManager::FriendsClient()) {
        channel->onInitializedAndConnect.Add(this, &PopUpQueue::ShowNext);
        channel->onPresenceKnown.Add(this, &PopUpQueue::ShowNext);
    }
    GameStateManager* states = GameStateManager::Instance();
    if (!states) return;
    states->onStateChange.Add(this, [this](GameStateType, GameStateType to) {
        if (to != GameStateType::GamePVP) return;
        GiveWayToDuel();
        _queue.ForEach([](const Item& item) {
            if (!Engagement::IsWith(item->PlayerId)) item->PutOff();
        });
    });
    states->onStateChanged.Add(this, [this](GameStateType) { ShowNext(); });
}

Challenges::PopUpData* PopUpQueue::Current() const { return _current ? _current->Data.get() : nullptr; }

void PopUpQueue::Add(const Item& item, bool showNow, bool important) {
    const Kind kind = item->PopUpType();
    auto isHis = [&](const Item& other) { return other->PlayerId == item->PlayerId; };
    if (kind == Kind::CantPlay && _current && !_current->isSettled && isHis(_current->Data) &&
        Current()->PopUpType() == kind)
        return;  // the player is just reading it
    MakeRoom();
    _queue.Remove([&](const Item& other) { return isHis(other) && other->PopUpType() >= kind; });
    // A later word of his also proves that he can play again.
    _queue.Remove([&](const Item& other) { return isHis(other) && other->PopUpType() == Kind::CantPlay; });
    _queue.Enqueue(item, important ? Kind::Important : kind);
    if ((Engagement::IsInDuel() && !Engagement::IsWith(item->PlayerId)) || AwaitsRefresh())
        item->PutOff();  // he knows

    auto isOvertaken = [&](Kind shown) {
        const bool isOffer = kind == Kind::ChallengeAccepted || kind == Kind::ChallengeReceived;
        return kind < shown || (shown == Kind::CantPlay && isOffer);
    };
    if (_current && _current->IsOnTop() && Current()->PlayerId == item->PlayerId &&
        isOvertaken(Current()->PopUpType())) {
        LogInfo("Dissmised ", ToText(Current()->PopUpType()), " to show ", ToText(kind));
        _current->Settle(ArenaChallengePopUpDM::Answer::None);
    }
    if (showNow) ShowNext();
}

// News goes, the oldest of the least important first. A question stays, for somebody waits for its answer.
void PopUpQueue::MakeRoom() {
    for (Kind news : {Kind::FriendRecentlyOnline, Kind::FriendOnline, Kind::WrongVersion,
                      Kind::FriendInviteReject, Kind::FriendInviteAccept, Kind::CantPlay})
        while (Count() >= _initData->GameConfigs.MaxPopups && _queue.Dequeue(news)) {
        }
}

void PopUpQueue::Remove(Kind type) {
    auto isOfType = [type](const Item& item) { return item->PopUpType() == type; };
    _queue.ForEach([&](const Item& item) {
        if (isOfType(item)) item->PutOff();
    });
    _queue.Remove(isOfType);
}

// All is read anew as soon as the player rests in the menu, and forgotten with it. Until then he can't play.
bool PopUpQueue::AwaitsRefresh() {
    return GameStateManager::CurrentType() == GameStateType::MainMenu && BackendClient::IsOutdated();
}

bool PopUpQueue::IsReady() const {
    const FriendsManager* friends = FriendsManager::Instance();
    const ZelmotChatFriendsClient* channel = NetworkManager::FriendsClient();
    const GameStateType state = GameStateManager::CurrentType();
    return friends && friends->FriendsInitialized() && channel && channel->KnowsPresence() &&
           (state == GameStateType::MainMenu || state == GameStateType::GamePVE) && !AwaitsRefresh() &&
           !Engagement::IsInDuel() && !OfflineManager::IsOutdated;
}

// An invitation has time, and takes the place of nothing that the menu or the player has opened.
bool PopUpQueue::MustWait() const {
    return _queue.Peek()->PopUpType() == Kind::FriendInvite && UIPopupGroup::IsPopupOpen();
}

void PopUpQueue::ShowNext() {
    if (GameStateManager::IsChanging()) return;  // and comes back when it has changed
    while (!_queue.IsEmpty() && !_current && IsReady() && !MustWait()) {
        Item item = _queue.Dequeue();
        if (!item->Validate()) continue;
        if (IsToldInPassing(*item)) {
            FloatingTextController::Show(item->Text());
            continue;
        }
        LogInfo("Show popup ", ToText(item->PopUpType()));
        _current = std::make_shared<ArenaChallengePopUpDM>(
            item, item->TimeLeft().value_or(_initData->GameConfigs.PopupTime));
        if (!UIPopupGroup::Open(_current)) _current.reset();
    }
}

void PopUpQueue::GiveWayToDuel(const std::string& opponentId) {
    using Answer = ArenaChallengePopUpDM::Answer;
    auto isMoot = [&](const Item& item) {
        return item->PlayerId == opponentId && !item->IsAboutFriendship();
    };
    while (_queue.Remove(isMoot)) {
    }
    if (_current) _current->Settle(Current()->PlayerId == opponentId ? Answer::None : Answer::TimeOut);
}

// Also heard when it was only covered. One that is gone without an answer was closed by the back key.
void PopUpQueue::OnPopupClosed(const Type& type) {
    if (&type == &TypeOf<ArenaChallengePopUpDM>() && _current && !UIPopupGroup::IsInHistory(*_current)) {
        _current->Settle(ArenaChallengePopUpDM::Answer::BackKey);
        _current.reset();
    }
    ShowNext();
}

REGISTER(PopUpQueue);
