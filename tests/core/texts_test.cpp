/*
 * Sends texts and raw bytes through CompressionHelper and back, in its Base64 form and its byte
 * form, then gives it input that can't be restored. A failure comes back as an empty string plus
 * an error, so the engine's error list is read after a bad call. The routine form hands its result
 * to a callback some frames later.
 */
#include <gmock/gmock.h>
#include "base/codec/zlib.h"
#include "core/store/compression_helper.h"
#include "tests/engine/engine_test.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {
using Compressing = EngineTest;
}

TEST_F(Compressing, BringsTextsBack) {
    std::string longText;
    while (longText.size() < 100'000) longText += "żółty " + std::to_string(longText.size());
    for (const std::string& text : {std::string(), std::string("Łódź"), longText}) {
        EXPECT_EQ(CompressionHelper::Decompress(CompressionHelper::Compress(text)), text);
        EXPECT_EQ(CompressionHelper::DecompressToString(CompressionHelper::CompressToBytes(text)), text);
    }
    // The length is given because the literal holds a zero byte, at which a plain C string would
    // end.
    const std::string bytes("\xff\0\x80", 3);  // no text
    EXPECT_EQ(CompressionHelper::DecompressToBytes(CompressionHelper::CompressToBytes(bytes)), bytes);
    EXPECT_LT(CompressionHelper::Compress(longText).size(), longText.size() / 3);

    for (const char* damaged : {"", "no Base64", "eJwDAAAAAAE"}) {
        EXPECT_EQ(CompressionHelper::Decompress(damaged), "");
        EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Can't decompress")));
    }
}

TEST_F(Compressing, CanBeSpreadOverFrames) {
    struct Worker : Behaviour {};
    auto* worker = Object::Create("Worker")->Add<Worker>();
    std::string result;
    worker->StartRoutine(
        CompressionHelper::Compress("some text", [&](std::string base64) { result = base64; }));
    // The result arrives in the fifth frame, through a callback that writes to a local, so result
    // must outlive the routine.
    Frames(4);
    EXPECT_EQ(result, "");
    Frames(1);
    EXPECT_EQ(CompressionHelper::Decompress(result), "some text");
}

TEST(DecompressedTexts, HaveAMarkForEachBrokenSequence) {
    // E2 82 is a proper beginning of a letter and gets one mark together; ED can't be followed by
    // A0, so its three bytes get a mark each.
    std::pair<const char*, const char*> cases[] = {
        {"Żółć € \U0001F600", "Żółć € \U0001F600"},
        {"a\xffz", "a\uFFFDz"},
        {"\xe2\x82z\xe2\x82", "\uFFFDz\uFFFD"},            // cut short
        {"\xc0\xaf", "\uFFFD\uFFFD"},                      // overlong
        {"\xed\xa0\x80", "\uFFFD\uFFFD\uFFFD"},            // a surrogate
        {"\xf4\x90\x80\x80", "\uFFFD\uFFFD\uFFFD\uFFFD"},  // beyond the last letter
    };
    for (auto [bytes, text] : cases)
        EXPECT_EQ(CompressionHelper::Decompress(CompressionHelper::Compress(bytes)), text);
}
