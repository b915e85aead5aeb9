/*
 * Gives the MD5 digest of a text as hex digits.
 */
#pragma once
#include "base/codec/digest.h"

namespace MD5Encoder {
inline std::string Md5Sum(std::string_view text) { return ToHex(Md5(text)); }
}  // namespace MD5Encoder
