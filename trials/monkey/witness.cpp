#include "trials/monkey/witness.h"
#include <algorithm>
#include <cstdio>
#include "backend/backend_client.h"
#include "backend/kept.h"
#include "backend/untold.h"
#include "base/log_event.h"
#include "core/game_state_manager.h"
#include "core/global_manager.h"
#include "core/sound/sound_manager.h"
#include "engine/app/time.h"
#include "platform/social_network.h"
#include "profile/items/base_item_set.h"
#include "profile/user_profile.h"
#include "profile/user_profile_data.h"
#include "profile/user_profile_inventory.h"
#include "profile/user_profile_settings.h"
#include "profile/user_profile_statistics.h"
#include "protocol/config/campaign.h"
#include "protocol/player/duels.h"
#include "pve/mission_popups.h"
#include "pvp/duel_books.h"
#include "pvp/gameplay_controller_pvp.h"
#include "server/storage/database.h"
#include "services/login/login_manager.h"
#include "testing/test_server.h"
#include "trials/monkey/sight.h"
#include "trials/monkey/statement.h"
#include "ui/framework/floating_text.h"
#include "ui/framework/ui_popup.h"

namespace {
constexpr size_t toldDeeds = 12;  // before a fault
constexpr double aftermath = 45;  // seconds after trouble on the line in which its errors may still come
constexpr double harmlessAbsence = 5;
constexpr double longestBlock = 60;     // seconds of a throbber or a loading screen, with a good line
constexpr double longestState = 90;     // seconds that a match may stand still without waiting for the player
constexpr double shortestNotice = 1.1;  // seconds in which "+40" can be read
constexpr double timeToPay = 6;         // seconds from an agreed rematch to its fee
constexpr double longestDeed = 1;       // seconds between two looks
constexpr size_t lettersOfMessageId = 32;

constexpr Kept<std::vector<Untold>> notes("Untold");

// Errors that the game logs by design: always, and when a call has failed.
constexpr const char* ordinaryErrors[] = {
    "How many player has tried", "Login cancelled by Player", "HC after transaction",
    "A late EndGame was refused",                    // of a duel whose start was refused, and nobody heard it
    "[PlayFabInviteFriendRequest] Response ERROR"};  // of one who has declined, or never began their duel
constexpr const char* errorsOfTrouble[] = {
    "As the test wants it", "The server did not answer", "NoAnswer", "NoSession", "ServerFailed",
    "Response NULL", "error retrieving", "got no answer", "Something went wrong", "[LoadingSentinel]",
    "show info with playing offline", "Error on connection level", "Unlinking failed!",
    // He has declined, and accepted when he was asked again before the server had heard it.
    "[PlayFabDeleteFriendInvitationRequest] Response ERROR: 1",
    // A new person, replaced by an earlier try to join that a dead line brought late. He can join again.
    "InvalidFacebookToken",
    // Of a duel that he gave up before its start was answered.
    "[StartGame] Response ERROR - STATUS 2", "OnStartGameResponse status: 2"};

constexpr const char* purchases[] = {"PurchaseItem",        "BuyBalls",      "BuyChest",     "BuyExtraLife",
                                     "OpenSlotChestWithHC", "ReviveRequest", "UpgradeAvatar"};
// Where he may choose another account.
constexpr const char* popupsOfAccounts[] = {"UISettingsPopupDM", "UIPersonLoginPopupDM"};

bool HasAny(const std::string& text, const auto& parts) {
    return std::ranges::any_of(parts, [&](const char* part) { return text.find(part) != text.npos; });
}

bool IsRightNow(const std::string& error) {
    // By some skills' rules, and by a laser that sets off a booster's brick in its line.
    if (error == "Brick wants to be destroyed twice")
        return Sight::IsSkillAtWork() || GameStateManager::CurrentType() == GameStateType::GamePVE;
    // The server never heard that the device left this account to a person, and he has logged out.
    if (error == "The social network is not available")
        return UserProfile::FacebookLinked && !LoginManager::UseFacebookToLogin();
    // His upgrade counts, and nobody celebrates it: a friend's yes has just taken him into their duel.
    if (error == "Could not open the View with provided dataModel: UIUpgradeAvatarPopupDM")
        return GameStateManager::IsChanging();
    // He has spent elsewhere what he still sees here.
    return BackendClient::IsOutdated() &&
           (error == "InvalidArguments" || error.find("Response ERROR: 2") != error.npos);
}
}  // namespace

