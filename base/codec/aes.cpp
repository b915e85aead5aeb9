/*
 * Encrypts and decrypts whole byte strings with OpenSSL through one shared routine. Its flag picks
 * the direction; on a failure in OpenSSL, EncryptAes throws std::bad_optional_access and
 * DecryptAes gives none.
 */
#include "base/codec/aes.h"
#include <openssl/evp.h>
#include <memory>
#include <stdexcept>

namespace {
std::optional<std::string> Cipher(std::string_view bytes, const AesKey& key, bool encrypt) {
    // OpenSSL gets bare pointers and reads 32 and 16 bytes whatever the strings hold, so the sizes
    // must be checked here.
    if (key.key.size() != 32 || key.iv.size() != 16)
        throw std::invalid_argument("an AES key of a wrong size");
    std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(),
                                                                            EVP_CIPHER_CTX_free);
    auto data = [](auto& text) { return reinterpret_cast<const unsigned char*>(text.data()); };
    // Padding adds 1 to 16 bytes: 5 bytes become 16, and 16 become 32. The resize below cuts off
    // what wasn't used.
    std::string result(bytes.size() + 16, 0);
    auto* to = reinterpret_cast<unsigned char*>(result.data());
    int length = 0, rest = 0;
    if (!EVP_CipherInit(context.get(), EVP_aes_256_cbc(), data(key.key), data(key.iv), encrypt) ||
        !EVP_CipherUpdate(context.get(), to, &length, data(bytes), int(bytes.size())) ||
        !EVP_CipherFinal(context.get(), to + length, &rest))
        return {};
    result.resize(size_t(length + rest));
    return result;
}
}  // namespace

std::string EncryptAes(std::string_view bytes, const AesKey& key) { return Cipher(bytes, key, true).value(); }
std::optional<std::string> DecryptAes(std::string_view bytes, const AesKey& key) {
    return Cipher(bytes, key, false);
}
