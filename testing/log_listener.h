#pragma once
#include <string>
#include <vector>
#include "base/log_event.h"

// What the log tells while it lives.
class LogListener : public Referable {
public:
    std::vector<std::string> lines;

    LogListener() {
        onLogLine.Add(this, [this](const LogLine& line) { lines.push_back(line.text); });
    }
};