std::optional<GameLog> BookedDuel(Account& account, int64_t start) {
    Rows duel = account.Db().Query("SELECT log FROM duels WHERE account = ? AND started_at = ?",
                                   account.Row(), start);
    GameLog log;
    if (!duel.Next() || !FromJson(duel.Text(0), log) || log.EndTimeEpoch == 0) return {};
    return log;
}

Witness::Witness(const Plan& plan, Diary& diary, std::string name)
    : _plan(plan), _diary(diary), _name(std::move(name)), _playedBefore(diary.played) {
    onLogLine.Add(this, &Witness::OnLogLine);
    GameplayController::onGameStarted.Add(this, [this](GameplayController* match) {
        auto* duel = dynamic_cast<GameplayControllerPVP*>(match);
        if (duel && !GameplayController::Tutorial()) OnDuelStarted(*duel);
    });
    GameplayControllerPVP::OnEndGameRequestCall.Add(this, [this](GameplayController* match) {
        _diary.unfinished.clear();
        auto& duel = static_cast<GameplayControllerPVP&>(*match);
        const PVPGameInfo& info = *duel.PvpGameInfo();
        if (info.PlayerQuit && info.PlayerQuitReason == PlayerQuitReason::Surrendered && !_hasSurrendered)
            Complain("A duel was surrendered, and not by its player");
        if (auto* books = duel.Get<DuelBooks>())
            _justDecided = {.duel = books->StartTimeEpoch(),
                            .result = int(duel.PvpGameInfo()->LocalPlayerMatchResult)};
    });
    GameplayControllerPVP::onRematch.Add(this, [this] { _lastAgreedRematch = Time::SinceStart(); });
    GameplayControllerPVP::onSurrender.Add(this, [this] { _hasSurrendered = true; });
    GameplayController::onGameEnded.Add(this, [this](GameplayController* match) {
        _duelsToCompare += !match->IsMission();
        ++_diary.counts[match->IsMission()               ? "ended missions"
                        : GameplayController::Tutorial() ? "ended first duels"
                                                         : "ended duels"];
    });
    UIPopupGroup::onPopupOpened.Add(this, [this](const Type&) {
        auto win = std::dynamic_pointer_cast<UIMissionCompletePopupDM>(UIPopupGroup::CurrentPopupDM());
        if (win && win->BetterScore) NoteResult({.level = win->LevelId, .result = win->Stars});
    });
}

double Witness::Played() const { return _playedBefore + Time::SinceStart(); }

void Witness::Tell(const std::string& deed, const std::string& detail) {
    ++_diary.counts[deed];
    std::string line = Concat(int64_t(Played() * 1000), " ms, ", Sight::Screen(), ": ", deed, " ", detail);
    _diary.trace = int(std::hash<std::string>{}(Concat(_diary.trace, line)) >> 33);
    if (_plan.tellsAll) std::printf("%s%s\n", _name.c_str(), line.c_str());
    if (_lastDeeds.size() == toldDeeds) _lastDeeds.pop_front();
    _lastDeeds.push_back(std::move(line));
}

void Witness::NoteCall(const std::string& call, const std::string& id) {
    ++_diary.calls[call];
    if (HasAny(call, purchases)) _purchases.insert(id);
}

void Witness::NoteResult(ShownResult result) {
    UserProfile* player = UserProfile::Current();
    if (!player || (result.duel == 0 && result.level.empty())) return;
    result.account = player->PlayFabId;
    _diary.results.push_back(std::move(result));
}

