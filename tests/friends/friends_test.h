/*
 * Common ground of the friend tests: a fixture that runs the game in its menu and puts a tap on
 * its chat line. Other players connect to the same server with lines of their own, so their
 * messages normally take the real way, while Slip puts one directly before the game. The usual
 * order is to befriend, go online and reload, which MeetFriend does in one go. ToldTo then reads
 * back what the game has sent.
 */
#pragma once
#include <gmock/gmock.h>
#include <deque>
#include "engine/scenes/scene.h"
#include "profile/user_profile.h"
#include "protocol/functions/account.h"
#include "pvp/gameplay_controller_pvp.h"
#include "pvp/network_game_controller.h"
#include "pvp/network_manager.h"
#include "social/challenge_popup.h"
#include "social/friends_client.h"
#include "social/friends_manager.h"
#include "social/popup_queue.h"
#include "testing/chatter.h"
#include "testing/game_test.h"

using chat::FriendEvent;
using chat::Key;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// The way to the real server, on which a test can slip the game messages that the chat would never pass, or
// hold back what the game says there.
class TappedRoute : public ServerRoute {
public:
    // Both queues belong to the route and not to a line, so what is held when a line closes goes
    // out on the next one.
    std::deque<std::string> slipped, held;
    // Clearing this sends nothing by itself. The held messages leave at the line's next Send or
    // Receive.
    bool isHeld = false;
    // Counts attempts to open a chat line, including those that fail.
    int chatLines = 0;

    explicit TappedRoute(std::shared_ptr<ServerRoute> real) : _real(std::move(real)) {}
    std::string Key() const override { return _real->Key(); }
    std::unique_ptr<Line> Open(const std::string& service) override {
        if (service != chat::serviceName) return _real->Open(service);
        ++chatLines;
        // The line keeps a reference to this route, which must therefore outlive it.
        return std::make_unique<TappedLine>(_real->Open(service), *this);
    }

private:
    struct TappedLine : Line {
        std::unique_ptr<Line> real;
        TappedRoute& route;

        TappedLine(std::unique_ptr<Line> real, TappedRoute& route) : real(std::move(real)), route(route) {}
        State GetState() const override { return real->GetState(); }
        std::string Failure() const override { return real->Failure(); }
        void Send(std::string message) override {
            // Everything passes through the queue, held or not, so that a new message cannot
            // overtake older ones.
            route.held.push_back(std::move(message));
            Pass();
        }
        void Pass() {
            for (; !route.isHeld && !route.held.empty(); route.held.pop_front())
                real->Send(route.held.front());
        }
        std::optional<std::string> Receive() override {
            Pass();
            // Slipped messages come before real ones, one for each call.
            if (route.slipped.empty()) return real->Receive();
            std::string message = std::move(route.slipped.front());
            route.slipped.pop_front();
            return message;
        }
    };
    std::shared_ptr<ServerRoute> _real;
};

// The whole game, and other players who do only what the test says.
class FriendsTest : public GameTest {
protected:
    using Kind = Challenges::PopUpData::Type;
    // A real GUID, because the game refuses an accept whose room name is none.
    static constexpr const char* room = "3f2504e0-4f89-41d3-9a0c-0305e82c3301";

    struct Other : TestPlayer {
        using TestPlayer::TestPlayer;
        // Empty until GoOnline. StatusSeenBy and ToldTo use it unchecked.
        std::optional<Chatter> chat;
    };

    Referable listener;
    std::shared_ptr<TappedRoute> route;
    std::string ownId;

    void SetUp() override {
        GameTest::SetUp();
        // The route must be set before the game starts, or its first chat line would bypass the
        // tap. The player's id can be read only after the start.
        BackendClient::SetRoute(route = std::make_shared<TappedRoute>(server->Route()));
        StartInMenu();
        ownId = UserProfile::Current()->PlayFabId;
    }
    void TearDown() override {
        // These players were built on the server, so they go before the base class takes its
        // fixture down.
        _others.clear();
        GameTest::TearDown();
    }

