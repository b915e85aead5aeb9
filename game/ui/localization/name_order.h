#pragma once
#include <string>

// Sorts a name as the language of the player does, whatever its case: compare the keys of two names. Most of
// the system's locales aren't on most machines, so it needs none.
std::u32string NameOrderKey(const std::string& name);
