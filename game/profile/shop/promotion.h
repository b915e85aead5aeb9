#pragma once
#include <memory>
#include "base/event.h"
#include "protocol/config/message_records.h"
#include "protocol/player/promotion_log.h"

namespace PromotionType {
inline constexpr const char* StarterPack = "StarterPack";
}

// An offer of one bundle as it stands for this player: by the configuration, his log of it, and the clock.
class BasePromotion : public Referable, public PromotionRecord {
public:
    static inline Event<BasePromotion*> OnPromotionStateChanged;  // IsAvailable or IsRunning
    static inline Event<BasePromotion*> OnPromotionStarted;
    static inline Event<BasePromotion*> OnPromotionBought;

    explicit BasePromotion(PromotionRecord record) : PromotionRecord(std::move(record)) {}

    std::string Title() const;
    std::string Description() const;
    bool IsAvailable() const { return _isAvailable; }
    bool IsRunning() const { return _isRunning; }  // available, and begun
    struct PromotionLog* PromotionLog() const {
        return _log.get();
    }

    virtual void SetLog(std::shared_ptr<struct PromotionLog> log);
    virtual void CheckIfAvailable() { SetAvailable(false); }
    virtual void CheckIfRunning() { SetRunning(false); }
    void TryToStartPromotion();  // once for a player
    void TryToBuyPromotion();    // its bundle has been bought

protected:
    void SetAvailable(bool available);
    void SetRunning(bool running);

private:
    std::shared_ptr<struct PromotionLog> _log;
    bool _isAvailable = false, _isRunning = false;
};

class ITimebasedPromotion {
public:
    virtual ~ITimebasedPromotion() = default;
    virtual TimeSpan TimeLeft() const = 0;
};

// Runs from when it is first shown, and ends for good when its time is over or it is bought.
class StarterPackPromotion : public BasePromotion, public ITimebasedPromotion {
public:
    using BasePromotion::BasePromotion;

    // The smallest and the largest date until it has begun.
    DateTime StartTimeUTC() const;
    DateTime EndTimeUTC() const;
    TimeSpan TimeLeft() const override;

    void CheckIfAvailable() override;
    void CheckIfRunning() override;

private:
    bool HasBegun() const { return PromotionLog() && PromotionLog()->LastStartedAt; }
};

namespace PromotionFactory {
// None for an unknown type.
std::shared_ptr<BasePromotion> GetSpecificPromotionFromJson(const PromotionRecord& record);
}  // namespace PromotionFactory
