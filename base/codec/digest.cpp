/*
 * Computes MD5, SHA-256 and HMAC-MD5 with OpenSSL, in one call for the whole input. The results
 * are raw bytes, which ToHex can turn into text.
 */
#include "base/codec/digest.h"
#include <openssl/evp.h>
#include <openssl/hmac.h>

namespace {
std::string Digest(const EVP_MD* kind, std::string_view bytes) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned length = 0;
    EVP_Digest(bytes.data(), bytes.size(), digest, &length, kind, nullptr);
    // The length must go along, as a digest may contain zero bytes and has no end mark.
    return {reinterpret_cast<char*>(digest), length};
}
}  // namespace

std::string Md5(std::string_view bytes) { return Digest(EVP_md5(), bytes); }
std::string Sha256(std::string_view bytes) { return Digest(EVP_sha256(), bytes); }

std::string HmacMd5(std::string_view key, std::string_view bytes) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned length = 0;
    HMAC(EVP_md5(), key.data(), int(key.size()), reinterpret_cast<const unsigned char*>(bytes.data()),
         bytes.size(), digest, &length);
    return {reinterpret_cast<char*>(digest), length};
}

std::string ToHex(std::string_view bytes) {
    constexpr char digits[] = "0123456789abcdef";
    std::string text;
    // Unsigned, because a negative char would give a negative index. The byte 0xaf splits into 10
    // and 15, hence "af".
    for (unsigned char byte : bytes) {
        text += digits[byte >> 4];
        text += digits[byte & 15];
    }
    return text;
}
