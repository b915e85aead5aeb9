#pragma once
#include <string>

class BaseItem;

// What an item is called in the player's language; without such a text, what the catalogue calls it.
std::string ItemName(const BaseItem& item);
