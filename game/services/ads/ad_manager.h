#pragma once
#include "core/singleton.h"

class AdSystem;

// Gives the ad system its frames, for as long as the root lives.
class AdManager : public Behaviour, public IInitializable {
public:
    bool IsInit() const override;
    void Init() override;
    void DeInit() override;

    void Awake() override;
    void Update() override;
    void OnDestroy() override { DeInit(); }

private:
    Ref<AdSystem> _adSystem;

    BOOST_DESCRIBE_CLASS(AdManager, (Behaviour), (), (), (_adSystem))
};
