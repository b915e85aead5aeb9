/*
 * Hands out adverts from a provider that can be replaced; until one is set, Instance makes one
 * whose adverts are the game's own tips. Such an advert has nothing to fetch and leaves its
 * showing to AdvertCard. The outcome of Load and a failed Show are posted, so listeners hear of
 * them after the call has returned.
 */
#include "platform/adverts/ad_provider.h"
#include "engine/app/app.h"
#include "platform/adverts/advert_card.h"

namespace {
// Nothing is fetched for it: it is a tip on the AdvertCard.
class TipAdvert : public Advert {
public:
    explicit TipAdvert(AdUnitType kind) : _kind(kind) {}

    void Load() override {
        // self keeps the advert alive until the posted call has run, even if its holder lets go of
        // it before.
        App::Post([this, self = shared_from_this()] {
            _isLoaded = true;
            onLoaded();
        });
    }
    bool IsLoaded() const override { return _isLoaded; }
    void Show() override {
        // A showing uses up the load, so another one needs Load again.
        if (_isLoaded && AdvertCard::Show(shared_from_this(), _kind))
            _isLoaded = false;
        else
            App::Post([self = shared_from_this()] { self->onFailedToShow(); });
    }

private:
    AdUnitType _kind;
    bool _isLoaded = false;
};

class TipProvider : public AdProvider {
    std::shared_ptr<Advert> Create(AdUnitType kind, const std::string&) override {
        return std::make_shared<TipAdvert>(kind);
    }
};

std::shared_ptr<AdProvider> current;
}  // namespace

AdProvider& AdProvider::Instance() {
    if (!current) current = std::make_shared<TipProvider>();
    return *current;
}

void AdProvider::SetInstance(std::shared_ptr<AdProvider> provider) { current = std::move(provider); }
