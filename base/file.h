#pragma once
#include <string>
#include <string_view>

// Both throw std::system_error, which names the path.
std::string ReadFile(const std::string& path);
// Replaces the file as a whole: whenever the program or the machine stops, it holds the old content or the
// new. Only its owner can read it.
void WriteFile(const std::string& path, std::string_view content);

// The path of something in the folder of the running program.
std::string BesideProgram(std::string_view name);
