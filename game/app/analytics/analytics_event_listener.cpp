/*
 * Subscribes in Awake to events of matches, profile, shop, tutorial and menus, and answers them
 * with calls of AnalyticsManager. The handlers read the objects that an event brings, so it must
 * be raised while these still hold the state to be logged. Duels are logged at their start and
 * end, missions once their boosters are chosen and at their end. State is kept only between
 * tutorial steps: the time of the last one.
 */
#include "app/analytics/analytics_event_listener.h"
#include "base/json.h"
#include "base/register.h"
#include "match/player_controller.h"
#include "profile/chests/chest_slots_system.h"
#include "profile/items/item_kinds.h"
#include "profile/shop/transaction.h"
#include "profile/tutorial_controller.h"
#include "profile/user_profile.h"
#include "profile/user_profile_inventory.h"
#include "pve/gameplay_controller_pve.h"
#include "pve/pve_data.h"
#include "pvp/duel_books.h"
#include "pvp/gameplay_controller_pvp.h"
#include "services/analytics/analytics_manager.h"
#include "services/analytics/analytics_names.h"
#include "ui/framework/ui_menu.h"
#include "ui/framework/ui_tivane_menu.h"

using AnalyticsNames::Of;

namespace {
using Resource = AnalyticsResourceType;
using Property = AnalyticsUserProperty;

// Makes the handler for one currency. Resource and property are captured by value, because the
// handler outlives this call. A change from 100 to 80 is logged as a balance of 80 with a
// difference of -20, and the user property then holds the new balance.
auto OnCurrencyChanged(Resource resource, Property property) {
    return [=](int before, int now) {
        AnalyticsManager::LogResourceChange(resource, now, now - before);
        AnalyticsManager::LogUserProperty(property, ToText(now));
    };
}

void OnItemCountChanged(BaseItem* item, int before, int now) {
    // Items of other classes are not logged. The item's id goes along, since one resource covers
    // many items: from 3 to 5 pieces of one ball logs 5 and a difference of 2 under that ball's
    // id.
    constexpr std::pair<ItemClass, Resource> reported[] = {{ItemClass::Ball, Resource::Ball},
                                                           {ItemClass::Avatar, Resource::Avatar},
                                                           {ItemClass::PowerUp, Resource::PowerUp}};
    for (auto [itemClass, resource] : reported)
        if (item->ItemClass() == itemClass)
            AnalyticsManager::LogResourceChange(resource, now, now - before, item->ItemId());
}

void OnAvatarUpgraded(AvatarItem* avatar, int upgradeCost) {
    const int level = avatar->Level + 1;  // it is about to rise
    // An avatar at level 3 is logged with level 4, here and in the user property below, so that
    // the two agree. The cost is always given as soft currency.
    AnalyticsManager::LogAvatarUpgrade(avatar->AvatarId(), level, upgradeCost,
                                       AnalyticsCurrencyType::SoftCurrency);
    AnalyticsManager::LogUserProperty(Property::AvatarLevel, ToText(level));
}

// Tells items and chests apart by the transaction's class. One of another class is passed over
// silently, while a missing transaction, item or chest is reported as an error and leaves no
// purchase in the records.
void OnTransactionSuccess(Transaction* transaction) {
    auto complain = [](const char* what) {
        LogError("[AnalyticsEventListener] OnTransactionSuccess: ", what, " is null!");
    };
    if (!transaction) return complain("transaction");
    if (auto* purchase = dynamic_cast<BaseItemTransaction*>(transaction)) {
        const auto& item = purchase->Item;
        if (!item) return complain("item");
        AnalyticsManager::LogBuyItem(item->DisplayName(), float(item->Price()), item->Currency(),
                                     Of(item->ItemClass()));
    } else if (auto* chestPurchase = dynamic_cast<LootboxTransaction*>(transaction)) {
        const auto& chest = chestPurchase->Lootbox;
        if (!chest) return complain("lootbox");
        // Chests have no item class to name their category, so it is a fixed word, and the prefix
        // marks the id: a chest "gold" is logged as "Lootbox_gold".
        AnalyticsManager::LogBuyItem("Lootbox_" + chest->Id, float(chest->Price), chest->Currency, "Lootbox");
    }
}

void OnDuelStarted(const GameplayControllerPVP& duel) {
    // The game info and its arena are used without a check, so both must be set before the game is
    // announced as started.
    const PVPGameInfo& info = *duel.PvpGameInfo();
    AnalyticsManager::LogPVPBattleStart({.battleId = duel.GameId(),
                                         .scCost = info.Arena->EntryFee(),
                                         .enemyTrophies = info.RemotePlayer.Trophies,
                                         .userTrophies = info.LocalPlayer.Trophies,
                                         .rematch = duel.IsRematch(),
                                         .ballId = info.LocalPlayer.BallId,
                                         .avatarId = info.LocalPlayer.AvatarId,
                                         .avatarLevel = info.LocalPlayer.AvatarLevel,
                                         .arenaId = info.Arena->Id()});
}

std::optional<std::string> PowerUpOf(const PlayerController& player) {
    // An empty id means that no power-up was used. It becomes an absent value, so that a record
    // does not carry an empty name.
    return player.PowerUpUsedId.empty() ? std::nullopt : std::optional(player.PowerUpUsedId);
}

std::string BricksOf(const PlayerController& player) {
    // The counts by type are packed into one JSON text beside the total, so that the record needs
    // no field of its own for each brick type.
    AnalyticsParams bricks{{"Total", player.TotalBricksCreated}};
    for (auto [type, count] : player.BricksCreated()) bricks.Set(Of(type), count);
    return bricks.ToJson();
}

void OnDuelEnded(const GameplayControllerPVP& duel) {
    const PVPGameInfo& info = *duel.PvpGameInfo();
    const PlayerController& player = *duel.LocalPlayerController();
    const PlayerController& opponent = *duel.RemotePlayerController();
    // A reason counts only together with PlayerQuit, so whatever stands in PlayerQuitReason does
    // not mark a duel that was played to its end. As there is one reason, a duel is never logged
    // as both disconnected and surrendered.
    auto endedBy = [&](PlayerQuitReason reason) {
        return info.PlayerQuit && info.PlayerQuitReason == reason;
    };
    // The three damage numbers are read from the opponent's controller, while power-up, balls,
    // health and bricks come from the local player's. Whoever adds a field must choose the side
    // with care.
    AnalyticsManager::LogPVPBattleEnd({.battleId = duel.GameId(),
                                       .trophies = info.TrophiesChange,
                                       .prizeSC = info.Arena->Prize(),
                                       .matchResult = info.LocalPlayerMatchResult,
                                       .disconnected = endedBy(PlayerQuitReason::Disconnected),
                                       .surrendered = endedBy(PlayerQuitReason::Surrendered),
                                       .battleTime = duel.Duration(),
                                       .powerUpUsedId = PowerUpOf(player),
                                       .powerUpUsedCount = player.PowerUpUsedCount,
                                       .avatarId = info.LocalPlayer.AvatarId,
                                       .avatarLevel = info.LocalPlayer.AvatarLevel,
                                       .arenaId = info.Arena->Id(),
                                       .ballId = info.LocalPlayer.BallId,
                                       .ballCount = player.RemainingBalls(),
                                       .wavesCount = duel.CurrentWave(),
                                       .dmgBlocks = opponent.DmgByBrick,
                                       .dmgShooting = opponent.DmgByBullet,
                                       .dmgSkill = opponent.DmgBySkill,
                                       .isBot = info.BotGame,
                                       .healthLeft = player.Health(),
                                       .bricks = BricksOf(player)});
}

// Not before the player has chosen his boosters, which he does after the start of the game.
void OnMissionBegun(const GameplayControllerPVE& mission, const std::vector<Ref<SkillPVE>>& taken) {
    const PlayerProps& player = mission.CurrentPlayer()->PlayerProps();
    // There may be no profile; the mission is then still logged, with 0 lives.
    const UserProfile* profile = UserProfile::Current();
    std::vector<std::string> boosters;
    for (const auto& booster : taken) boosters.push_back(booster->Id());
    AnalyticsManager::LogPVEBattleStart({.battleId = mission.GameId(),
                                         .levelId = mission.Campaign()->SelectedLevel,
                                         .ballId = player.BallId,
                                         .avatarId = player.AvatarId,
                                         .avatarLevel = player.AvatarLevel,
                                         .boosters = std::move(boosters),
                                         .life = profile ? profile->Inventory->LifeCurrency() : 0});
}

// The new stars are stored only later, when the player claims them.
void OnMissionEnded(const GameplayControllerPVE& mission) {
    const PVEData& campaign = *mission.Campaign();
    const PlayerController& player = *mission.LocalPlayerController();
    const int level = campaign.SelectedLevel, stars = mission.Rank(), previous = campaign.StarsEarned(level);
    // A prize is logged only for stars beyond those already earned: 3 stars after 1 ask for
    // LevelReward(level, 3, 1), while 2 stars after 3 log a prize of 0.
    AnalyticsManager::LogPVEBattleEnd(
        {.battleId = mission.GameId(),
         .prizeSC = stars > previous ? campaign.LevelReward(level, stars, previous) : 0,
         .stars = stars,
         .score = mission.Score(),
         .win = mission.LocalPlayerWon,
         .powerUpUsedId = PowerUpOf(player),
         .powerUpUsedCount = player.PowerUpUsedCount,
         .battleTime = mission.Duration(),
         .totalShots = player.TotalShots,
         .shotsToMax = player.ShotsToMax});
}

void OnGameStarted(GameplayController* controller) {
    // Missions pass through here without a record, because OnMissionBegun writes theirs.
    if (auto* duel = dynamic_cast<GameplayControllerPVP*>(controller)) OnDuelStarted(*duel);
}

void OnGameEnded(GameplayController* controller) {
    // The class of the controller decides which record is written; a controller of neither class
    // leaves none.
    if (auto* duel = dynamic_cast<GameplayControllerPVP*>(controller)) OnDuelEnded(*duel);
    if (auto* mission = dynamic_cast<GameplayControllerPVE*>(controller)) OnMissionEnded(*mission);
}

void OnMenuChanged(const Type& dataModelType) {
    std::string screen = AnalyticsNames::OfScreen(NameOf(dataModelType));
    // An empty name keeps a screen out of the records, so a menu without a screen name is skipped
    // and not logged as blank.
    if (!screen.empty()) AnalyticsManager::LogScreen(std::move(screen));
}
}  // namespace

