#include "ui/localization/csv_reader.h"

namespace {
// Doubled quotes become one, then the quotes around the field go. So an empty quoted field ("") is left as
// one quote: the texts of the game are written for these rules.
std::string Clean(std::string_view raw) {
    std::string field;
    for (size_t i = 0; i < raw.size(); ++i) {
        field += raw[i];
        if (raw[i] == '"' && i + 1 < raw.size() && raw[i + 1] == '"') ++i;
    }
    if (field.size() > 1 && field.front() == '"' && field.back() == '"')
        return field.substr(1, field.size() - 2);
    return field;
}

// Reads one row and leaves `at` behind it.
std::vector<std::string> ReadRow(std::string_view text, size_t& at) {
    std::vector<std::string> row;
    size_t fieldStart = at;
    bool inQuotes = false;
    auto quoteAt = [&](size_t i) { return i < text.size() && text[i] == '"'; };
    for (; at < text.size(); ++at) {
        char c = text[at];
        if (inQuotes) {
            if (c != '"') continue;
            if (!quoteAt(at + 1)) {
                inQuotes = false;
            } else if (quoteAt(at + 2)) {  // a doubled quote, then the closing one
                at += 2;
                inQuotes = false;
            } else {
                ++at;
            }
        } else if (c == '"') {
            inQuotes = true;
        } else if (c == ',' || c == '\n') {
            row.push_back(Clean(text.substr(fieldStart, at - fieldStart)));
            fieldStart = at + 1;
            if (c == '\n') {
                ++at;
                return row;
            }
        }
    }
    if (fieldStart < text.size()) row.push_back(Clean(text.substr(fieldStart)));
    return row;
}
}  // namespace

std::vector<std::vector<std::string>> CsvReader::ReadCSV(std::string_view text) {
    std::vector<std::vector<std::string>> rows;
    for (size_t at = 0; at < text.size();) rows.push_back(ReadRow(text, at));
    return rows;
}
