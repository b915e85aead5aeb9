#pragma once
#include <optional>
#include <string>
#include <string_view>

// AES-256 in CBC mode with PKCS#7 padding.
struct AesKey {
    std::string key;  // 32 bytes
    std::string iv;   // 16 bytes
};

std::string EncryptAes(std::string_view bytes, const AesKey& key);
std::optional<std::string> DecryptAes(std::string_view bytes, const AesKey& key);  // none for another key's
