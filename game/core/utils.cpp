#include "core/utils.h"
#include "base/codec/digest.h"
#include "base/text.h"

Routine Utils::CallAfter(std::function<void()> method, float time) {
    co_await Seconds{time};
    method();
}

std::vector<float> Utils::SerializeVector3(Vector3 v) { return {v.x, v.y, v.z}; }
Vector3 Utils::DeSerializeVector3(const std::vector<float>& a) { return {a.at(0), a.at(1), a.at(2)}; }

std::string Utils::ComputeHash(std::string_view input) { return Sha256(input); }

// Peers agree on every bit of this, so it stays as it is: the shift to the right keeps the sign.
int32_t Utils::GetHashInt(std::string_view bytes) {
    int32_t hash = 0;
    for (char byte : bytes) hash = (uint8_t(byte) ^ (hash >> 29)) | int32_t(uint32_t(hash) << 3);
    return hash;
}

std::string Utils::GetHashString(std::string_view bytes) {
    std::string text = ToHex(bytes);
    for (char& c : text)
        if (c >= 'a') c = char(c - 'a' + 'A');
    return text;
}

std::string Utils::GetFirstWord(std::string_view text) { return std::string(text.substr(0, text.find(' '))); }
std::string Utils::Bold(std::string_view text) { return Concat("<b>", text, "</b>"); }
