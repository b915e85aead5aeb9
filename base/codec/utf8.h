#pragma once
#include <string>
#include <string_view>

// The bytes as a text: each broken sequence becomes U+FFFD.
std::string DecodeUtf8(std::string_view bytes);
