#pragma once
#include <string>

// Which functions led here, a line each, the innermost first: for log lines that must tell who asked.
std::string CallStack();
