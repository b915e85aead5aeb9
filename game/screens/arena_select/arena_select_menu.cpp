/*
 * Runs the menu in which a player picks an arena and a ball, either for an ordinary duel or to
 * challenge a friend. OnInit builds one card per visible arena, OnPrepare gives the cards fresh
 * data, and OnUpdateView shows progress and scrolls to a card. A page change selects the card and
 * loads the balls of its tier; a click then starts matchmaking or sends the challenge. The data
 * model's ChallengedPlayer decides between the two. A card's index in _arenas is also its page
 * number, so the order must not change.
 */
#include "screens/arena_select/arena_select_menu.h"
#include <algorithm>
#include "backend/requests/friend_requests.h"
#include "base/format.h"
#include "base/register.h"
#include "config/sprites_manager.h"
#include "core/game_state_manager.h"
#include "core/sound/sound_manager.h"
#include "engine/app/time.h"
#include "engine/draw/atlas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "match/gameplay_controller.h"
#include "profile/user_profile.h"
#include "profile/user_profile_data.h"
#include "profile/user_profile_statistics.h"
#include "pvp/duel_entry.h"
#include "pvp/network_manager.h"
#include "screens/arena_select/ui_arena_panel.h"
#include "screens/arena_select/ui_ball_select_panel.h"
#include "services/analytics/analytics_manager.h"
#include "social/engagement.h"
#include "social/friends_client.h"
#include "social/friends_manager.h"
#include "ui/framework/floating_text.h"
#include "ui/framework/ui_tivane_menu.h"
#include "ui/kit/lists.h"
#include "ui/localization/gui_text.h"
#include "ui/localization/sprite_strings.h"

namespace {
constexpr float scrollTime = 0.3f;  // seconds to the player's highest arena
}

void UIArenaSelectMenu::Awake() {
    UIFriendItem::onChallengeClick.Add(this, &UIArenaSelectMenu::OpenForChallenge);
}

void UIArenaSelectMenu::OnInit() {
    // The cards outlive a single opening, so a later call must not add them a second time.
    if (!_arenas.empty()) return;
    for (const ArenaPointer& arena : _arenaSet->Items) {
        if (!arena->IsVisible()) continue;
        Object* card = _arenaTemplate->Copy(_arenasRoot);
        // The number is taken before the card is added, so the first is 0. Hidden arenas are
        // skipped and leave no gap.
        card->name = Concat("Arena Panel(Clone) (", _arenas.size(), ")");  // the tutorial looks for the first
        _arenas.push_back({arena, card->Get<UIArenaPanel>()});
        _arenas.back().panel->Init(this);
        Atlas::Preload(SpritesManager::GetSprite(SpriteType::ArenaIcon, arena->Id()));
    }
    _ballSelectPanel->Init(this);
    _horizontalScrollSnap->onPageChanged.Add(this, &UIArenaSelectMenu::OnArenaChanged);
}

void UIArenaSelectMenu::OnPrepare() {
    _selectedArena = nullptr;
    // Cleared at each preparation, or the clicks would stay blocked after an earlier duel or
    // challenge.
    _isLeaving = false;
    for (const auto& [arena, panel] : _arenas) {
        auto card = std::make_shared<UIArenaPanelDM>();
        card->Arena = arena;
        // An arena without stored progress keeps the default Progress of the new card.
        if (ArenaProgress* progress = _userProfile->Data->FindArenaProgress(arena->Id()))
            card->Progress = *progress;
        card->OnClick = [this, id = arena->Id()] { OnArenaButtonClick(id); };
        panel->Prepare(card);
    }
    // Must come before front(), which is undefined on an empty vector.
    if (_arenas.empty()) return _ballSelectPanel->object->SetActive(false);  // the host has closed them all
    _ballSelectPanel->Initialize(_arenas.front().arena->Tier());
}

void UIArenaSelectMenu::OnUpdateView() {
    int trophies = _userProfile->Statistics->Trophies(), highest = 0;
    for (int index = 0; const Card& card : _arenas) {
        // The last match in list order wins: with cards at 0, 100 and 300 trophies, 150 gives
        // index 1. If none matches, it stays 0. This relies on the arenas being listed by rising
        // rating.
        if (card.arena->UnlockAtRating() <= trophies) highest = index;
        card.panel->UpdateView();
        ++index;
    }
    const UIFriendItem* challenged = DataModel()->ChallengedPlayer.get();
    _next->SetActive(!challenged);
    _challenged->object->SetActive(challenged);
    if (challenged) _challenged->SetText(GuiText("CHALLENGE_WHOM", Text::Escape(challenged->FirstName())));
    ShowNextArena(trophies);
    const int first = GameplayController::Tutorial() ? 0 : highest;  // the lesson's hint points at that card
    if (!_arenas.empty()) StartRoutine(ScrollToArena(first, scrollTime));
}