void Witness::OnDuelStarted(const GameplayControllerPVP& duel) {
    _hasSurrendered = false;
    const auto* books = duel.Get<DuelBooks>();
    if (UserProfile::Current() && books && books->StartTimeEpoch() != 0)
        _diary.unfinished = {{.account = UserProfile::Current()->PlayFabId,
                              .duel = books->StartTimeEpoch(),
                              .result = int(MatchResult::Lose)}};
}

int64_t Witness::PresentDuel() const {
    return _diary.unfinished.empty() || !Sight::Match() ? 0 : _diary.unfinished[0].duel;
}

void Witness::Complain(const std::string& fault) {
    auto isKnown = [&](const std::string& known) { return known.ends_with(fault); };
    if (std::ranges::any_of(_diary.faults, isKnown)) return;
    for (const std::string& deed : _lastDeeds)
        std::printf("  before it: %s%s\n", _name.c_str(), deed.c_str());
    _diary.faults.push_back(Concat(_name, "at ", int(Played()), " s, ", Sight::Screen(), ": ", fault));
}

void Witness::OnLogLine(const LogLine& line) {
    if (_plan.tellsAll) std::printf("%s    %s\n", _name.c_str(), line.text.substr(0, 300).c_str());
    if (line.level != LogLevel::Error || HasAny(line.text, ordinaryErrors) || IsRightNow(line.text)) return;
    const bool lacksStatus = line.text.ends_with("Response ERROR");  // a refusal would have one
    if (IsTroubled() && (lacksStatus || HasAny(line.text, errorsOfTrouble))) return;
    Complain(Concat(IsTroubled() ? "(bad line) " : "", line.text));
}

void Witness::NoteTrouble() {
    _lastFree = _lastMove = Time::SinceStart();
    _lastTrouble = std::max(_lastTrouble, _lastFree);
    _areBooksKnown = false;
}

// The server drops lines that are silent for long.
void Witness::NoteAbsence(double seconds) {
    _playedBefore -= seconds;
    _lastFree += seconds;
    _lastMove += seconds;
    if (seconds < harmlessAbsence) return;
    if (seconds >= longAbsence) _lastLongAbsence = Time::SinceStart() + seconds;
    _lastTrouble = Time::SinceStart() + seconds;
    _areBooksKnown = false;
}

void Witness::NoteNewClock() {
    const double now = Time::SinceStart();
    _playedBefore += now;
    for (double* time : {&_lastTrouble, &_lastLongAbsence, &_lastAgreedRematch, &_lastFree, &_lastMove,
                         &_startUpBegan, &_noticeBegan, &_lastTeller})
        *time -= now;
}

void Witness::NoteStuck(const std::string& fault) {
    Complain(fault);
    _diary.isStuck = true;
}

bool Witness::IsTroubled() const { return Time::SinceStart() - _lastTrouble < aftermath; }

