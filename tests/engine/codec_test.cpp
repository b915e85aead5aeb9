/*
 * Checks the codecs for Base64, AES, deflate and digests in three ways: reading back what was
 * written, comparing with published answers, and refusing damaged input with an empty optional.
 * The escaping of file addresses is tested here too.
 */
#include <gmock/gmock.h>
#include "base/codec/aes.h"
#include "base/codec/base64.h"
#include "base/codec/digest.h"
#include "base/codec/zlib.h"
#include "base/random.h"
#include "engine/app/window.h"

namespace {
std::string RandomBytes(size_t count) {
    std::string bytes;
    while (bytes.size() < count) bytes += char(SharedRandom::Range(0, 256));
    return bytes;
}
}  // namespace

// The known answers come from the papers that define the codecs.

TEST(Codecs, ReadBackWhatTheyWrote) {
    // The other key shares the iv, so only the key itself can make the difference.
    AesKey key{RandomBytes(32), RandomBytes(16)}, otherKey{RandomBytes(32), key.iv};
    // Each text is twice as long as the number, half random and half repeated: 15, 16 and 17 give
    // 30, 32 and 34 bytes, on both sides of two full AES blocks of 16.
    for (size_t length : {0, 1, 2, 15, 16, 17, 100'000}) {
        std::string bytes = RandomBytes(length) + std::string(length, 'x');
        EXPECT_EQ(FromBase64(ToBase64(bytes)), bytes);
        EXPECT_EQ(Inflate(Deflate(bytes)), bytes);
        EXPECT_EQ(DecryptAes(EncryptAes(bytes, key), key), bytes);
        EXPECT_NE(DecryptAes(EncryptAes(bytes, key), otherKey), bytes);
    }
}

TEST(Codecs, GiveTheKnownAnswers) {
    EXPECT_EQ(ToBase64("fooba"), "Zm9vYmE=");
    EXPECT_EQ(ToHex(Md5("abc")), "900150983cd24fb0d6963f7d28e17f72");
    EXPECT_EQ(ToHex(Sha256("abc")), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
    EXPECT_EQ(ToHex(HmacMd5("Jefe", "what do ya want for nothing?")), "750c783e6ab0b503eaa86e310a5db738");
    std::string key, iv;
    for (int i = 0; i < 32; ++i) key += char(i);
    // Here iv isn't used as one: its bytes, 0, 17 and so on up to 255, are the text to encrypt.
    // Only the first block is compared, 16 bytes or 32 hex digits.
    for (int i = 0; i < 16; ++i) iv += char(i * 17);
    EXPECT_EQ(ToHex(EncryptAes(iv, {key, std::string(16, 0)})).substr(0, 32),
              "8ea2b7ca516745bfeafc49904b496089");
}

TEST(Codecs, RefuseWhatIsDamaged) {
    // In turn: padding missing, a foreign character, padding in the middle, too much of it,
    // nothing else, and a line break.
    for (const char* text : {"Zm9vYmE", "Zm9v!mE=", "Zm=vYmE=", "Z===", "====", "Zm9v\n"})
        EXPECT_EQ(FromBase64(text), std::nullopt) << text;
    std::string stream = Deflate("a text that is long enough to be cut");
    for (const std::string& bad :
         {std::string(), std::string("no stream"), stream.substr(0, stream.size() - 1)})
        EXPECT_EQ(Inflate(bad), std::nullopt);
    AesKey key{RandomBytes(32), RandomBytes(16)};
    EXPECT_EQ(DecryptAes("", key), std::nullopt);
    // One byte less leaves a length that is no multiple of 16.
    EXPECT_EQ(DecryptAes(EncryptAes("text", key).substr(1), key), std::nullopt);
}

TEST(Codecs, AnAddressNamesAFileWithAnyName) {
    // Unescaped, # and ? would end the path, and % would start an escape. The letter ż is two
    // bytes in UTF-8 and is escaped as two.
    EXPECT_EQ(Window::AddressOf("/home/a b/50%/#1?/ż_~.html"),
              "file:///home/a%20b/50%25/%231%3F/%C5%BC_~.html");
}
