#pragma once
#include <string>
#include "engine/app/app.h"

// What the command line asks for. Without it the game starts as a player wants it.
struct Options {
    static constexpr const char* editorScene = "LevelEditor";

    App::Options app;
    std::string scene = "Main";
    std::string server;    // the local one when empty
    std::string language;  // the one chosen before when empty
    std::string arena;     // for a duel for which nobody chose one; the first when empty
    bool help = false, verbose = false;
    bool skipsTutorial = false;  // in this start
    bool endsTutorial = false;   // for good
    bool showsDevTools = false;  // the terminal and the screenshot tool
    std::string screenshot;      // saved after some seconds, and then the program ends
    float screenshotAfter = 2;

    static std::string Usage();
    // Throws std::invalid_argument, which names the option.
    static Options Parse(int count, char** arguments);
};
