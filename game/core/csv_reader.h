#pragma once
#include <string>
#include <string_view>
#include <vector>

// Cuts a comma-separated text into rows of fields. A line feed ends a row; a carriage return is an ordinary
// character. Commas and line feeds between double quotes belong to the field, and "" stands for one quote.
class CsvReader {
public:
    static std::vector<std::vector<std::string>> ReadCSV(std::string_view text);
};
