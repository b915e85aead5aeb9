/*
 * Puts what the game shows and what the server has stored into two maps of text, so that they can
 * be compared without knowing the types behind them. OfGame and OfServer must use the same keys
 * and the same way of writing a value, or Compare reports a difference where there is none. The
 * figures go in as digests, so a difference there tells that they differ, but not where.
 */
#include "trials/monkey/statement.h"
#include "base/json.h"
#include "base/text.h"
#include "config/init_data.h"
#include "engine/scenes/resources.h"
#include "profile/items/base_item_set.h"
#include "profile/user_profile.h"
#include "profile/user_profile_data.h"
#include "profile/user_profile_inventory.h"
#include "profile/user_profile_statistics.h"
#include "protocol/player/currency.h"
#include "protocol/player/record_keys.h"
#include "server/config/configuration.h"
#include "server/economy/books.h"
#include "trials/monkey/figures.h"

namespace Name = PlayerStatisticName;

namespace {
std::string ChestsIn(std::vector<ChestSlotData> slots) {
    // Empty slots are dropped from the copy, so two lists that differ only in them give the same
    // text. The order of the remaining chests still counts.
    std::erase_if(slots, [](const ChestSlotData& slot) { return slot.ChestId.empty(); });
    return ToJson(slots);
}
}  // namespace

Diary::Notes Statement::OfGame() {
    // The profile is used without a check, so there must be a current one.
    const UserProfile& player = *UserProfile::Current();
    Diary::Notes notes = {{"account", player.PlayFabId},
                          {"coins", ToText(player.Inventory->SoftCurrency())},
                          {"bucks", ToText(player.Inventory->HardCurrency())},
                          {"trophies", ToText(player.Statistics->Trophies())},
                          {"wins", ToText(player.Statistics->TotalWins())},
                          {"stars", ToText(player.Statistics->MissionStars())},
                          {"quest", ToJson(player.Data->DailyQuest)},
                          {"chests", ChestsIn(player.Data->ChestSlotsData)},
                          {"figures", Figures::DigestOf(*Resources::FindAsset<InitData>("InitData"))}};
    for (const auto& item : player.BaseItemSet->Items)
        if (const int count = item->BaseItem::Count(); count > 0) notes[item->ItemId()] = ToText(count);
    return notes;
}

Diary::Notes Statement::OfServer(const Account& account) {
    Diary::Notes notes = {{"account", account.Id()},
                          {"coins", ToText(account.Balance(CurrencyCode::Coins))},
                          {"bucks", ToText(account.Balance(CurrencyCode::Bucks))},
                          {"trophies", ToText(account.Statistic(Name::Trophies))},
                          {"wins", ToText(account.Statistic(Name::TotalWins))},
                          {"stars", ToText(account.Statistic(Name::MissionStars))},
                          {"quest", ToJson(account.Record<DailyQuest>(PlayerDataType::DailyQuest))},
                          {"chests", ChestsIn(StoredRecord<std::vector<ChestSlotData>>(
                                         account, PlayerDataType::ChestSlotsData))},
                          {"figures", Figures::DigestOf(account.Config())}};
    for (const ItemInstance& item : account.Items())
        if (item.RemainingUses) notes[item.ItemId] = ToText(*item.RemainingUses);
    return notes;
}

std::vector<std::string> Statement::Compare(const Diary::Notes& shown, const Diary::Notes& booked) {
    // Joins the keys of both sides, so that something known to one side alone is compared too.
    // Insert keeps the entries already there, which does no harm, since the values are read from
    // the two maps again.
    Diary::Notes all = shown;
    all.insert(booked.begin(), booked.end());
    auto valueIn = [](const Diary::Notes& notes, const std::string& what) {
        auto found = notes.find(what);
        // A missing note becomes "none", which differs from "0".
        return found == notes.end() ? "none" : found->second;
    };
    std::vector<std::string> faults;
    // With 40 coins shown and 50 booked, the fault reads "The game shows coins 40, and the server
    // has 50". Equal maps give an empty list.
    for (const auto& [what, _] : all)
        if (const std::string is = valueIn(shown, what), shouldBe = valueIn(booked, what); is != shouldBe)
            faults.push_back(Concat("The game shows ", what, " ", is, ", and the server has ", shouldBe));
    return faults;
}
