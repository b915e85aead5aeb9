/*
 * Plays one person at one game. Live goes round in short steps: it takes over the latest order as
 * a wish, tries it once through Fulfil, lets GoOn do what the screen asks for, and then notes what
 * can be seen. A deed that leads over several screens makes one move, returns false, and is tried
 * again in the next step. The notes are the way back to the story; Listen adds the start and the
 * end of each duel from the game's own events.
 */
#include "trials/two_players/person.h"
#include "base/json.h"
#include "core/game_state_manager.h"
#include "engine/app/app.h"
#include "engine/app/time.h"
#include "match/player_controller.h"
#include "platform/stand_ins/person_network.h"
#include "profile/user_profile.h"
#include "profile/user_profile_inventory.h"
#include "pvp/duel_books.h"
#include "pvp/gameplay_controller_pvp.h"
#include "pvp/network_game_controller.h"
#include "social/friends_manager.h"
#include "social/popup_queue.h"
#include "testing/two_games.h"
#include "ui/framework/ui_popup.h"

using Kind = Challenges::PopUpData::Type;

namespace {
// Seconds.
constexpr double glance = 0.1, readingTime = 3;
constexpr double longestWait = 16;  // for a friend's answer, once he would rather play somebody else
constexpr double blowPause = 3;

constexpr int deadly = 1000;
constexpr const char* surrender = "Window/Content/Surrender";  // while a line is down
constexpr const char* tryAgain = "LostConnectionPopup/Window/Content/Button";
constexpr const char *yes = "ChallengePopup/Window/Content/Buttons/Accept",
                     *no = "ChallengePopup/Window/Content/Buttons/Cancel";

// What he reaches for may go away, or be covered, under his finger.
bool Try(const std::function<void()>& deed) {
    try {
        // Only a runtime_error counts as a miss; any other exception goes through.
        deed();
        return true;
    } catch (const std::runtime_error&) {
        return false;
    }
}
bool TryToTap(const char* thing) {
    // True means that the tap was made, not that it had an effect, so callers look at the screen
    // again in a later step.
    return GameDriver::CanTap(thing) && Try([thing] { GameDriver::Tap(thing); });
}
void TakeArena() { Try(MenuDriver::PickArena); }

bool IsInMenu() {
    return GameStateManager::CurrentType() == GameStateType::MainMenu && !GameStateManager::IsChanging() &&
           !GameStateManager::IsReloading();
}

std::string Screen() {
    GameplayControllerPVP* duel = DuelDriver::Duel();
    if (IsInMenu()) return "menu";
    if (!duel || GameStateManager::IsChanging() || GameStateManager::IsReloading()) return "between";
    // The order of the tests matters: "versus" is a duel whose info is known, but which neither
    // runs nor has ended.
    if (duel->HasEnded()) return "results";
    if (duel->IsRunning()) return "duel";
    if (duel->PvpGameInfo()) return "versus";
    return duel->Network()->StartMatchConfig ? "friend's room" : "search";
}

const Challenges::PopUpData* Notice() {
    const Challenges::PopUpData* item = PopUpQueue::Instance() ? PopUpQueue::Instance()->Current() : nullptr;
    // An item can be current before its window is seen, and he must not answer what he can't read.
    return item && GameDriver::Sees("ChallengePopup/Window") ? item : nullptr;
}
}  // namespace

Person::Person(int seat) : _seat(seat) {
    SocialNetwork::instance = std::make_shared<PersonNetwork>();
    Launch();
    WaitForMenu();
    // Both notes must be there before the meeting, because the story finds the accounts by them.
    // The reload after it makes the game read what the story has given these accounts.
    TwoGames::Note("id", UserProfile::Current()->PlayFabId);
    TwoGames::Note("device", UserProfile::Current()->DeviceId);
    TwoGames::Meet("accounts");
    GameStateManager::ReloadGame();
    WaitForMenu();
    Listen();
}

