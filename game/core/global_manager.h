#pragma once
#include <memory>
#include "core/events/init_event.h"
#include "core/singleton.h"

class CameraController;
class InitDataManager;
class InitDataVersionCheckerManager;
class PlayerPrefsManager;
class ShopManager;
class SpecialOfferManager;
class UserProfileManager;
namespace TamsoTools {
class AssetManager;
class CoroutineManager;
class LocalizationManager;
namespace Tools::Audio {
class AudioManager;
}
}  // namespace TamsoTools

// The root of the app, in the scene "Main". It starts the managers that stand on its object one after the
// other, and hands them out. A reload destroys it with all of them.
//
// Everybody asks it, so it is declared down here. Its source, which knows all managers, is in game/app.
class GlobalManager : public Singleton<GlobalManager> {
public:
    static inline InitEvent<> GameInitialized;  // every manager is ready; waits again after a reload
    static inline Ref<::CameraController> CameraController;  // of the match that is played

    // None while there is no root.
    static ::InitDataManager* InitDataManager();
    static ::InitDataVersionCheckerManager* InitDataVersionCheckerManager();
    static ::UserProfileManager* UserProfileManager();
    static ::ShopManager* ShopManager();
    static ::SpecialOfferManager* SpecialOfferManager();

    // None until the root has started.
    static ::PlayerPrefsManager* PlayerPrefsManager();

    void StopSentinel();  // the watchdog of the start

    void Start() override;
    void OnDestroy() override;
    // Spare from here on: no caller in the game yet.
    static TamsoTools::AssetManager* AssetManager();
    static TamsoTools::CoroutineManager* CoroutineManager();
    static TamsoTools::LocalizationManager* LocalizationManager();
    static TamsoTools::Tools::Audio::AudioManager* AudioManager();

private:
    struct Tools;
    std::shared_ptr<Tools> _tools;

    Routine StartUp();

    BOOST_DESCRIBE_CLASS(GlobalManager, (Singleton<GlobalManager>), (), (), ())
};
