/*
 * Holds the player's three balances, owned items and selected avatar and ball in memory, and
 * announces changes through static events. The balances are set in the constructor; the items
 * follow when the catalogue reports that it is initialized, which is also when selections and
 * purchases begin to be heard. Upgrades and ball purchases ask the server and book their result
 * when it answers with status 0, while shop transactions arrive through OnItemBought and are
 * booked by Claim. Selections come in through OnItemSelected, which keeps one avatar and one ball
 * and writes their ids to the settings.
 */
#include "profile/user_profile_inventory.h"
#include "backend/requests/shop_requests.h"
#include "backend/untold.h"
#include "base/call_stack.h"
#include "core/store/prefs_keys.h"
#include "engine/app/prefs.h"
#include "profile/achievement_manager.h"
#include "profile/items/base_item_set.h"
#include "profile/screen_requests.h"
#include "profile/shop/shop_manager.h"
#include "profile/shop/transaction.h"
#include "profile/user_profile_settings.h"
#include "protocol/config/game_config.h"

namespace {
// The balance is replaced before the event goes out, so a listener that reads it back sees the new
// value. From 100 to 80 listeners get (100, 80); from 100 to 100 they hear nothing.
void SetBalance(int& balance, int value, const Event<int, int>& onChanged) {
    int old = std::exchange(balance, value);
    if (old != value) onChanged(old, value);
}

// Callbacks are optional and default to an empty function, which would throw if it were called.
void Answer(const std::function<void(bool)>& callback, bool booked) {
    if (callback) callback(booked);
}
}  // namespace

// The catalogue must not be null. The instances are just stored here, for their items can be
// looked up only when the catalogue is ready.
UserProfileInventory::UserProfileInventory(std::vector<ItemInstance> instances,
                                           const std::map<std::string, int>& balances, BaseItemSet* catalogue,
                                           std::shared_ptr<UserProfileSettings> settings)
    : _itemInstances(std::move(instances)), _baseItemSet(catalogue), _settings(std::move(settings)) {
    // A currency without an entry in the map counts as 0.
    auto balance = [&](const char* code) { return balances.contains(code) ? balances.at(code) : 0; };
    _softCurrency = balance(CurrencyCode::Coins);
    _hardCurrency = balance(CurrencyCode::Bucks);
    _lifeCurrency = balance(CurrencyCode::Lives);
    catalogue->onItemsInitialized.Add(this, &UserProfileInventory::OnItemsInitialized);
}

// The owned items must be filled in before the selections at the end, because the selected ball is
// looked up among them.
void UserProfileInventory::OnItemsInitialized(BaseItemSet* catalogue) {
    BaseItem::OnSelected.Add(this, &UserProfileInventory::OnItemSelected);
    Transaction::OnTransactionSuccess.Add(this, &UserProfileInventory::OnItemBought);
    // The instances come from _itemInstances itself, so they are passed with bought = false: with
    // true, AddItemToInventory would append to the vector while this loop walks it.
    for (const ItemInstance& instance : _itemInstances) {
        if (BaseItem* item = catalogue->Find(instance.ItemId))
            AddItemToInventory(*item, instance, false, true);
        else
            LogError("[UserProfileInventory] Owned item [", instance.ItemId,
                     "] does not exist in the catalog: ", CallStack());
    }
    _selectedAvatar = nullptr;  // who asked too early got one of the catalogue before
    // Both are called for their effect, which is to restore the stored choice; the results are not
    // needed.
    GetCurrentlySelectedAvatar();
    GetCurrentlySelectedBall();
}

// OnSelected and OnTransactionSuccess are static and outlive this object, so it has to leave them
// before it goes away.
void UserProfileInventory::Dispose() {
    if (_baseItemSet) _baseItemSet->onItemsInitialized.RemoveAll(this);
    BaseItem::OnSelected.RemoveAll(this);
    Transaction::OnTransactionSuccess.RemoveAll(this);
}