void Person::Live() {
    while (TwoGames::Told("over").empty()) {
        // An order is a number and a wish, as in "7 search". The number makes the same wish a new
        // order when it is given twice, and a new order replaces a wish that isn't fulfilled yet.
        if (const std::string order = TwoGames::Told(Concat("order ", _seat)); order != _lastOrder)
            _wish = (_lastOrder = order).substr(order.find(' ') + 1);
        if (!_wish.empty() && Fulfil()) {
            TwoGames::Note("done", _lastOrder);
            _wish.clear();
        }
        if (!_isClosed) GoOn();
        Wait(glance);
        TwoGames::Note("screen", _isClosed ? "closed" : Screen());
        if (!_isClosed) NoteCoins();
        const Challenges::PopUpData* notice = _isClosed ? nullptr : Notice();
        TwoGames::Note("notice", notice ? ToText(notice->PopUpType()) : "");
    }
    Close();  // whatever a game has kept, it reports at its next start
    Launch();
    WaitForMenu();
    Wait(readingTime);
    // The last note of the coins, after the restart, is the one that the story compares with the
    // server's books.
    NoteCoins();
}

bool Person::Fulfil() {
    // A wish without a space is a deed as a whole, since find then gives npos.
    const std::string deed = _wish.substr(0, _wish.find(' '));
    if (deed == "search") return FindADuel();
    if (deed == "challenge") return Challenge(_wish.substr(_wish.find(' ') + 1));
    // Also done when there is no notice, so "done" doesn't prove that he has said yes.
    if (deed == "accept") return !Notice() || TryToTap(yes);
    if (deed == "leave") return GiveUp();
    if (deed == "surrender") {
        // Marked before the tap, because the handler of the duel's end reads it to tell "given up"
        // from "taken away". The wish is done once the button can't be tapped any more, or never
        // could.
        _givesUp |= CanTap(surrender);
        return !TryToTap(surrender);
    }
    if (deed == "fell") return FellOne();
    if (deed == "rematch") return AskForRematch();
    if (deed == "hide" || deed == "show") {
        App::SetPaused(deed == "hide");
        return true;
    }
    if (deed == "close") {
        Close();
        return true;
    }
    if (deed != "open") throw std::runtime_error("Nobody knows how to " + _wish);
    if (!_isClosed) return true;
    Launch();
    WaitForMenu();
    _isClosed = false;
    return true;
}

void Person::GoOn() {
    const std::string screen = Screen();
    if (TryToTap(tryAgain)) return;
    if (screen == "duel") {
        // The condition is false when first asked and true from then on, so that he soon comes
        // back to Live for new orders instead of playing the whole duel here.
        if (DuelDriver::CanShoot())
            _hands.PlayUntil([hasShot = false]() mutable { return std::exchange(hasShot, true); });
    } else if (screen == "results") {
        LeaveResults();
    } else if (screen == "menu" && !AnswerNotice(false) && !PopUpQueue::Instance()->Current() &&
               UIPopupGroup::IsPopupOpen()) {
        PressKey("Escape");  // an offer of the shop, or the like
    }
}

// ---- What he is told to do

bool Person::FindADuel() {
    // Done as soon as the duel's game state is reached, which may still be the search. Any other
    // state is waited out.
    if (!IsInMenu()) return GameStateManager::CurrentType() == GameStateType::GamePVP;
    if (AnswerNotice(true) || UIPopupGroup::IsPopupOpen()) return false;
    if (Sees("Arenas/Content"))
        TakeArena();
    else if (!TryToTap("Duel!"))
        TryToTap("PageBar/Main");
    return false;
}

bool Person::Challenge(const std::string& friendId) {
    auto row = FriendsManager::Instance() ? FriendsManager::Instance()->GetFriendById(friendId) : nullptr;
    if (!row || !IsInMenu() || AnswerNotice(false) || UIPopupGroup::IsPopupOpen()) return false;
    if (Sees("Content/Challenged")) {
        TakeArena();
        // Taking the arena may fail or not count; only a friend who can't be challenged again
        // shows that the challenge is out.
        return !row->CanChallenge();
    }
    if (row->CanChallenge()) row->OnChallengeClick();
    return false;
}

// As far as the screen lets him.
bool Person::GiveUp() {
    const std::string screen = Screen();
    // A duel that already runs is not given up here, so whoever orders "leave" has to look where
    // he has ended up.
    if (screen == "menu" || screen == "duel") return true;
    _givesUp = true;
    // With the wish for a rematch gone, LeaveResults may tap the way home.
    _wantsRematch = false;
    TryToTap(surrender);
    return false;
}

