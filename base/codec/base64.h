#pragma once
#include <optional>
#include <string>
#include <string_view>

// In all codecs a std::string also holds plain bytes.
std::string ToBase64(std::string_view bytes);
std::optional<std::string> FromBase64(std::string_view text);  // none when it isn't Base64 with its padding
