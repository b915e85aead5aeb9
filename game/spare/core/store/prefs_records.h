#pragma once
#include <optional>
#include <string_view>
#include "base/codec/base64.h"
#include "base/json.h"
#include "engine/app/prefs.h"

// Whole records in the preferences, as Base64 of their JSON.
namespace PrefsRecords {
template <class T>
void Save(std::string_view key, const T& value) {
    Prefs::SetString(key, ToBase64(ToJson(value)));
}

template <class T>
std::optional<T> Load(std::string_view key) {
    auto text = FromBase64(Prefs::GetString(key));
    T value{};
    if (!text || !FromJson(*text, value)) return {};
    return value;
}
}  // namespace PrefsRecords
