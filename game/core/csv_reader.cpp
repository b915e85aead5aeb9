/*
 * Splits CSV text in two steps. ReadRow finds where fields and rows end, tracking whether it is
 * between quotes, and hands each raw field to Clean, which resolves the quotes. The position is
 * shared by reference: ReadRow leaves it at the start of the next row, where ReadCSV goes on.
 */
#include "core/csv_reader.h"

namespace {
// Halves doubled quotes before it drops the outer ones, so an empty quoted field gives one quote. Files rely
// on it.
std::string Clean(std::string_view raw) {
    std::string field;
    for (size_t i = 0; i < raw.size(); ++i) {
        field += raw[i];
        // Skips the second quote of a pair: "a ""b""" becomes "a "b"" here, and a "b" once the
        // outer quotes go.
        if (raw[i] == '"' && i + 1 < raw.size() && raw[i + 1] == '"') ++i;
    }
    // A lone quote is both front and back, so the length is checked first.
    if (field.size() > 1 && field.front() == '"' && field.back() == '"')
        field = field.substr(1, field.size() - 2);
    return field;
}

std::vector<std::string> ReadRow(std::string_view text, size_t& at) {
    std::vector<std::string> row;
    size_t fieldStart = at;
    bool quoted = false;
    // False beyond the end, so looking ahead needs no other check.
    auto isQuote = [&](size_t i) { return i < text.size() && text[i] == '"'; };
    for (; at < text.size(); ++at) {
        char c = text[at];
        if (quoted) {
            if (c != '"') continue;
            if (!isQuote(at + 1)) {
                quoted = false;
            } else if (isQuote(at + 2)) {  // an escaped quote, then the closing one
                at += 2;
                quoted = false;
            } else {
                // A doubled quote inside the field: step over its second half and stay quoted.
                ++at;
            }
        } else if (c == '"') {
            quoted = true;
        } else if (c == ',' || c == '\n') {
            row.push_back(Clean(text.substr(fieldStart, at - fieldStart)));
            fieldStart = at + 1;
            // Steps past the line feed by hand, because returning skips the loop's own increment.
            if (c == '\n') return ++at, row;
        }
    }
    // The last row may lack a line feed. A quote that is never closed makes the rest of the text
    // one field.
    if (fieldStart < text.size()) row.push_back(Clean(text.substr(fieldStart)));
    return row;
}
}  // namespace

std::vector<std::vector<std::string>> CsvReader::ReadCSV(std::string_view text) {
    std::vector<std::vector<std::string>> rows;
    // Each call moves on by at least one character, so the loop ends. A blank line gives a row
    // with one empty field, and an empty text gives no rows.
    for (size_t at = 0; at < text.size();) rows.push_back(ReadRow(text, at));
    return rows;
}