// ---- Balances

void UserProfileInventory::SetSoftCurrency(int coins) {
    SetBalance(_softCurrency, coins, onSoftCurrencyChanged);
}
void UserProfileInventory::SetHardCurrency(int bucks) {
    SetBalance(_hardCurrency, bucks, onHardCurrencyChanged);
}
void UserProfileInventory::SetLifeCurrency(int lives) {
    SetBalance(_lifeCurrency, lives, onLifeCurrencyChanged);
}

// Exactly the price is enough: 50 coins pay for 50. The amount has 64 bits so that a product such
// as count times price can be compared without overflow.
bool UserProfileInventory::HasEnoughCurrency(std::string_view code, int64_t amount) const {
    if (code == CurrencyCode::Coins) return _softCurrency >= amount;
    if (code == CurrencyCode::Bucks) return _hardCurrency >= amount;
    return code == CurrencyCode::Lives && _lifeCurrency >= amount;
}

bool UserProfileInventory::HasEnoughCurrency(const BaseItem& item) const {
    return HasEnoughCurrency(item.Currency(), item.Price());
}

// SubtractCurrency comes here too, with a negative amount: 100 coins and -30 set the balance to 70
// and raise one event with (100, 70).
void UserProfileInventory::AddCurrency(std::string_view code, int64_t amount) {
    if (code == CurrencyCode::Coins) SetSoftCurrency(AddClamped(_softCurrency, amount));
    if (code == CurrencyCode::Bucks) SetHardCurrency(AddClamped(_hardCurrency, amount));
    if (code == CurrencyCode::Lives) SetLifeCurrency(AddClamped(_lifeCurrency, amount));
}

// ---- Items

BaseItem* UserProfileInventory::GetOwnedItemByItemId(std::string_view id) const {
    // Gives the first match when an item stands in the list twice. The pointer does not own the
    // item; code that needs it after a removal or in a later answer holds it through Shared.
    auto at = std::ranges::find(_ownedItems, id, &BaseItem::ItemId);
    return at == _ownedItems.end() ? nullptr : at->get();
}

// Asks the avatars of the whole catalogue, not just the owned ones.
bool UserProfileInventory::IsAnyAvatarUpgradeable() const {
    return std::ranges::any_of(_baseItemSet->Avatars, &AvatarItem::IsUpgradeable);
}

// The item is in the list before it is told of its instance and before onItemAdded, so listeners
// can already find it by id. There is no check for duplicates: a second instance of the same item
// adds a second entry.
void UserProfileInventory::AddItemToInventory(BaseItem& item, const ItemInstance& instance, bool bought,
                                              bool initialized) {
    item.TryUnlockItem();
    _ownedItems.push_back(Shared(&item));
    item.OnAddedInstanceToInventory(instance, bought, initialized);
    if (bought) _itemInstances.push_back(instance);
    onItemAdded(&item);
}

// An id that the catalogue lacks is skipped and the rest is still granted. The refresh goes out
// once after the whole batch, also for an empty one.
void UserProfileInventory::AddChestRewardItems(const std::vector<ItemInstance>& instances) {
    for (const ItemInstance& instance : instances) {
        BaseItem* item = _baseItemSet->Find(instance.ItemId);
        if (!item) {
            LogWarning("Item ", instance.ItemId, " was granted, but is not in catalog");
            continue;
        }
        // Only the first tap on its tile takes the mark off again.
        if (auto* unlockable = dynamic_cast<IUnlockableItem*>(item); unlockable && !unlockable->Unlocked())
            unlockable->SetDisplayIndicator(true);
        // Must follow the check of Unlocked, for it calls TryUnlockItem, after which a new item
        // could no longer be told from one unlocked earlier.
        AddItemToInventory(*item, instance, false, false);
    }
    ScreenRequests::onRefreshOwnedItems();
}

