#pragma once
#include <map>
#include <string>
#include <vector>
#include "core/singleton.h"

class ArenaSet;
class InitData;

// Asks the backend for the versions of the configuration's sections, and lists those that the cache lacks.
class InitDataVersionCheckerManager : public Behaviour, public IInitializable {
public:
    std::vector<std::string> listOfNotUpdatedConfigsKeys;

    bool IsInit() const override { return _isInit; }  // the list is final
    void Init() override;
    void DeInit() override { _isInit = false; }

private:
    bool _isInit = false;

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

private:
    Ref<::ArenaSet> _arenaSet;
    Ref<::InitData> _initData;
    bool _isInit = false;

    BOOST_DESCRIBE_CLASS(InitDataManager, (Behaviour), (), (), (_arenaSet, _initData))
};
