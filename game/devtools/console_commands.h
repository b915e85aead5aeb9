#pragma once
#include "core/debug_console.h"
#include "engine/objects/behaviour.h"

// Announces the general commands to the DebugConsole. A wrong argument answers false.
class ConsoleCommands : public Behaviour {
public:
    using Arguments = DebugConsole::Arguments;

    static std::any ChangeLanguage(const Arguments& args);  // "lng INDEX"
    static std::any Payback(const Arguments& args);         // "payback COINS"
    static std::any ResetAd(const Arguments& args);
    static std::any ResetTutorial(const Arguments& args);
    static std::any SkipTutorial(const Arguments& args);

    void Start() override;

    BOOST_DESCRIBE_CLASS(ConsoleCommands, (Behaviour), (), (), ())
};
