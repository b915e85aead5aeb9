#pragma once
#include "core/singleton.h"
#include "protocol/config/item_records.h"

class BaseItem;
class BaseItemSet;
class ShopData;
class Transaction;
enum class GameplayErrorCode;

// The shop's step of the start-up.
class ShopManager : public Behaviour, public IInitializable {
public:
    bool IsInit() const override;
    void Init() override;
    void DeInit() override;
    void OnDestroy() override { DeInit(); }

    class ShopData* ShopData() const {
        return _data;
    }
    BaseItem* GetItemById(std::string_view id, ItemClass itemClass) const;
    template <class T>
    T* GetItemById(std::string_view id, ItemClass itemClass) const {
        return dynamic_cast<T*>(GetItemById(id, itemClass));
    }

private:
    Ref<BaseItemSet> _baseItemSet;
    Ref<class ShopData> _data;

    BOOST_DESCRIBE_CLASS(ShopManager, (Behaviour), (), (), (_baseItemSet, _data))
};

// To one who can't pay. Bucks are sold for coins, so they are no help to one who lacks coins.
void ShowWhatIsMissing(const std::string& currency, int price);

// Tells the player how each purchase went, whichever screen began it.
class PurchaseListener : public Behaviour {
public:
    void Awake() override;

private:
    void OnSuccess(Transaction* transaction);
    void OnFailed(Transaction* transaction, GameplayErrorCode error);

    BOOST_DESCRIBE_CLASS(PurchaseListener, (Behaviour), (), (), ())
};

// Marks where the shop shows its balls.
class ShopBallsContainer : public Behaviour {
public:
    static inline Ref<ShopBallsContainer> instance;

    void Awake() override { instance = this; }

    BOOST_DESCRIBE_CLASS(ShopBallsContainer, (Behaviour), (), (), ())
};
