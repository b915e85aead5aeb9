#pragma once
#include <optional>
#include <string>
#include <string_view>

// A name as others will see it: trimmed, 3 to 16 characters, none of them a control character. Else none.
std::optional<std::string> CheckedName(std::string_view text);
