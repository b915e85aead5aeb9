#pragma once
#include <string>
#include <vector>
#include "base/event.h"
#include "base/value.h"
#include "core/singleton.h"
#include "services/init_data/init_data_cache.h"

class ArenaSet;
class InitData;

// Asks the backend for the versions of the configuration's sections, and lists those that the cache lacks.
class InitDataVersionCheckerManager : public Behaviour, public IInitializable {
public:
    // In the answer about versions, and of what the device keeps of it.
    static constexpr std::string_view INIT_DATA_VERSION_STATUS_KEY = "versionStatus",
                                      INIT_DATA_ABTESTVERSION_KEY = "ABTestGroupName";

    // The server serves this version no more: the start goes no further.
    static inline Event<> onGameOutdated;

    std::vector<std::string> listOfNotUpdatedConfigsKeys;

    // What the device keeps of them. When a save has all that was listed, it stands for the new versions.
    const InitDataCache::Sections& CachedSections() const { return _cachedSections; }
    void Save(InitDataCache::Sections sections);

    bool IsInit() const override { return _isInit; }  // the list is final
    void Init() override;
    void DeInit() override { _isInit = false; }

private:
    bool _isInit = false;
    InitDataCache::Sections _cachedSections;
    std::string _versionsToSave;  // empty when no section has changed

    void Compare(const std::string& versions);

    BOOST_DESCRIBE_CLASS(InitDataVersionCheckerManager, (Behaviour), (), (), ())
};

// Fetches the listed sections, and fills the configuration and the arena set from them and the cache.
class InitDataManager : public Behaviour, public IInitializable {
public:
    ::InitData* InitData() const { return _initData; }
    ::ArenaSet* ArenaSet() const { return _arenaSet; }

    bool IsInit() const override { return _isInit; }
    void Init() override;
    void DeInit() override { _isInit = false; }
    // Spare from here on: no caller in the game yet.
    void TestInititaion();  // fetches only what is listed. With an empty list the cache is enough
    // Reads a text into a public field: a flag or a number, which is 0 if it can't be read; a text; or JSON.
    static void SetFieldValue(const Value& target, std::string_view field, std::string_view text);

private:
    Ref<::ArenaSet> _arenaSet;
    Ref<::InitData> _initData;
    bool _isInit = false;

    void Fetch();
    void Merge(const InitDataCache::Sections& fetched);
    void Fill(const InitDataCache::Sections& sections);

    BOOST_DESCRIBE_CLASS(InitDataManager, (Behaviour), (), (), (_arenaSet, _initData))
};
