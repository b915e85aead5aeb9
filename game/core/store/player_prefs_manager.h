/*
 * Passes texts and key lookups straight on to Prefs and holds no values itself.
 */
#pragma once
#include <string>
#include "core/singleton.h"
#include "engine/app/prefs.h"

// Stands for the preferences among the managers that the app starts.
class PlayerPrefsManager : public IInitializable {
public:
    bool IsInit() const override { return _isInit; }
    void Init() override { _isInit = true; }
    void DeInit() override { _isInit = false; }

    std::string GetString(std::string_view key) const { return Prefs::GetString(key); }
    void SetString(std::string_view key, std::string_view value) { Prefs::SetString(key, value); }
    bool HasKey(std::string_view key) const { return Prefs::Has(key); }

private:
    // Only Init and DeInit change it. The operations don't ask for it, so they work before Init as
    // well.
    bool _isInit = false;
};
