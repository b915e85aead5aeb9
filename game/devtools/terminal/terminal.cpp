/*
 * Builds the terminal's lines, limits how many are kept and passes on what is typed. Submit first
 * adds the text as an input line, so that the echo stands above what the interpreters answer.
 */
#include "devtools/terminal/terminal.h"
#include "base/parse_number.h"

TerminalItem::TerminalItem(TerminalType type, std::string text)
    : Text(std::move(text)), Type(type), Color(Terminal::Instance().Colors.Of(type)) {
    const bool isPlain = type == TerminalType::Log || type == TerminalType::Exception;
    Formatted = Concat(isPlain ? "" : type == TerminalType::Input ? ">> " : "<< ", Text);
}

Color TerminalColors::Of(TerminalType type) const {
    switch (type) {
        case TerminalType::Warning: return warning;
        case TerminalType::Error: return error;
        case TerminalType::Success: return success;
        case TerminalType::Important: return important;
        case TerminalType::Input: return input;
        default: return log;
    }
}

Terminal& Terminal::Instance() {
    static Terminal terminal;
    return terminal;
}

void Terminal::Add(TerminalItem item) {
    ObservableList<TerminalItem>& items = Instance().Items;
    // With 500 lines there, one goes before the new one comes, so listeners hear of the removal
    // first.
    if (items.Count() >= mostItems) items.Remove(items[0]);
    items.Add(std::move(item));
}

void Terminal::Submit(const std::string& message) {
    const std::string trimmed(Trimmed(message));
    LogInput(trimmed);
    if (message.empty()) return;
    // Goes through a copy, so that an interpreter may add or remove interpreters while it runs.
    for (const auto& interpreter : std::vector(Instance().Interpreters.ToArray()))
        interpreter->Method(trimmed);
}