// The currencies are booked before the items, so whoever redraws on the refresh that ends
// AddChestRewardItems already finds the new balances.
void UserProfileInventory::AddChestReward(const ChestReward& reward, const char* reason) {
    Untold::Note({reason, "", {reward}});
    AddCurrency(CurrencyCode::Coins, reward.SoftCurrency);
    AddCurrency(CurrencyCode::Bucks, reward.HardCurrency);
    AddChestRewardItems(reward.Items);
}

bool UserProfileInventory::TryUseItemFromInventory(std::string_view id, int uses) {
    if (BaseItem* item = GetOwnedItemByItemId(id)) return UseItem(*item, uses);
    LogInfo("Cant find item with ", id, " into player owned items.");
    return false;
}

bool UserProfileInventory::UseItem(BaseItem& item, int amount) {
    // Keeps the item alive to the end of the method, even when the list held its last owner; it is
    // still needed for the event after the erase.
    std::shared_ptr<BaseItem> kept = Shared(&item);
    auto* usable = dynamic_cast<IUsableItem*>(&item);
    // This and the two checks below come before Use, so a refusal leaves the item and the list as
    // they were.
    if (!std::ranges::count(_ownedItems, kept)) {
        LogInfo("User dont have ", item.DisplayName(), " into owned colection.");
        return false;
    }
    if (!usable) {
        LogInfo("Item with ", item.DisplayName(), " is not usable.");
        return false;
    }
    if (!usable->CanBeUsed(amount)) {
        LogInfo("Usages count is higher than ", item.DisplayName(),
                " usage. Make sure to use only that much that can");
        return false;
    }
    usable->Use(amount);
    // Count is read after Use. However many entries are erased, onItemRemoved is raised once.
    if (item.Count() <= 0 && std::erase(_ownedItems, kept) > 0) {  // also when it stands there twice
        if (kept == _selectedBall) {  // the default ball stands in for it, as after a restart
            // The id in the settings stays. GetCurrentlySelectedBall will not find it among the
            // owned items and so falls back to the default ball.
            _selectedBall->Deselect();
            _selectedBall = nullptr;
        }
        onItemRemoved(&item);
    }
    return true;
}

// ---- Selections

std::shared_ptr<AvatarItem> UserProfileInventory::GetCurrentlySelectedAvatar() {
    if (_selectedAvatar) return _selectedAvatar;
    std::string id = _settings->SelectedAvatar();
    // The id is looked up in the catalogue, not among the owned items. If it is not listed there,
    // the factory's own default avatar is taken.
    if (id.empty()) id = BaseItem::Factory::GameConfigs().DefaultAvatarId;
    const std::vector<AvatarItem*>& avatars = _baseItemSet->Avatars;
    auto listed = std::ranges::find(avatars, id, &BaseItem::ItemId);
    auto avatar = listed != avatars.end()
                      ? Shared(*listed)
                      : std::dynamic_pointer_cast<AvatarItem>(BaseItem::Factory::GetDefaultAvatar());
    if (!avatar) {
        LogInfo("Try to get avatar when item Facotry is not inidtalized.");
        return nullptr;
    }
    avatar->Select();
    // Stored here as well, because before OnItemsInitialized this object does not yet listen to
    // OnSelected, and Select alone would not fill the field.
    return _selectedAvatar = avatar;
}

std::shared_ptr<BallItem> UserProfileInventory::GetCurrentlySelectedBall() {
    if (_selectedBall) return _selectedBall;
    std::string id = _settings->SelectedBall();
    if (id.empty()) {
        auto first = std::ranges::find(_ownedItems, ItemClass::Ball, &BaseItem::ItemClass);
        // With no choice stored, the ball that was added first is taken. It is not selected, so
        // the settings stay without a choice.
        if (first != _ownedItems.end()) return _selectedBall = std::dynamic_pointer_cast<BallItem>(*first);
    } else if (auto* ball = dynamic_cast<BallItem*>(GetOwnedItemByItemId(id))) {
        ball->Select();
        return _selectedBall = Shared(ball);
    }
    // The default is not kept in _selectedBall, so the next call searches again and finds the
    // stored ball once it is owned again.
    return std::dynamic_pointer_cast<BallItem>(BaseItem::Factory::GetDefaultBall());
}