void Witness::Look() {
    const double now = Time::SinceStart();
    if (_justDecided) NoteResult(*std::exchange(_justDecided, {}));
    CheckUntold();
    const bool hasStarted = GlobalManager::GameInitialized.IsInited() && !GameStateManager::IsReloading();
    if (_hasStarted && !hasStarted) _startUpBegan = now;
    if (!std::exchange(_hasStarted, hasStarted) && hasStarted) OnStarted();

    if (hasStarted && !Sight::IsInMatchScene() && !Sight::IsBlocked() && !_diary.unfinished.empty()) {
        _diary.unfinished.clear();
        Complain("A duel has ended without a result, and its player is elsewhere");
    }
    if (!Sight::IsBlocked() || UIPopupGroup::IsPopupOpen(*FindType("UILostConnectionPopupDM")))
        _lastFree = now;
    if (auto popup = UIPopupGroup::CurrentPopupDM())
        _diary.mayChangeAccount |= HasAny(std::string(NameOf(*TypeOfObject(*popup))), popupsOfAccounts);
    // The first screen asks who plays as long as nobody has chosen.
    if (hasStarted && !LoginManager::UseFacebookToLogin() && !LoginManager::UseGuestToLogin())
        _diary.mayChangeAccount = true;
    // The program has ended between his login to the network and the game's: one tap now brings that account.
    if (hasStarted && !LoginManager::UseFacebookToLogin() && SocialNetwork::instance->IsLoggedIn())
        _diary.mayChangeAccount = true;
    if (now - _lastFree > longestBlock) throw std::runtime_error("The screen stays blocked");

    GameplayController* match = Sight::Match();
    std::string state = match ? Concat(match->CurrentTurn(), " ", match->CurrentStateIndex()) : "";
    const bool mayWait = !match || UIPopupGroup::IsPopupOpen() || GameplayController::Tutorial() ||
                         (match->IsMission() && Sight::CanShoot());
    if (std::exchange(_matchState, state) != state || mayWait) _lastMove = now;
    if (now - _lastMove > longestState) throw std::runtime_error("The match stands still");
}

// What the server has booked stays noted until a match, a popup or a notice that could be read has told it.
void Witness::CheckUntold() {
    const double now = Time::SinceStart();
    if (Sight::IsInMatchScene() || UIPopupGroup::IsPopupOpen()) _lastTeller = now;
    const bool mayBeTold = now - _lastTeller < longestDeed || now - _noticeBegan >= shortestNotice;
    if (!FloatingTextController::IsShown()) _noticeBegan = now;

    std::vector<std::string>& known =
        _diary.untold[Concat(BackendClient::ServerKey(), " ", BackendClient::AccountId())];
    std::vector<std::string> all;
    for (const Untold& notice : notes.Read()) all.push_back(notice.Id);
    std::ranges::sort(all);
    std::vector<std::string> gone, added;
    std::ranges::set_difference(known, all, std::back_inserter(gone));
    std::ranges::set_difference(all, known, std::back_inserter(added));
    known = all;
    if (!gone.empty() && !mayBeTold) Complain(Concat("Nobody has told what was booked: ", gone[0]));
    for (const std::string& id : added)
        if (std::ranges::count(_diary.told, id)) Complain(Concat("What was told is to be told again: ", id));
    // Two chests may bring the same, and each mission costs a life, but a message is answered once.
    std::ranges::copy_if(gone, std::back_inserter(_diary.told), [](const std::string& id) {
        return id.size() == lettersOfMessageId && id[0] != '{';
    });
    _diary.counts["notices told"] += int(gone.size());
}

void Witness::OnStarted() {
    _areBooksKnown = _lastTrouble <= _startUpBegan;
    _duelsToCompare = 0;
    for (ShownResult& duel : std::exchange(_diary.unfinished, {})) {
        ++_diary.counts["duels left"];
        _diary.results.push_back(std::move(duel));
    }
    _hasJustStarted = true;
    const std::string& account = UserProfile::Current()->PlayFabId;
    if (!_diary.account.empty() && _diary.account != account && !_diary.mayChangeAccount)
        Complain(Concat("The account was ", _diary.account, " and is ", account));
    _diary.account = account;
    _diary.mayChangeAccount = false;
    Diary::Notes found = Belongings();
    for (const auto& [what, asLeft] : std::exchange(_diary.belongings, {}))
        if (found.contains(what) && found[what] != asLeft)
            Complain(Concat("After the program's end, ", what, " is ", found[what], " and was ", asLeft));
}

// A mission may have been won better since.
bool Witness::IsBooked(Account& account, const ShownResult& shown) const {
    if (!shown.level.empty()) {
        auto progress = account.Record<Campaign::Progress>(PlayerDataType::PVEProgressStatus);
        return progress && (*progress)[shown.level].StarAmount >= shown.result;
    }
    auto duel = BookedDuel(account, shown.duel);
    return duel && (shown.result == int(duel->MatchResult) || _diary.HasClosedArenaDuring(*duel));
}