void AnalyticsEventListener::Awake() {
    ListenToBelongings();
    GameplayController::onGameStarted.Add(this, OnGameStarted);
    GameplayControllerPVE::onBegun.Add(this, OnMissionBegun);
    GameplayController::onGameEnded.Add(this, OnGameEnded);
    DuelBooks::onArenaUnlocked.Add(this, AnalyticsManager::LogArenaUnlock);
    // The lambda drops the event's second argument and reaches the member function, which needs
    // the time kept in this object.
    TutorialController::onTutorialStepCompleted.Add(
        this, [this](TutorialStep step, const auto&) { OnTutorialStepCompleted(step); });
    UITivaneMenuGroup::onMenuChanged.Add(this, OnMenuChanged);
    // These menus come as objects and not as types, so the type is looked up first. Without a menu
    // or a known type no screen is logged.
    UIMenuGroup::onMenuChanged.Add(this, [](UIMenuDM* menu, int) {
        if (const Type* type = menu ? TypeOfObject(*menu) : nullptr) OnMenuChanged(*type);
    });
}

void AnalyticsEventListener::ListenToBelongings() {
    using Inventory = UserProfileInventory;
    // The three currencies share one maker of handlers. Resource and property must name the same
    // currency, or its changes and its balance would be logged under different names.
    Inventory::onSoftCurrencyChanged.Add(this,
                                         OnCurrencyChanged(Resource::SoftCurrency, Property::SoftCurrency));
    Inventory::onHardCurrencyChanged.Add(this,
                                         OnCurrencyChanged(Resource::HardCurrency, Property::HardCurrency));
    Inventory::onLifeCurrencyChanged.Add(this,
                                         OnCurrencyChanged(Resource::LifeCurrency, Property::LifeCurrency));
    // The choice of an avatar changes no amount, so it sets a user property and logs no resource.
    Inventory::onAvatarSelected.Add(
        this, [](const std::string& id) { AnalyticsManager::LogUserProperty(Property::AvatarId, id); });
    BaseItem::onCountChanged.Add(this, OnItemCountChanged);
    AvatarItem::onAvatarUpgraded.Add(this, OnAvatarUpgraded);
    Transaction::OnTransactionSuccess.Add(this, OnTransactionSuccess);
    ChestSlotsSystem::onSlotChestClaimed.Add(this, [](const ChestSlotData& slot, bool isInstantOpen) {
        AnalyticsManager::LogClaimSlotChest(slot.ChestId, slot.Id, isInstantOpen);
    });
    // Each speed-up counts as one rewarded video; which slot it was is not logged.
    ChestSlotsSystem::onSlotChestSpeedUp.Add(this, [](const ChestSlotData&) {
        AnalyticsManager::LogRewardVideo(AnalyticsVideoContextType::SpeedUp);
    });
}

// The first step of a run lasts no time, also in a tutorial that is resumed.
void AnalyticsEventListener::OnTutorialStepCompleted(TutorialStep step) {
    // Read once, so that the end of this step is exactly the beginning of the next and no time is
    // lost between them.
    const DateTime now = DateTime::UtcNow();
    if (step == TutorialStep::tutorial_start) lastTutorialStepDateTime.reset();
    // Without an earlier step the time is measured from now and gives 0. Steps completed at
    // 10:00:00, 10:00:12 and 10:00:20 log 0, 12 and 8 seconds. Without the reset above, a
    // restarted tutorial would count the time since the last step of the earlier run.
    AnalyticsManager::LogTutorialStep(step, (now - lastTutorialStepDateTime.value_or(now)).TotalSeconds());
    lastTutorialStepDateTime = now;
}

REGISTER(AnalyticsEventListener);
