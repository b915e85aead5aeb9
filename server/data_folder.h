#pragma once
#include <string>

// The files of a server's folder belong together: with one of them lost, it would begin anew and know nobody.
// Throws when `missing` is, or is empty, though `present` is there.
void RefuseWithout(const std::string& missing, const std::string& folder, const std::string& present);
