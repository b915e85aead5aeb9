#pragma once
#include <string>

// Where the log's lines go: all into a file, with their time, and errors to the terminal too. Any thread.
namespace LogOutput {
constexpr size_t largestFile = 1 << 20;  // bytes

// Continues the file and makes its folder. A full one becomes PATH.old, in place of the one before.
// A file that can't be opened is a logged error; the program goes on without it.
void OpenFile(const std::string& path);
void CloseFile();

void SetVerbose(bool isVerbose);  // the terminal gets every line
}  // namespace LogOutput
