#pragma once
#include <string_view>
#include "core/singleton.h"

namespace TamsoTools::Tools::Audio {

// Stands among the tools that the app's root starts. Sounds are played by emitters, and the game's own by
// SoundManager; its play operations do nothing.
class AudioManager : public IInitializable {
public:
    bool IsInit() const override { return _isInit; }
    void Init() override { _isInit = true; }
    void DeInit() override { _isInit = false; }

    void Play(std::string_view) {}
    void Play(std::string_view, Vector3) {}
    void Play(std::string_view, Object*) {}

private:
    bool _isInit = false;
};

}  // namespace TamsoTools::Tools::Audio
