#include "pvp/network_game_controller.h"
#include <algorithm>
#include "config/resources_manager.h"
#include "base/random.h"
#include "base/register.h"
#include "profile/items/base_item_set.h"
#include "profile/user_profile.h"

Event<std::shared_ptr<PVPGameInfo>> NetworkGameController::onSearchForGameCompleted;

bool NetworkGameController::IsOpponentMissing() const { return false; }

void NetworkGameController::Connect() {
    if (!_pvpGameInfo) {
        _pvpGameInfo = std::make_shared<PVPGameInfo>();
        _pvpGameInfo->Arena = _arenaSet->SelectedArena();
        RefreshProps();
        onSearchForGameStarted(_pvpGameInfo);
    }
    OnSearchingCompleted();
}

void NetworkGameController::RefreshProps() {
    PlayerProps& player = _pvpGameInfo->LocalPlayer;
    if (UserProfile* profile = UserProfile::Current()) return player.Refresh(*profile);
    if (!player.Name.empty()) return;
    player.Name = "You";  // nobody is logged in
    player.SetBall(*_items->Balls.front());
    player.SetAvatar(*_items->Avatars.front());
}

// Nobody else is there: the bot plays.
void NetworkGameController::OnSearchingCompleted() {
    _pvpGameInfo->BotGame = true;
    PlayerProps bot;
    bot.Trophies = std::max(0, _pvpGameInfo->LocalPlayer.Trophies + SharedRandom::Range(-10, 10));
    bot.SetBall(*_items->Balls.front());
    bot.PlayfabId = BOT_ID;
    bot.Name = ResourcesManager::LoadBotName();
    std::vector<AvatarItem*> avatars = _items->Avatars;
    std::erase_if(avatars,
                  [](AvatarItem* avatar) { return !avatar->IsEnabled() || !avatar->Stat().Droppable; });
    bot.SetAvatar(*avatars.at(size_t(SharedRandom::Range(0, int(avatars.size())))),
                  SharedRandom::Range(0, 5));
    _pvpGameInfo->RemotePlayer = bot;
    onSearchForGameCompleted(_pvpGameInfo);
}

REGISTER(NetworkGameController);
