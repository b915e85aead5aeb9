#pragma once
#include <string>
#include <string_view>

// All but ToHex give plain bytes.
std::string Md5(std::string_view bytes);
std::string Sha256(std::string_view bytes);
std::string HmacMd5(std::string_view key, std::string_view bytes);

std::string ToHex(std::string_view bytes);  // lower case, two digits a byte
