/*
 * Converts between bytes and Base64 with OpenSSL's block functions, checking a text's shape before
 * decoding and cutting off the filler bytes after it.
 */
#include "base/codec/base64.h"
#include <openssl/evp.h>

std::string ToBase64(std::string_view bytes) {
    // Each group of 3 bytes, even a begun one, takes 4 digits: 4 bytes need (4 + 2) / 3 * 4 = 8.
    std::string text((bytes.size() + 2) / 3 * 4 + 1, 0);  // the codec ends it with a zero
    auto* from = reinterpret_cast<const unsigned char*>(bytes.data());
    int length = EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()), from, int(bytes.size()));
    text.resize(size_t(length));
    return text;
}

std::optional<std::string> FromBase64(std::string_view text) {
    constexpr std::string_view digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    std::string_view data = text.substr(0, text.find('='));
    // Counts all from the first '=' on: "QQ=A" has 2 and fails by its last character.
    size_t padding = text.size() - data.size();
    // The codec itself forgives too much.
    if (text.size() % 4 != 0 || padding > 2 || (padding == 2 && text.back() != '=')) return {};
    if (data.find_first_not_of(digits) != std::string_view::npos) return {};

    std::string bytes(text.size() / 4 * 3, 0);
    auto* from = reinterpret_cast<const unsigned char*>(text.data());
    if (EVP_DecodeBlock(reinterpret_cast<unsigned char*>(bytes.data()), from, int(text.size())) < 0)
        return {};
    // The codec decodes '=' as zero bits: "QQ==" gives 3 bytes, of which 1 stays.
    bytes.resize(bytes.size() - padding);
    return bytes;
}
