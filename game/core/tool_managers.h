#pragma once
#include <memory>
#include "core/singleton.h"

// The small tools that the app's root starts. Routines, pools and texts are the engine's and the interface's
// business, so these take every request and answer with nothing. They keep the places in the start-up where
// tools of the game's own would go: what asks GlobalManager for one always finds it.
namespace TamsoTools {

class Tool : public IInitializable {
public:
    bool IsInit() const override { return _isInit; }
    void Init() override { _isInit = true; }
    void DeInit() override { _isInit = false; }

private:
    bool _isInit = false;
};

// The routine that it is handed never takes a step.
class CoroutineManager : public Tool {
public:
    RoutineHandle StartCoroutine(Routine) { return {}; }
    RoutineHandle StartCoroutineOnSameFrame(Routine) { return {}; }
    void StopCoroutine(const Routine&) {}
    void StopCoroutine(RoutineHandle) {}
};

struct ILoadable {};
struct IUnloadable {};
struct IInstanceable {};
struct Asset {};
struct SceneObjectAsset : Asset, ILoadable, IInstanceable {};
struct ShaderAsset : Asset, ILoadable {};
struct SpriteAsset : Asset, ILoadable {};
struct TextureAsset : Asset, ILoadable {};

class ObjectPool : public Tool {
public:
    void Load(const ILoadable&) {}
    void Unload(const IUnloadable&) {}
    void CreateInstance(const IInstanceable&) {}
    Object* GetInstance(const IInstanceable&) { return nullptr; }
    void ReturnInstance(Object*, const IInstanceable&) {}
    Asset* GetAsset(const ILoadable&) { return nullptr; }
};

class AssetManager : public Tool {
public:
    TamsoTools::ObjectPool* ObjectPool() const { return _pool.get(); }  // from Init on

    void Init() override {
        _pool = std::make_unique<TamsoTools::ObjectPool>();
        _pool->Init();
        Tool::Init();
    }

private:
    std::unique_ptr<TamsoTools::ObjectPool> _pool;
};

class LocalizationManager : public Tool {
public:
    static constexpr const char* localizationDirectory =
        "/TamsoTools/Tools/Basic/Localization/Localization Files/";
    static constexpr const char* localizationResourcesDirectory = "Localization/";
    static constexpr const char* fileExtension = "csv";

    bool IsLocDownloaded = false, RefreshingLoc = false;

    void RefreshLocalization(bool /*languageChanged*/) {
        IsLocDownloaded = true;
        RefreshingLoc = false;
    }
};

}  // namespace TamsoTools
