#pragma once
#include <functional>
#include <string>
#include <string_view>
#include "engine/objects/routine.h"

// Texts packed small, for the store: as Base64 of a zlib stream, or as the plain bytes of one. What can't be
// unpacked is logged and gives the empty text.
namespace CompressionHelper {
std::string Compress(std::string_view text);
std::string Decompress(std::string_view base64);
std::string DecompressToString(std::string_view bytes);
std::string DecompressToBytes(std::string_view bytes);  // what need not be text

// The same work spread over frames; the result comes in the sixth.
Routine CompressDataCoroutine(std::string text, std::function<void(std::string bytes)> callback);
Routine Compress(std::string text, std::function<void(std::string base64)> callback);
// Spare from here on: no caller in the game yet.
std::string CompressToBytes(std::string_view text);
}  // namespace CompressionHelper
