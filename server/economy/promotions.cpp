#include "server/economy/promotions.h"
#include "base/parse_number.h"
#include "protocol/functions/shop.h"
#include "server/backend/calls.h"
#include "server/economy/books.h"
#include "server/economy/economy_config.h"
#include "server/economy/waits.h"

// The game takes a promotion for bought only when its purchase lies after its start. So it always does.

namespace {
using Logs = std::vector<PromotionLog>;

std::optional<UnixTime> TimeOf(const std::optional<std::string>& text) {
    auto time = text ? ParseNumber<UnixTime>(*text) : std::nullopt;
    return time >= 0 ? time : std::nullopt;
}

PromotionLog& LogOf(Logs& logs, const std::string& id) {
    PromotionLog* log = FindById(logs, id);
    return log ? *log : logs.emplace_back(PromotionLog{.Id = id});
}

cloud::StatusResponse UpdatePromotionLog(Account& account, const cloud::UpdatePromotionLog& call,
                                         UnixTime now) {
    if (IsKnownToBeWrong(now)) return {};  // it would be over as soon as the clock is right
    auto logs = StoredRecord<Logs>(account, PlayerDataType::PromotionLogs);
    for (const PromotionLog& sent : call.PromotionLogs) {
        auto start = TimeOf(sent.LastStartedAt);
        if (!start || !FindById(account.Config().Promotions, sent.Id)) continue;
        PromotionLog& log = LogOf(logs, sent.Id);
        if (log.LastStartedAt) continue;
        auto bought = TimeOf(log.LastBoughtAt);
        log.LastStartedAt = std::to_string(std::min(*start, bought ? *bought - 1 : now));
        account.SetRecord(PlayerDataType::PromotionLogs, logs);
    }
    return {};
}
}  // namespace

bool TakePromotion(Account& account, const std::string& itemId, UnixTime now) {
    bool isPromoted = false;
    for (const auto& promotion : account.Config().Promotions) {
        if (promotion.BundleId != itemId) continue;
        isPromoted = true;
        auto logs = StoredRecord<Logs>(account, PlayerDataType::PromotionLogs);
        PromotionLog& log = LogOf(logs, promotion.Id);
        auto start = TimeOf(log.LastStartedAt);  // none, too, while the news of the start is on its way
        if (log.LastBoughtAt || (start && now >= *start + promotion.Length * minute)) continue;
        log.LastBoughtAt = std::to_string(std::max(now, start.value_or(0) + 1));
        account.SetRecord(PlayerDataType::PromotionLogs, logs);
        return true;
    }
    return !isPromoted;
}

REGISTER_CALL(UpdatePromotionLog);
