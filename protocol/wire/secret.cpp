/*
 * Draws random bytes as hexadecimal text, and checks a text for that form.
 */
#include "protocol/wire/secret.h"
#include <algorithm>
#include <cctype>
#include "base/codec/digest.h"
#include "base/guid.h"

std::string RandomHex(size_t bytes) {
    std::string random(bytes, 0);
    FillSecurely({reinterpret_cast<uint8_t*>(random.data()), bytes});
    return ToHex(random);
}

bool HasFormOfSecret(std::string_view text) {
    // Capitals pass too; unsigned char keeps isxdigit's argument in range.
    return text.size() == 64 && std::ranges::all_of(text, [](unsigned char c) { return std::isxdigit(c); });
}