void UIArenaSelectMenu::ShowNextArena(int trophies) {
    // The panel decides what is locked, not the trophies, and the first locked card in list order
    // is the next goal.
    auto next = std::ranges::find_if(_arenas, [](const Card& card) { return card.panel->IsLocked(); });
    if (next == _arenas.end()) {
        _slider->fillAmount = 1;
        _nextArenaTMP->SetText(GuiText("PVP_ARENASELECT_NEXTARENA_MAX"));
        _progressToArenaTMP->SetText(Format("{0}{1:n0}", TMPSpriteStrings::Trophy, trophies));
        return;
    }
    int needed = next->arena->UnlockAtRating();
    // The test keeps the bar from passing its end, and a needed of 0 from being a divisor. The
    // casts matter: 150 of 300 gives 0.5, where whole numbers would give 0.
    _slider->fillAmount = trophies >= needed ? 1 : float(trophies) / float(needed);
    _nextArenaTMP->SetText(Format(GuiText("PVP_ARENASELECT_NEXTARENA_DESC"), next->panel->Title()));
    _progressToArenaTMP->SetText(Format("{0}{1:n0}/{2:n0}", TMPSpriteStrings::Trophy, trophies, needed));
}

Routine UIArenaSelectMenu::ScrollToArena(int index, float animationTime) {
    float start = float(_horizontalScrollSnap->Page());
    // Moves a little each frame: from page 0 to page 4, half the time puts the view at 2. A time
    // of 0 skips the loop, and with it the division.
    for (float time = 0; time < animationTime; time += Time::Delta()) {
        _horizontalScrollSnap->JumpTo(Lerp(start, float(index), time / animationTime));
        co_await NextFrame{};
    }
    // The loop ends before the fraction reaches 1, so this settles on the exact page. Only then is
    // the unlocking tried, with its card in view.
    _horizontalScrollSnap->GoTo(index);
    _arenas[size_t(index)].panel->TryAnimatingUnlocking(true);
}

void UIArenaSelectMenu::OnArenaChanged(int page) {
    if (!DataModel()) return;  // it wakes with its scene, long before it is opened
    const Card& card = _arenas.at(size_t(page));
    _selectedArena = card.panel;
    _ballSelectPanel->Initialize(card.arena->Tier());
}

void UIArenaSelectMenu::OnArenaButtonClick(const std::string& arenaId) {
    auto card = std::ranges::find(_arenas, arenaId, [](const Card& each) { return each.arena->Id(); });
    // The search result is tested here, before card is dereferenced below. _isLeaving stops a
    // second click from starting another duel or sending the challenge again.
    if (_isLeaving || Engagement::IsInDuel() || card == _arenas.end()) return;
    // The entry check runs only if the ball was taken. Both stand before the branch, so a
    // challenge must pass them too.
    if (!_ballSelectPanel->TakeBall() || !CheckDuelEntry(*_userProfile, *card->arena)) return;
    if (DataModel()->ChallengedPlayer) return OnChallengedPlayer(arenaId);

    _isLeaving = true;
    _arenaSet->SelectArena(arenaId);
    if (GameplayController::Tutorial()) onPlayInTutorial();
    GameStateManager::GoToState(GameStateType::GamePVP);
    SoundManager::Instance()->PlayLoop(SoundId::menu_matchmaking_loop);
}

void UIArenaSelectMenu::OpenForChallenge(std::shared_ptr<UIFriendItem> player) {
    // An open menu is closed first, so that it opens again with a data model that holds this
    // player.
    if (UIMenuGroup::IsOpen(DataModelType())) Close();
    UITivaneMenuGroup::SetVisible(false);
    UIMenuGroup::Open(std::make_shared<UIArenaSelectMenuDM>(std::move(player)));
}

bool UIArenaSelectMenu::LeaveChallenge() {
    // The data model is asked only once the menu is known to be open. False tells the caller that
    // there was no challenge to leave.
    if (!UIMenuGroup::IsOpen(DataModelType()) || !DataModel()->ChallengedPlayer) return false;
    Close();
    // Asked after Close, so the answer concerns the menu that is now on top.
    UITivaneMenuGroup::SetVisible(UIMenuGroup::IsTopMenuTivan());
    return true;
}

// The backend keeps it for a friend who is away.
void UIArenaSelectMenu::OnChallengedPlayer(const std::string& arenaId) {
    _isLeaving = true;
    // A copy of the pointer, since the name is still needed after LeaveChallenge has closed the
    // menu.
    std::shared_ptr<UIFriendItem> player = DataModel()->ChallengedPlayer;
    _arenaSet->SelectArena(arenaId);
    AnalyticsManager::LogChallengeFriend(player->PlayFabId);
    ZelmotChatFriendsClient* channel = NetworkManager::FriendsClient();
    // The live channel is tried first; the backend request goes out only if there is no channel or
    // it refuses.
    if (!channel || !channel->ChallangeFriend(player->PlayFabId, arenaId))
        std::make_shared<PlayFabChallengeRequest>(player->PlayFabId, _userProfile->DisplayName(), arenaId)
            ->Call();
    // Blocks another challenge to this player before the timeout is started.
    player->SetCanChallenge(false);
    FriendsManager::Instance()->FireChallengeTimeout(player.get());

    LeaveChallenge();
    FloatingTextController::Show(GuiText("CHALLENGE_SENT", Text::Escape(player->FirstName())));
}

REGISTER(UIArenaSelectMenuDM);
REGISTER(UIArenaSelectMenu);