// Tries three balls in turn. In tier 2, a remembered ball of tier 3 is passed over and a selected
// ball of tier 1 is returned; were the selected one of tier 3 too, the default would be used.
std::shared_ptr<BallItem> UserProfileInventory::GetBallFor(int arenaTier) {
    const std::string lastThere = Prefs::GetString(Concat(PrefsKeys::SelectedBall, arenaTier));
    auto* ball = dynamic_cast<BallItem*>(GetOwnedItemByItemId(lastThere));
    if (ball && ball->Count() > 0 && ball->Tier() <= arenaTier) return Shared(ball);
    std::shared_ptr<BallItem> selected = GetCurrentlySelectedBall();
    if (selected->Tier() <= arenaTier) return selected;
    return std::dynamic_pointer_cast<BallItem>(BaseItem::Factory::GetDefaultBall());
}

void UserProfileInventory::OnItemSelected(BaseItem* item) {
    if (auto* ball = dynamic_cast<BallItem*>(item)) SelectBall(*ball);
    if (auto* avatar = dynamic_cast<AvatarItem*>(item)) SelectAvatar(*avatar);
}

void UserProfileInventory::SelectAvatar(AvatarItem& avatar) {
    // Selecting the same avatar again must not deselect it, hence the comparison of addresses.
    if (_selectedAvatar && _selectedAvatar.get() != &avatar) _selectedAvatar->Deselect();
    _selectedAvatar = Shared(&avatar);
    // Listeners run before the settings are written, so they should take the id from the event and
    // not from there.
    onAvatarSelected(avatar.ItemId());
    _settings->SetSelectedAvatar(avatar.ItemId());
}

void UserProfileInventory::SelectBall(BallItem& ball) {
    // The field is null after the last use of the selected ball, and then there is nothing to
    // deselect.
    if (_selectedBall && _selectedBall.get() != &ball) _selectedBall->Deselect();
    _selectedBall = Shared(&ball);
    onBallSelected(ball.ItemId());
    _settings->SetSelectedBall(ball.ItemId());
}

// ---- Buying

void UserProfileInventory::UpgradeAvatar(AvatarItem& avatar, std::function<void(bool)> callback) {
    // Ownership, level and coins are checked here first; each refusal answers at once and sends no
    // request.
    if (!GetOwnedItemByItemId(avatar.ItemId())) {
        LogInfo("Avatar cannout be upgrated cuz player doesnt own item with id: ", avatar.ItemId(), ".");
        return Answer(callback, false);
    }
    if (avatar.IsMaxed()) return Answer(callback, false);
    if (_softCurrency < avatar.UpgradeCost()) {
        LogInfo("Player does not have enough soft currency to upgade avatar");
        return Answer(callback, false);
    }
    auto request = std::make_shared<PlayFabUpgradeAvatarRequest>();
    request->ItemId = avatar.ItemId();
    // The captured shared pointer keeps the avatar alive until the answer comes.
    request->Call(this, [this, avatar = Shared(&avatar), callback](const auto& response) {
        if (!response || response->Status != 0) return Answer(callback, false);
        // The cost is read before Upgrade, so the coins taken are those for the step just made and
        // not for the one after it.
        SubtractCurrency(CurrencyCode::Coins, avatar->UpgradeCost());
        avatar->Upgrade();
        Answer(callback, true);
    });
}