// What a bad line has held up comes with a later login.
void Witness::CheckResults(TestServer& server) {
    if (!std::exchange(_hasJustStarted, false) || !_areBooksKnown) return;
    auto isOwn = [&](const ShownResult& shown) { return shown.account == _diary.account; };
    server.WithAccount(_diary.account, [&](Account& account) {
        for (const ShownResult& shown : _diary.results) {
            if (!isOwn(shown)) continue;
            ++_diary.counts["results checked"];
            if (!IsBooked(account, shown))
                Complain(Concat("A result was shown and is not booked: ", ToJson(shown)));
        }
    });
    std::erase_if(_diary.results, isOwn);
}

bool Witness::AreBooksAtRest() const {
    return _areBooksKnown && _hasStarted && UserProfile::Current() && BackendClient::PendingCount() == 0 &&
           !Sight::IsBlocked() && Time::SinceStart() - _lastAgreedRematch > timeToPay;
}

bool Witness::CompareBooks(TestServer& server) {
    if (!AreBooksAtRest() || !Sight::IsOnMainPage()) return false;
    ++_diary.counts["books compared"];
    _diary.counts["duels compared"] += std::exchange(_duelsToCompare, 0);
    server.WithAccount(UserProfile::Current()->PlayFabId, [&](const Account& account) {
        for (const std::string& fault : Statement::Compare(Statement::OfGame(), Statement::OfServer(account)))
            Complain(fault);
    });
    return true;
}

// The device's switches are there at any moment, the rest when no call is under way.
Diary::Notes Witness::Belongings() const {
    UserProfile* player = UserProfile::Current();
    if (!_hasStarted || !player || Sight::IsBlocked()) return {};
    if (UserProfile::FacebookLinked != LoginManager::UseFacebookToLogin()) return {};  // he changes accounts
    Diary::Notes notes = {{"the sound", ToText(SoundManager::Instance()->Sound())},
                          {"the music", ToText(SoundManager::Instance()->Music())}};
    if (!AreBooksAtRest()) return notes;
    notes.insert({{"the name", player->DisplayName()},
                  {"the avatar", player->Settings->SelectedAvatar()},
                  {"the first duel", ToText(player->Settings->PVPTutorialEnded())},
                  {"the bucks", ToText(player->Inventory->HardCurrency())},
                  {"the stars", ToText(player->Statistics->MissionStars())}});
    if (GameStateManager::CurrentType() != GameStateType::MainMenu) return notes;
    notes.insert({{"the coins", ToText(player->Inventory->SoftCurrency())},
                  {"the trophies", ToText(player->Statistics->Trophies())}});
    auto count = [&](const auto& items) {
        for (BaseItem* item : items) notes[item->ItemId()] = ToText(item->Count());
    };
    count(player->BaseItemSet->Avatars);
    count(player->BaseItemSet->Balls);
    count(player->BaseItemSet->PowerUps);
    count(player->BaseItemSet->Boosters);
    return notes;
}

void Witness::CloseDiary(bool isInASave) {
    if (_hasStarted) _diary.belongings = Belongings();
    isInASave ? _diary.untold.clear() : CheckUntold();  // it may be theirs
    if (isInASave)                                      // or that of a switch
        for (const char* what : {"the sound", "the music"}) _diary.belongings.erase(what);
    // It may be the one that keeps a mission's win, which he has not been shown yet.
    if (isInASave && GameStateManager::CurrentType() == GameStateType::GamePVE && Sight::IsAtResults() &&
        !UIPopupGroup::IsPopupOpen())
        for (const char* what : {"the bucks", "the stars"}) _diary.belongings.erase(what);
    // The server may have booked its end just now, and then the next start notes it.
    std::erase_if(_diary.belongings,
                  [](const auto& note) { return note.first == "the first duel" && note.second == "0"; });
    _diary.played = Played();
    _diary.clock = DateTime::UtcNow().Ticks();
}
