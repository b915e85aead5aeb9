/*
 * Declares the manager that holds the chest systems by reference and passes them the profile and
 * the configuration in Init. IsInit turns true only after all three are set up, and destroying the
 * manager clears them through DeInit.
 */
#pragma once
#include "core/singleton.h"

class BrickChestSystem;
class ChestSlotsSystem;
class FreeChestSystem;
class InitData;
class UserProfile;

// The last step of the start-up: it sets the three kinds of chests going.
class GameSystemsManager : public Behaviour, public IInitializable {
public:
    bool IsInit() const override { return _isInit; }
    void Init() override;
    void DeInit() override;
    void OnDestroy() override { DeInit(); }

private:
    bool _isInit = false;
    Ref<UserProfile> _userProfile;
    Ref<InitData> _initData;
    Ref<FreeChestSystem> _freeChestSystem;
    Ref<BrickChestSystem> _brickChestSystem;
    Ref<ChestSlotsSystem> _chestSlotsSystem;

    BOOST_DESCRIBE_CLASS(GameSystemsManager, (Behaviour), (), (),
                         (_userProfile, _initData, _freeChestSystem, _brickChestSystem, _chestSlotsSystem))
};
