/*
 * Works out from a promotion's log and the clock whether it can be had and whether it runs.
 * Starting or buying writes the time into the log, checks the state again and then raises an
 * event, on which SpecialOfferManager has the logs sent. The log is shared with the profile, so a
 * time written here is also what gets sent.
 */
#include "profile/shop/promotion.h"
#include "base/date_conversions.h"
#include "config/time_manager.h"
#include "ui/localization/localization_service.h"

namespace {
std::string NowAsText() { return ToText(int64_t(DataConverters::ToUnixTime(TimeManager::UtcNow()))); }
}  // namespace

std::string BasePromotion::Title() const { return LocalizationService::Instance()->Get(TitleLocKey); }
std::string BasePromotion::Description() const { return LocalizationService::Instance()->Get(DescLocKey); }

void BasePromotion::SetLog(std::shared_ptr<struct PromotionLog> log) {
    // A log of another promotion is refused. One left without a log can be neither started nor
    // marked as bought.
    if (!log || log->Id != Id) return LogInfo("Wrong promition log passed to promotion.");
    _log = std::move(log);
}

void BasePromotion::TryToStartPromotion() {
    // A start time, once written, is never replaced, so a second call neither restarts the clock
    // nor raises the event.
    if (!_log || _log->LastStartedAt) return;
    _log->LastStartedAt = NowAsText();
    CheckIfRunning();
    OnPromotionStarted(this);
}

void BasePromotion::TryToBuyPromotion() {
    if (!_log) return;
    _log->LastBoughtAt = NowAsText();
    CheckIfRunning();
    OnPromotionBought(this);
}

void BasePromotion::SetAvailable(bool available) {
    // exchange stores the new value and returns the old one, so listeners hear of real changes and
    // not of every check.
    if (std::exchange(_isAvailable, available) != available) OnPromotionStateChanged(this);
}

void BasePromotion::SetRunning(bool running) {
    if (std::exchange(_isRunning, running) != running) OnPromotionStateChanged(this);
}

DateTime StarterPackPromotion::StartTimeUTC() const {
    return HasBegun() ? PromotionLog()->LastStartedAtUTC() : DateTime();
}

DateTime StarterPackPromotion::EndTimeUTC() const {
    // With a Length of 60, a pack begun at 12:00 ends at 13:00.
    return HasBegun() ? StartTimeUTC().AddMinutes(Length) : DateTime(9999, 12, 31, 23, 59, 59, DateKind::Utc);
}

TimeSpan StarterPackPromotion::TimeLeft() const { return EndTimeUTC() - TimeManager::UtcNow(); }

void StarterPackPromotion::CheckIfAvailable() {
    DateTime now = TimeManager::UtcNow(), start = StartTimeUTC();
    // Before the start is written, it counts as the smallest date, so a purchase in the log
    // already closes the offer.
    bool bought = PromotionLog() && PromotionLog()->LastBoughtAt && PromotionLog()->LastBoughtAtUTC() > start;
    SetAvailable(!bought && now > start && now < EndTimeUTC());
}

void StarterPackPromotion::CheckIfRunning() {
    // Availability must be fresh, as running depends on it. A listener told of that change still
    // sees the old running flag.
    CheckIfAvailable();
    SetRunning(IsAvailable() && HasBegun());
}

std::shared_ptr<BasePromotion> PromotionFactory::GetSpecificPromotionFromJson(const PromotionRecord& record) {
    if (record.Type == PromotionType::StarterPack) return std::make_shared<StarterPackPromotion>(record);
    LogInfo("Can't match promotion type!");
    return nullptr;
}
