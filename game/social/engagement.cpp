/*
 * Keeps the player's open words to his friends and the opponent of his duel, and tells listeners
 * when one puts an end to the other. Words come in through GiveWord and leave when they are taken
 * back, when Update finds them expired, or together when a duel begins or the game reloads. State
 * changes open and close the duel, and _isFetched carries an opponent who is already known through
 * the states on the way to him.
 */
#include "social/engagement.h"
#include <algorithm>
#include <set>
#include "base/register.h"
#include "core/game_state_manager.h"
#include "engine/app/input.h"
#include "engine/app/time.h"
#include "engine/scenes/scene.h"
#include "engine/ui/input_field.h"
#include "platform/adverts/advert_card.h"
#include "pve/mission_books.h"
#include "pvp/gameplay_controller_pvp.h"
#include "pvp/network_game_controller.h"
#include "ui/framework/ui_popup.h"

namespace {
constexpr double wordLife = 60;  // seconds
}

void Engagement::Start() {
    NetworkGameController::onSearchForGameCompleted.Add(this, [this](std::shared_ptr<PVPGameInfo> duel) {
        if (_opponentId && !_isFetched) BeginDuel(duel->RemotePlayer.PlayfabId);  // else he is leaving it
    });
    GameplayControllerPVP::onRematch.Add(this, [this] {
        if (_opponentId) BeginDuel(*_opponentId);
    });
    GameStateManager::Instance()->onStateChange.Add(this, [this](GameStateType from, GameStateType to) {
        if (to == GameStateType::None) return LeaveAll();  // a reload, after which he remembers nothing
        // A fetched player keeps his opponent through the states on the way. Entering GamePVP uses
        // up _isFetched; without it, an empty id marks a search, which the search event later
        // fills.
        if (to == from || (_isFetched && to != GameStateType::GamePVP)) return;
        if (to != GameStateType::GamePVP)
            _opponentId.reset();
        else if (!std::exchange(_isFetched, false))
            _opponentId.emplace();
    });
}

bool Engagement::IsAtRest() {
    const bool isHolding = Input::IsButtonHeld() && !Input::IsButtonDown();  // a tap interrupts nothing
    return !isHolding && !InputField::IsAnyEdited() &&
           GameStateManager::CurrentType() == GameStateType::MainMenu && !GameStateManager::IsChanging() &&
           !GameStateManager::IsReloading() && !IsInDuel() && !UIPopupGroup::IsPopupOpen() &&
           !AdvertCard::IsShown();
}

void Engagement::Update() {
    auto old = std::ranges::find_if(_words, [](const Word& word) { return word.TimeLeft() <= 0; });
    if (old == _words.end()) return;
    const std::string friendId = old->friendId;
    _words.erase(old);
    // Several words to one friend may run at once. With words given at 0 and 20 seconds, the first
    // goes at 60 in silence, and the friend is reported at 80.
    if (TimeLeft(friendId) <= 0) onNoAnswer(friendId);
}

float Engagement::Word::TimeLeft() const { return float(givenAt + wordLife - Time::SinceStart()); }

void Engagement::GiveWord(const std::string& friendId, const std::string& arenaId) {
    _words.push_back({friendId, arenaId, Time::SinceStart(), Scenes::FindFirst<GameplayController>()});
}

void Engagement::TakeWordBack(const std::string& friendId) {
    std::erase_if(_words, [&](const Word& word) { return word.friendId == friendId; });
}

void Engagement::RenewWord(const std::string& friendId) {
    for (Word& word : _words)
        if (word.friendId == friendId) word.givenAt = Time::SinceStart();
}

bool Engagement::HasWord(const std::string& friendId, const std::string& arenaId) const {
    return std::ranges::any_of(_words, [&](const Word& word) {
        return word.friendId == friendId && word.arenaId == arenaId && word.TimeLeft() > 0;
    });
}

float Engagement::TimeLeft(const std::string& friendId) const {
    float left = 0;
    for (const Word& word : _words)
        if (word.friendId == friendId) left = std::max(left, word.TimeLeft());
    return left;
}

void Engagement::GoToRoomOf(const std::string& friendId) {
    // Asked before BeginDuel, which erases these words and with them the match.
    const bool endsMission = std::ranges::any_of(_words, [&](const Word& word) {
        return word.friendId == friendId && word.match && word.match->IsMission();
    });
    if (endsMission) MissionBooks::OnEnded();
    _isFetched = true;
    BeginDuel(friendId);
}

void Engagement::StayHere() {
    _isFetched = false;
    _opponentId.reset();
}

void Engagement::BeginDuel(const std::string& opponentId) {
    _opponentId = opponentId;
    // The opponent's words go first, so LeaveAll does not tell him that he waits in vain.
    TakeWordBack(opponentId);
    LeaveAll();
}

void Engagement::LeaveAll() {
    std::set<std::string> waiting;
    // The list is emptied before the events, since a listener may call TakeWordBack, which erases
    // from it. The set has a friend told once, however many words he had.
    for (const Word& word : std::exchange(_words, {})) waiting.insert(word.friendId);
    for (const std::string& friendId : waiting) onLeft(friendId);
}

REGISTER(Engagement);
