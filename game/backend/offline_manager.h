#pragma once
#include "base/describe.h"
#include "engine/app/per_run.h"

// The switch for playing without the backend.
class OfflineManager {
public:
    // Their names are keys of the preferences.
    enum class DataSetKey { InitData, ShopCatalog, UserCombinedInfo, BasicStore };
    BOOST_DESCRIBE_NESTED_ENUM(DataSetKey, InitData, ShopCatalog, UserCombinedInfo, BasicStore)

    static inline PerRun<bool> OfflineMode = false;  // no request is sent; outlasts a reload
    static inline bool IsOutdated = false;
    static inline bool WelcomeMessageActive = false;

    static void ShowOfflineWindow(bool showProgressDesc);
    // Spare from here on: no caller in the game yet.
    static bool OfflineSupported();  // all four data sets are stored
};
