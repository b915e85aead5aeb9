#pragma once
#include <string>
#include <string_view>

// Lower-case hexadecimal digits from the system's secure source, two for each byte.
std::string RandomHex(size_t bytes);

// Device ids, tickets and tokens all have this form: 64 random hexadecimal digits.
inline std::string NewSecret() { return RandomHex(32); }
bool HasFormOfSecret(std::string_view text);
