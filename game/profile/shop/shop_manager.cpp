/*
 * Starts the shop's data and tells the player how a purchase ended. PurchaseListener hears the
 * static events of every transaction, so screens needn't report results themselves. It reads the
 * item or chest from the transaction, which still has it during the event and lets go of it
 * afterwards.
 */
#include "profile/shop/shop_manager.h"
#include "backend/untold.h"
#include "base/register.h"
#include "profile/items/base_item_set.h"
#include "profile/items/bundle_item.h"
#include "profile/screen_requests.h"
#include "profile/shop/shop_data.h"
#include "protocol/player/currency.h"
#include "ui/framework/notice.h"

namespace {
constexpr Color green{0.53f, 0.9f, 0.3f, 1};

// A chest, or a pack with more than money in it.
bool OpensAsChest(Transaction* transaction) {
    auto* bought = dynamic_cast<BaseItemTransaction*>(transaction);
    // A transaction that isn't for an item opens as a chest if the cast succeeds, the pointer
    // serving as the bool.
    if (!bought) return dynamic_cast<LootboxTransaction*>(transaction);
    // The bundle's own entry was taken out of BundledItems before the event, so a pack of money
    // alone counts as empty here.
    return dynamic_cast<BundleItem*>(bought->Item.get()) && !bought->BundledItems.empty();
}
}  // namespace

void ShowWhatIsMissing(const std::string& currency, int price) {
    if (currency == CurrencyCode::Coins)
        FloatingTextController::Show(GuiText("NOT_ENOUGH_CURRENCY"));
    else
        ScreenRequests::onOpenNotEnoughBucks(price);
}

bool ShopManager::IsInit() const { return _data->IsInit(); }
void ShopManager::Init() { _data->Init(); }

void ShopManager::DeInit() {
    // OnDestroy leads here as well, and the data may be gone by then.
    if (_data) _data->DeInit();
}

BaseItem* ShopManager::GetItemById(std::string_view id, ItemClass itemClass) const {
    return _baseItemSet->GetItemById(id, itemClass);
}

void PurchaseListener::Awake() {
    Transaction::OnTransactionSuccess.Add(this, &PurchaseListener::OnSuccess);
    Transaction::OnTransactionFailed.Add(this, &PurchaseListener::OnFailed);
}

void PurchaseListener::OnSuccess(Transaction* transaction) {
    // Brought() copies the reward, which therefore outlasts the transaction.
    if (OpensAsChest(transaction)) return Untold::Note({"CHEST_OPENED", "", {transaction->Brought()}});
    FloatingTextController::Show(NoticeText("FT_PURCHASE_SUCCEEDED"), green);
}

void PurchaseListener::OnFailed(Transaction* transaction, GameplayErrorCode error) {
    // Comes first because a transaction turned away by Begin has no item or chest set.
    // NotEnoughCurrency is raised after they are filled in, so the price can be read.
    if (error != GameplayErrorCode::NotEnoughCurrency)
        ShowNotice("FT_SOMETHINGWENTWRONG");
    else if (auto* chest = dynamic_cast<LootboxTransaction*>(transaction))
        ShowWhatIsMissing(chest->Lootbox->Currency, chest->Lootbox->Price);
    else if (auto* item = dynamic_cast<BaseItemTransaction*>(transaction))
        ShowWhatIsMissing(item->Item->Currency(), item->Item->Price());
}

REGISTER(ShopManager);
REGISTER(PurchaseListener);
REGISTER(ShopBallsContainer);
