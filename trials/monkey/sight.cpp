/*
 * Reads the state of the running game from its scenes, popups and controllers, and keeps nothing
 * between calls. Buttons are gathered from the object trees of the scenes, ranked by their paths,
 * and then tested with the event system's own search for what lies under a point. The questions
 * about a match start from the controller in a match scene, so they answer no when there is none.
 */
#include "trials/monkey/sight.h"
#include <algorithm>
#include "backend/backend_client.h"
#include "core/game_state_manager.h"
#include "engine/app/input.h"
#include "engine/scenes/scene.h"
#include "engine/ui/canvas.h"
#include "engine/ui/event_system.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text.h"
#include "match/aiming/shoot_handler.h"
#include "match/gameplay_controller.h"
#include "match/player_controller.h"
#include "pvp/gameplay_controller_pvp.h"
#include "testing/game_driver.h"
#include "ui/framework/loading_throbber.h"
#include "ui/framework/ui_popup.h"

namespace {
constexpr int namesOfAButton = 4;

// Climbs from the element and puts each parent's name in front, four names at most. A button five
// levels deep loses its root's name, as in "/Page/Content/Bar/Settings", so buttons in different
// places may share a path.
std::string ShortPath(const Object* element) {
    std::string path;
    for (int names = 0; element && names < namesOfAButton; ++names, element = element->Parent())
        path = Concat("/", element->name, path);
    return path;
}

std::string ViewOfButton(Object* button) {
    auto* window = button->FindInParents<VIDaz::UIWindow>();
    return window ? Concat(NameOf(*TypeOfObject(*window))) : "";
}

// The canvas and its camera are required here because ButtonAt uses the root canvas without a
// check.
bool TakesTaps(Behaviour* behaviour) {
    RectTransform* rect = behaviour->object->Rect();
    return rect && behaviour->IsActiveAndEnabled() && dynamic_cast<IPointerDownHandler*>(behaviour) &&
           rect->RootCanvas() && rect->RootCanvas()->GetCamera();
}

bool IsOnScreen(Vector2 place) {
    return place.x >= 0 && place.y >= 0 && place.x < float(Input::ScreenWidth()) &&
           place.y < float(Input::ScreenHeight());
}

void FindButtons(Object* object, std::vector<Object*>& buttons) {
    // An inactive object hides its whole subtree, so its children are not visited.
    if (!object->IsActive()) return;
    if (std::ranges::any_of(object->Behaviours(), TakesTaps)) buttons.push_back(object);
    for (Object* child : object->Children()) FindButtons(child, buttons);
}
}  // namespace

std::optional<Sight::Button> Sight::BestButton(const std::function<double(const std::string&)>& rank) {
    std::vector<Object*> buttons;
    for (Scene* scene : Scenes::All())
        for (Object* root : scene->Roots()) FindButtons(root, buttons);

    // A multimap keeps buttons of equal rank, in the order in which they were found. The rank is
    // asked once for each button on the screen, but the search under its middle runs only from the
    // lowest rank up to the first success. A button whose middle is covered by something else
    // yields another object, or none, and is passed over.
    std::multimap<double, Object*> ranked;
    for (Object* button : buttons)
        if (IsOnScreen(GameDriver::PlaceOf(button))) ranked.emplace(rank(ShortPath(button)), button);
    for (auto [_, button] : ranked)
        if (auto found = ButtonAt(GameDriver::PlaceOf(button)); found && found->object == button)
            return found;
    return {};
}

std::optional<Sight::Button> Sight::ButtonAt(Vector2 place) {
    const std::vector<Ref<Object>> under = EventSystem::ElementsUnder(place);
    // Only the first element under the place counts. If it leads to no handler, the answer is
    // empty, even when a button lies behind it.
    Object* button = under.empty() ? nullptr : EventSystem::FindHandler<IPointerDownHandler>(under[0]);
    if (!button) return {};
    RectTransform* rect = button->Rect();
    const Text* text = button->FindInChildren<Text>();
    // The scale factor turns canvas units into pixels: 100 by 50 at a factor of 1.5 becomes 150 by
    // 75.
    return Button{.name = ShortPath(button),
                  .view = ViewOfButton(button),
                  .place = GameDriver::PlaceOf(button),
                  .size = Vector2(rect->Width(), rect->Height()) * rect->RootCanvas()->ScaleFactor(),
                  .text = text ? text->GetText() : "",
                  .object = button};
}

GameplayController* Sight::AnyMatch() {
    for (const char* name : {"GameplayPVP", "GameplayPVE"})
        if (Scene* scene = Scenes::Find(name))
            for (Object* root : scene->Roots())
                if (auto* match = root->Get<GameplayController>()) return match;
    return nullptr;
}

GameplayController* Sight::Match() {
    GameplayController* match = AnyMatch();
    // A match without a current state doesn't count as running, which lets Screen use that state
    // unchecked.
    return match && !match->HasEnded() && match->CurrentState() ? match : nullptr;
}

bool Sight::IsInMatchScene() { return AnyMatch(); }

bool Sight::IsAtResults() {
    GameplayController* match = AnyMatch();
    return match && match->HasEnded();
}

bool Sight::IsVersus() {
    auto* duel = dynamic_cast<GameplayControllerPVP*>(AnyMatch());
    return duel && duel->PvpGameInfo() && !duel->IsRunning() && !duel->HasEnded();
}

bool Sight::CanShoot() {
    PlayerController* player = Match() ? Match()->LocalPlayerController() : nullptr;
    return player && player->HasTurn() && player->shootHandler->IsEnabled() &&
           player->shootHandler->Status() == ShootState::CanShoot && !UIPopupGroup::IsPopupOpen();
}

bool Sight::IsSkillAtWork() {
    // This asks for the player whose turn it is, so an opponent's skill counts too, while CanShoot
    // looks at the local player alone.
    PlayerController* player = Match() ? Match()->CurrentPlayer() : nullptr;
    return player && player->shootHandler->Status() == ShootState::WaitForSkillEnd;
}

bool Sight::IsOnMainPage() {
    // The state alone is not enough: both buttons must also take a tap.
    return GameStateManager::CurrentType() == GameStateType::MainMenu && !UIPopupGroup::IsPopupOpen() &&
           GameDriver::CanTap("Content/Duel") && GameDriver::CanTap("Bar/Settings");
}

bool Sight::IsAtRest() { return IsOnMainPage() && BackendClient::PendingCount() == 0; }

bool Sight::IsBlocked() {
    return GlobalLoadingThrobber::IsShown() || GameStateManager::IsChanging() ||
           GameStateManager::IsReloading();
}

std::string Sight::Screen() {
    // The names are picked by the number of the state, so their order must follow GameStateType,
    // and a new state needs a name here. A settings popup over the menu gives "menu under
    // UISettingsPopupDM".
    constexpr const char* states[] = {"nothing", "start", "menu", "duel", "mission"};
    std::string screen = states[int(GameStateManager::CurrentType())];
    if (GameplayController* match = Match())
        screen += Concat(" ", NameOf(*TypeOfObject(*match->CurrentState())));
    if (auto popup = UIPopupGroup::CurrentPopupDM())
        screen += Concat(" under ", NameOf(*TypeOfObject(*popup)));
    return screen;
}