    static FriendsManager& Friends() { return *FriendsManager::Instance(); }
    static ZelmotChatFriendsClient& Channel() { return *NetworkManager::FriendsClient(); }
    static GameplayControllerPVP* Duel() { return Scenes::FindFirst<GameplayControllerPVP>(); }
    // Signs in with the same device id, which gives a second session of the player's own account,
    // as from another machine.
    TestPlayer OwnAccount() { return TestPlayer(*server, UserProfile::Current()->DeviceId); }

    Other& NewPlayer(const std::string& name) {
        // A deque leaves its elements in place when it grows at the end, so references given out
        // earlier stay valid.
        Other& other = _others.emplace_back(*server);
        other.Call(direct::UpdateDisplayName{name});
        return other;
    }
    // The game learns of him at its next reload.
    Other& NewFriend(const std::string& name) {
        Other& other = NewPlayer(name);
        TestPlayer own = OwnAccount();
        Befriend(*server, own, other);
        return other;
    }
    void GoOnline(Other& other) {
        // Replaces any earlier line of this player.
        other.chat.emplace(*server, other);
        Wait(0.1);
    }
    // In the menu, with a friend who is online and of whom the player has been told.
    Other& MeetFriend(const std::string& name = "Bea") {
        Other& other = NewFriend(name);
        GoOnline(other);
        // She is online before the reload, so the game finds her there at its start and announces
        // her. Closing that popup leaves nothing shown.
        Reload();
        WaitForPopup(Kind::FriendOnline);
        Answer("Cancel");
        return other;
    }

    // Long waits pass in long frames, and the others keep their lines alive.
    void Skip(double seconds) {
        // Ten frames make a second, so Skip(61) runs 610. The others report at frame 0 and every
        // 50th after it, which is every 5 seconds.
        for (int frame = 0; frame < seconds * 10; ++frame) {
            Frames(1, 0.1);
            if (frame % 50 == 0)
                for (Other& other : _others)
                    if (other.chat) other.chat->Say({.op = chat::Op::SetStatus, .status = chat::online});
        }
    }

    static std::optional<Kind> Shown() {
        PopUpQueue* queue = PopUpQueue::Instance();  // none during a reload
        Challenges::PopUpData* item = queue ? queue->Current() : nullptr;
        return item ? std::optional(item->PopUpType()) : std::nullopt;
    }
    static void WaitForPopup(Kind kind) {
        // An item can be current before its window takes touches, so both are awaited.
        WaitUntil([&] { return Shown() == kind && CanTap("ChallengePopup/Window/Close"); }, ToText(kind));
    }
    static std::string PopupText() { return TextOf("ChallengePopup/Window/Content/Text"); }
    static bool HasButton(const std::string& name) {
        return Sees("ChallengePopup/Window/Content/Buttons/" + name);
    }
    static void Answer(const std::string& button) {
        Tap("ChallengePopup/Window/Content/Buttons/" + button);
        Wait(0.5);
    }

    static chat::Body About(FriendEvent type, const std::string& arena = "arena_1") {
        return {type, {{Key::ArenaId, arena}}};
    }
    chat::Body AcceptFrom(const Other& other, const std::string& arena = "arena_1") const {
        return YesOf(other.id, ownId, arena, room);
    }
    void Slip(const std::string& from, chat::Body body) {
        route->slipped.push_back(
            chat::Write({.op = chat::Op::Delivered, .from = from, .to = ownId, .body = std::move(body)}));
    }
    // What the game has told him since the last time.
    std::vector<FriendEvent> ToldTo(Other& other) {
        // Gives messages just sent the time to arrive. Status messages and those from other
        // players are left out, but they are used up as well.
        Wait(0.1);
        std::vector<FriendEvent> types;
        for (const chat::Message& message : other.chat->Heard())
            if (message.op == chat::Op::Delivered && message.from == ownId)
                types.push_back(message.body.type);
        return types;
    }
    static void WaitForChallengeRoom() {
        // An ordinary search has a duel scene too, so the match configuration is awaited as well,
        // and the change of state must be over.
        WaitUntil(
            [] { return Duel() && Duel()->Network()->StartMatchConfig && !GameStateManager::IsChanging(); },
            "the challenge's room");
    }

private:
    std::deque<Other> _others;
};
