#pragma once
#include <string>

struct Grant;

// All that it has brought: "+40 (coin), +20 (trophy), Silver chest", in the player's language.
std::string GrantText(const Grant& grant);
