#pragma once
#include <functional>
#include <memory>
#include <string>
#include "base/math/vector.h"
#include "ui/binding/observable_collection.h"

enum class TerminalType { Log, Warning, Error, Exception, Success, Important, Input };

// One line.
struct TerminalItem {
    std::string Text;
    std::string Formatted;  // with "<<" before an answer and ">>" before an input
    TerminalType Type = TerminalType::Log;
    ::Color Color;  // as the terminal had it when the line came

    TerminalItem() = default;
    TerminalItem(TerminalType type, std::string text);
    bool operator==(const TerminalItem&) const = default;
};

// A button.
struct TerminalCommand {
    std::string Label;
    std::function<void()> Method;
};

// Hears everything that is typed.
struct TerminalInterpreter {
    std::string Label;
    std::function<void(const std::string&)> Method;
};

struct TerminalColors {
    Color log{1, 1, 1, 1}, warning{1, 1, 0, 1}, error{1, 0, 0, 1};
    Color success{0, 1, 0, 1}, input{0, 1, 0, 1}, important{0, 1, 1, 1};

    Color Of(TerminalType type) const;

    BOOST_DESCRIBE_CLASS(TerminalColors, (), (log, warning, error, success, input, important), (), ())
};

// The developers' log on the screen, with its buttons. TerminalView shows it. Main thread only.
class Terminal {
public:
    static constexpr int mostItems = 500;  // the oldest makes room

    TerminalColors Colors;
    ObservableList<TerminalItem> Items;
    ObservableList<std::shared_ptr<TerminalCommand>> Commands;
    ObservableList<std::shared_ptr<TerminalInterpreter>> Interpreters;

    static Terminal& Instance();

    static void Add(std::shared_ptr<TerminalCommand> command) { Instance().Commands.Add(command); }
    static void Add(std::shared_ptr<TerminalInterpreter> heard) { Instance().Interpreters.Add(heard); }
    static void Add(TerminalItem item);
    static void Add(const std::string& message, TerminalType type) { Add(TerminalItem(type, message)); }

    static void Log(const std::string& message) { Add(message, TerminalType::Log); }
    static void LogWarning(const std::string& message) { Add(message, TerminalType::Warning); }
    static void LogError(const std::string& message) { Add(message, TerminalType::Error); }
    static void LogInput(const std::string& message) { Add(message, TerminalType::Input); }

    static void Submit(const std::string& message);  // echoes it, and hands it to the interpreters
    static void Clear() { Instance().Items.Clear(); }
    // Spare from here on: no caller in the game yet.
    static void LogSuccess(const std::string& message) { Add(message, TerminalType::Success); }
    static void LogImportant(const std::string& message) { Add(message, TerminalType::Important); }
};
