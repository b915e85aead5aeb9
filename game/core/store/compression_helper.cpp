/*
 * Packs texts with zlib and unpacks them, with Base64 around the bytes where a text is needed. The
 * plain functions work at once; the routines feed one Deflater piece by piece and hand the result
 * to a callback.
 */
#include "core/store/compression_helper.h"
#include "base/codec/base64.h"
#include "base/codec/utf8.h"
#include "base/codec/zlib.h"
#include "base/log.h"

std::string CompressionHelper::Compress(std::string_view text) { return ToBase64(Deflate(text)); }
std::string CompressionHelper::CompressToBytes(std::string_view text) { return Deflate(text); }

std::string CompressionHelper::Decompress(std::string_view base64) {
    if (auto bytes = FromBase64(base64)) return DecompressToString(*bytes);
    LogError("Can't decompress a text that is no Base64");
    return {};
}

std::string CompressionHelper::DecompressToString(std::string_view bytes) {
    return DecodeUtf8(DecompressToBytes(bytes));
}

std::string CompressionHelper::DecompressToBytes(std::string_view bytes) {
    if (auto inflated = Inflate(bytes)) return *inflated;
    LogError("Can't decompress ", bytes.size(), " bytes that are no complete zlib stream");
    return {};
}

// The text is taken by value, so the routine owns it while it waits between frames.
Routine CompressionHelper::CompressDataCoroutine(std::string text,
                                                 std::function<void(std::string)> callback) {
    constexpr size_t frames = 5;
    Deflater deflater;
    for (size_t i = 0; i < frames; ++i) {
        // Multiplying before dividing spreads the remainder and ends exactly at the size: 12 bytes
        // are cut at 0, 2, 4, 7, 9 and 12.
        size_t begin = text.size() * i / frames, end = text.size() * (i + 1) / frames;
        deflater.Add(std::string_view(text).substr(begin, end - begin));
        co_await NextFrame{};
    }
    callback(deflater.Finish());
}

Routine CompressionHelper::Compress(std::string text, std::function<void(std::string)> callback) {
    // The reference to the callback stays valid, since this routine waits for the inner one.
    co_await CompressDataCoroutine(std::move(text), [&](std::string bytes) { callback(ToBase64(bytes)); });
}
