#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace CsvReader {
// Rows of fields, cut at commas and line feeds that stand outside quotes. A carriage return is an ordinary
// letter.
std::vector<std::vector<std::string>> ReadCSV(std::string_view text);
}  // namespace CsvReader
