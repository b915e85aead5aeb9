/*
 * General helpers for delayed calls, vectors as lists, hashes, and text. The hash functions work
 * on raw bytes, so they can be chained: a digest from ComputeHash can go into GetHashInt for a
 * number or into GetHashString for readable digits. Nothing is kept between calls but the start
 * date in GetSeconds.
 */
#include "core/extensions/utils.h"
#include <algorithm>
#include "base/codec/digest.h"
#include "base/date_time.h"
#include "base/text.h"

// Both parameters are taken by value, so the coroutine holds its own copies during the wait.
Routine Utils::CallAfter(std::function<void()> method, float time) {
    co_await Seconds{time};
    method();
}

std::vector<float> Utils::SerializeVector3(Vector3 v) { return {v.x, v.y, v.z}; }
// Fewer than three numbers throw std::out_of_range; further ones are ignored.
Vector3 Utils::DeSerializeVector3(const std::vector<float>& a) { return {a.at(0), a.at(1), a.at(2)}; }

std::string Utils::ComputeHash(std::string_view input) { return Sha256(input); }

// Peers agree on every bit of this, so it stays as it is: the shift to the right keeps the sign.
int32_t Utils::GetHashInt(std::string_view bytes) {
    int32_t hash = 0;
    // The bytes 1 and 2 give 1, then 2 | 8 = 10. The cast to uint8_t makes bytes above 127 the
    // same whether char is signed or not, and the left shift is done unsigned to avoid signed
    // overflow.
    for (char byte : bytes) hash = (uint8_t(byte) ^ (hash >> 29)) | int32_t(uint32_t(hash) << 3);
    return hash;
}

std::string Utils::GetHashString(std::string_view bytes) {
    std::string text = ToHex(bytes);
    for (char& c : text)
        if (c >= 'a') c = char(c - 'a' + 'A');
    return text;
}

std::string Utils::HMACMD5(std::string_view key, std::string_view message) {
    return GetHashString(HmacMd5(key, message));
}

int Utils::GetSeconds() {
    static const DateTime begin(2014, 1, 1, 0, 0, 0, DateKind::Utc);
    // Rounds to the nearest second, halves to the even one: 90.5 gives 90.
    return int(std::nearbyint((DateTime::UtcNow() - begin).TotalSeconds()));
}

// Without a space, find gives npos and the whole text is taken. A leading space gives an empty
// word.
std::string Utils::GetFirstWord(std::string_view text) { return std::string(text.substr(0, text.find(' '))); }
std::string Utils::Bold(std::string_view text) { return Concat("<b>", text, "</b>"); }

bool Utils::Contains(std::string_view source, std::string_view part, Comparison comparison) {
    // Unsigned, because tolower is undefined for negative values other than EOF.
    auto same = [&](unsigned char a, unsigned char b) {
        return comparison == Comparison::Exact ? a == b : std::tolower(a) == std::tolower(b);
    };
    return part.empty() ||
           std::search(source.begin(), source.end(), part.begin(), part.end(), same) != source.end();
}

std::optional<std::string> Utils::TextFollowingWithSearched(std::string_view text, std::string_view value) {
    size_t at = text.find(value);
    // An empty value would match at 0. An empty text needs no check, as nothing else is found in
    // it.
    if (value.empty() || at == text.npos) return {};
    return std::string(text.substr(at));
}