void UserProfileInventory::BuyBalls(BallItem& ball, int count, std::function<void(bool)> callback) {
    // Widened before the multiplication: 50,000 balls at 50,000 make 2.5 billion, more than an int
    // holds.
    int64_t price = int64_t(count) * ball.Price();
    // Used both at once and in the answer, so it holds copies of the currency and price rather
    // than references to the arguments.
    auto refuse = [callback, currency = ball.Currency(), price] {
        Answer(callback, false);
        ShowWhatIsMissing(currency, int(price));
    };
    if (!HasEnoughCurrency(ball.Currency(), price)) return refuse();
    auto request = std::make_shared<PlayFabBuyBallsRequest>();
    request->BallId = ball.ItemId();
    request->Count = count;
    request->Call(this, [this, ball = Shared(&ball), count, price, callback, refuse](const auto& response) {
        if (!response) return Answer(callback, false);  // which is told already
        if (response->Status != 0) return refuse();
        // Books the price worked out when the request was made, whatever the ball costs by now.
        SubtractCurrency(ball->Currency(), price);
        AddBalls(*ball, count);
        AchievementManager::OnPurchase(ItemClass::Ball);
        Answer(callback, true);
    });
}

// Only what stands in the list is used up, and its last use took it out.
void UserProfileInventory::AddBalls(BallItem& ball, int count) {
    // The count is raised first, so listeners of onItemAdded see it. For a ball still in the list
    // this is all that happens.
    ball.IncreaseCount(count);
    if (!GetOwnedItemByItemId(ball.ItemId())) {
        // AddItemToInventory needs an ItemInstance, and there is none for a bought ball, so the
        // entry is made by hand.
        ball.Unlock();
        _ownedItems.push_back(Shared(&ball));
        ball.SetOwned(true);
        onItemAdded(&ball);
    }
}

// The kind of transaction decides where the price is read; both kinds are then booked by Claim.
void UserProfileInventory::OnItemBought(Transaction* transaction) {
    if (auto* item = dynamic_cast<BaseItemTransaction*>(transaction))
        ClaimItem(*item);
    else if (auto* chest = dynamic_cast<LootboxTransaction*>(transaction))
        ClaimLootbox(*chest);
    else
        LogInfo("Can't find matching transaction to purchase.");
}

void UserProfileInventory::ClaimItem(const BaseItemTransaction& purchase) {
    Claim(purchase, purchase.Item->Currency(), purchase.Item->Price());
}

void UserProfileInventory::ClaimLootbox(const LootboxTransaction& purchase) {
    Claim(purchase, purchase.Lootbox->Currency, purchase.Lootbox->Price);
}

void UserProfileInventory::Claim(const Transaction& purchase, const std::string& currency, int price) {
    // A price in lives takes nothing off here. A currency other than coins and bucks changes
    // nothing either, since AddCurrency ignores unknown codes.
    if (currency != CurrencyCode::Lives) SubtractCurrency(currency, price);
    AddChestRewardItems(purchase.BundledItems);
    for (const char* code : {CurrencyCode::Coins, CurrencyCode::Bucks, CurrencyCode::Lives})
        if (purchase.BundledVirtualCurrencies.contains(code))
            AddCurrency(code, purchase.BundledVirtualCurrencies.at(code));

    // A set, so each class counts once per purchase: three avatars and a ball make two calls.
    // Items that the catalogue lacks do not count.
    std::set<ItemClass> classes;
    for (const ItemInstance& instance : purchase.BundledItems)
        if (BaseItem* item = _baseItemSet->Find(instance.ItemId)) classes.insert(item->ItemClass());
    for (ItemClass itemClass : classes) AchievementManager::OnPurchase(itemClass);
}

void UserProfileInventory::UseBall(std::string_view ballId) {
    auto* ball = dynamic_cast<BallItem*>(_baseItemSet->Find(ballId));
    if (!ball) return LogError("There is no such ball in catalog!");
    if (ball->Count() <= 0) return LogError("No ball uses left, something is wrong");
    // Balls of tier 0 are not used up, though they too need a count above 0 to get this far.
    if (ball->Tier() != 0) ball->IncreaseCount(-1);
}