// Of two people, both fell the same one.
bool Person::FellOne() {
    GameplayControllerPVP* duel = DuelDriver::Duel();
    if (Screen() != "duel") return true;
    // While the other one is missing no blow falls. Otherwise they are three seconds apart: after
    // one at 10.0 the next comes at 13.0 or later.
    if (Time::SinceStart() - _felledAt < blowPause || duel->Network()->IsOpponentMissing()) return false;
    _felledAt = Time::SinceStart();
    (duel->Online() ? duel->TopPlayer() : duel->RemotePlayerController())
        ->DealDamage(deadly, DamageSourceType::Other, true);
    return false;
}

// Until he waits for the other one, or reads that there will be none.
bool Person::AskForRematch() {
    _wantsRematch = true;
    if (!TryToTap("Results/Rematch")) TryToTap("Take this ball");
    // Any screen but the results will do too: the rematch may have begun, or he is on his way
    // home.
    return Screen() != "results" || Sees("Waiting for your opponent…") || Sees("Results/Continue");
}

void Person::Close() {
    // A second closing does nothing, so Live can close at the end whatever the story did.
    if (std::exchange(_isClosed, true)) return;
    // Noted before the game quits, and only for a running duel, so that an end already noted
    // stays.
    if (Screen() == "duel") {
        _duel.end = "closed";
        NoteDuel();
    }
    TwoGames::Quit();
    _waitsSince = _resultsSince = _felledAt = 0;
}

// ---- What he does by himself

// True when there is one. He leaves an offer alone until the story wants an answer.
bool Person::AnswerNotice(bool wantsToPlay) {
    const Challenges::PopUpData* notice = Notice();
    if (!notice) {
        // He waits from the last look at which there was no notice.
        _waitsSince = Time::SinceStart();
        return false;
    }
    const Kind kind = notice->PopUpType();
    const bool isOffer = kind == Kind::ChallengeReceived || kind == Kind::ChallengeAccepted,
               isWait = kind == Kind::AwaitedAnswer;
    // Only FindADuel passes true. So an awaited answer that came up at 20 s is left alone until 36
    // s, and is put away after that only if he has been told to search.
    if (isOffer || (isWait && !(wantsToPlay && Time::SinceStart() - _waitsSince > longestWait))) return true;
    if (kind == Kind::CantPlay) TwoGames::Note("was refused", "yes");
    TryToTap(no);
    return true;
}

void Person::LeaveResults() {
    for (const char* end : {"Victory", "Defeat", "Draw"})
        if (Sees(end) && _duel.read != end) {
            _duel.read = end;
            NoteDuel();
            _resultsSince = Time::SinceStart();
        }
    if (_duel.read.empty() || Time::SinceStart() - _resultsSince < readingTime) return;
    // Quitting would spoil the rematch, so one who wants it only taps on.
    if (_wantsRematch || !TryToTap("QuitResults")) TryToTap("Results/Continue");
}

// ---- What he lives through

void Person::NoteCoins() {
    if (UserProfile* profile = UserProfile::Current())
        TwoGames::Note("coins", ToText(profile->Inventory->SoftCurrency()));
}

// Later notes of a duel replace the earlier ones under the same number. The numbers run from 1
// without a gap, which Story::DuelsOf needs.
void Person::NoteDuel() { TwoGames::Note(Concat("duel ", _duels), ToJson(_duel)); }

void Person::Listen() {
    GameplayController::onGameStarted.Add(this, [this](GameplayController* match) {
        auto* duel = static_cast<GameplayControllerPVP*>(match);
        ++_duels;
        // The end and the word read start out empty, and the flags are cleared, so that nothing of
        // the last duel colours this one.
        _duel = {duel->Get<DuelBooks>()->StartTimeEpoch(), duel->Online() ? duel->GameId() : ""};
        _givesUp = _wantsRematch = false;
        NoteDuel();
    });
    GameplayControllerPVP::OnEndGameRequestCall.Add(this, [this](GameplayController* match) {
        const PVPGameInfo& info = *static_cast<GameplayControllerPVP*>(match)->PvpGameInfo();
        const bool isSurrender = info.PlayerQuit && info.PlayerQuitReason == PlayerQuitReason::Surrendered;
        // A surrender that he hasn't asked for is "taken away", which the story counts as a fault.
        // It is tested first, before the result is looked at.
        _duel.end = isSurrender                                        ? _givesUp ? "given up" : "taken away"
                    : info.IsUndecided                                 ? "cut off"
                    : info.LocalPlayerMatchResult == MatchResult::Win  ? "won"
                    : info.LocalPlayerMatchResult == MatchResult::Lose ? "lost"
                                                                       : "drawn";
        NoteDuel();
    });
}
