#include "base/codec/utf8.h"

namespace {
// What a first byte announces. The range of the second byte shuts out overlong forms, surrogates and what
// lies beyond U+10FFFF (the Unicode Standard, table 3-7).
struct Sequence {
    size_t length;  // 0: no letter begins so
    unsigned char low = 0x80, high = 0xbf;
};

Sequence Announced(unsigned char first) {
    if (first < 0x80) return {1};
    if (first < 0xc2 || first > 0xf4) return {0};
    if (first == 0xe0) return {3, 0xa0};
    if (first == 0xed) return {3, 0x80, 0x9f};
    if (first == 0xf0) return {4, 0x90};
    if (first == 0xf4) return {4, 0x80, 0x8f};
    return {first < 0xe0 ? 2u : first < 0xf0 ? 3u : 4u};
}
}  // namespace

std::string DecodeUtf8(std::string_view bytes) {
    std::string text;
    text.reserve(bytes.size());
    while (!bytes.empty()) {
        Sequence sequence = Announced(bytes[0]);
        size_t taken = 1;
        for (; taken < sequence.length && taken < bytes.size(); ++taken) {
            unsigned char next = bytes[taken];
            if (next < sequence.low || next > sequence.high) break;
            sequence = {sequence.length};
        }
        text += taken == sequence.length ? bytes.substr(0, taken) : "\uFFFD";
        bytes.remove_prefix(taken);
    }
    return text;
}
