#pragma once
#include <string>
#include <string_view>

// What a player does again and again in the menus of the whole game, beside GameDriver.
struct MenuDriver {
    static void GoTo(const std::string& page);  // by its button's name in the page bar
    static void ScrollTo(std::string_view thing);
    static void WaveAwayOffers();
    static void EmptyChest();                     // the one that is about to open
    static void Rename(const std::string& name);  // on the open profile
    static void PickArena();                      // the first one, in the open selection
    static void SearchDuel();
};
