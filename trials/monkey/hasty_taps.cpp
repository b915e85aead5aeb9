#include "trials/monkey/hasty_taps.h"
#include "profile/items/base_item_set.h"
#include "profile/user_profile.h"
#include "profile/user_profile_data.h"
#include "profile/user_profile_inventory.h"
#include "pvp/gameplay_controller_pvp.h"
#include "pvp/network_game_controller.h"
#include "trials/monkey/witness.h"

namespace {
bool HasPrice(const Sight::Button& button) { return button.text.find("<sprite") != std::string::npos; }

// The same button is something new once it wants money: it may have used up the last one of a kind.
bool IsNew(const Sight::Button& button, const Sight::Button& last) {
    return button.object != last.object || (HasPrice(button) && !HasPrice(last));
}
}  // namespace

void HastyTaps::Note(Vector2 place) {
    const std::optional<Sight::Button> last = std::exchange(_button, Sight::ButtonAt(place));
    if (!last || !_button || !IsNew(*_button, *last)) return;
    if (_way.empty()) _way = Concat(last->name, " (", last->text, ")");
    _way += Concat(" > ", _button->name, " (", _button->text, ")");
    // What is still under way may be what an earlier tap was meant for, or what he has done elsewhere.
    if (!_before && _witness.AreBooksAtRest()) _before = Look();
}

// Each entry can only fall by something that he has done.
HastyTaps::Belongings HastyTaps::Look() {
    const UserProfile& player = *UserProfile::Current();
    Diary::Counts counts = {{"coins", player.Inventory->SoftCurrency()},
                            {"bucks", player.Inventory->HardCurrency()},
                            {"lives", player.Inventory->LifeCurrency()},
                            {"the account " + player.PlayFabId, 1}};
    for (const auto& item : player.BaseItemSet->Items) counts[item->ItemId()] = item->BaseItem::Count();
    if (player.Data->DailyQuest)
        for (const DailySubquest& task : player.Data->DailyQuest->Subquests)
            counts["the task " + task.Id] = 1;
    for (const ShortUserInfo& friendly : player.Data->FriendInvitesReceived)
        counts["the invitation of " + friendly.Id] = 1;

    auto* duel = dynamic_cast<GameplayControllerPVP*>(Sight::AnyMatch());
    const PVPGameInfo* info = duel ? duel->PvpGameInfo() : nullptr;
    const bool hasGivenUp =
        info && info->PlayerQuit && info->PlayerQuitReason == PlayerQuitReason::Surrendered;
    const Stage stage = !Sight::IsInMatchScene() ? Stage::Menu
                        : hasGivenUp             ? Stage::Surrender
                        : Sight::IsAtResults()   ? Stage::Results
                        : Sight::Match()         ? Stage::Match
                                                 : Stage::Search;
    return {counts, stage};
}

std::string HastyTaps::Cost() const {
    if (!_before || !UserProfile::Current()) return "";
    const Belongings now = Look();
    std::string cost;
    for (const auto& [what, count] : _before->counts) {
        const auto left = now.counts.find(what);
        if (left == now.counts.end() || left->second < count) cost += Concat(" ", what, ",");
    }
    const bool wasAtRest = _before->stage == Stage::Menu || _before->stage == Stage::Results;
    // A friend whom he has challenged may come at any time.
    const bool isInMatch = now.stage == Stage::Search || now.stage == Stage::Match;
    if (wasAtRest && isInMatch && !NetworkGameController::IsChallengeMatch()) cost += " a match has begun,";
    if (_before->stage == Stage::Match && (now.stage == Stage::Menu || now.stage == Stage::Surrender))
        cost += " his match,";
    return cost;
}
