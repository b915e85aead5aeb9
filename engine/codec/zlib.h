#pragma once
#include <optional>
#include <string>
#include <string_view>

std::string Deflate(std::string_view bytes);                 // a zlib stream
std::optional<std::string> Inflate(std::string_view bytes);  // none when it isn't a complete zlib stream
