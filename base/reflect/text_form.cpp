/*
 * Turns values into text and text back into values, going by the kind of a run-time type. TextOf
 * and ParseText are counterparts for booleans, numbers, texts, enumerations and types with a text
 * form of their own; other kinds give just their type's name and can't be parsed. Values arrive as
 * untyped pointers, so the caller must pass the type that really describes the memory: the casts
 * go by `kind` and `size` alone. A separate TextOf writes JSON values.
 */
#include <boost/json/serialize.hpp>
#include <cmath>
#include <cstring>
#include "base/parse_number.h"
#include "base/reflect/type_info.h"
#include "base/reflect/value_reader.h"
#include "base/text.h"

namespace {
template <class T>
T As(const void* value) {
    T copy;
    std::memcpy(&copy, value, sizeof copy);
    return copy;
}

// On failure the target keeps its old value, since the copy happens after the parse has succeeded.
template <class T>
bool Parse(std::string_view text, void* value) {
    std::optional<T> number = ParseWrittenNumber<T>(text);
    if (number) std::memcpy(value, &*number, sizeof(T));
    return number.has_value();
}

bool ParseInteger(std::string_view text, const IntegerType& type, void* value) {
    switch (type.size) {
        case 1: return type.isSigned ? Parse<int8_t>(text, value) : Parse<uint8_t>(text, value);
        case 2: return type.isSigned ? Parse<int16_t>(text, value) : Parse<uint16_t>(text, value);
        case 4: return type.isSigned ? Parse<int32_t>(text, value) : Parse<uint32_t>(text, value);
        default: return type.isSigned ? Parse<int64_t>(text, value) : Parse<uint64_t>(text, value);
    }
}

std::string IntegerText(const IntegerType& type, const void* value) {
    switch (type.size) {
        case 1: return std::to_string(type.isSigned ? As<int8_t>(value) : As<uint8_t>(value));
        case 2: return std::to_string(type.isSigned ? As<int16_t>(value) : As<uint16_t>(value));
        // Narrower types fit into int, so one conditional can serve both signs above. Here its
        // common type would be unsigned and -1 would print as 4294967295, hence a to_string for
        // each sign.
        case 4:
            return type.isSigned ? std::to_string(As<int32_t>(value)) : std::to_string(As<uint32_t>(value));
        default:
            return type.isSigned ? std::to_string(As<int64_t>(value)) : std::to_string(As<uint64_t>(value));
    }
}

bool Equal(std::string_view text, std::string_view lowerCase) {
    if (text.size() != lowerCase.size()) return false;
    for (size_t i = 0; i < text.size(); ++i)
        if ((text[i] | 0x20) != lowerCase[i]) return false;
    return true;
}
}  // namespace

std::string TextOf(const boost::json::value& value) {
    // JSON has no infinity or NaN, so these become null.
    if (value.is_double()) return std::isfinite(value.get_double()) ? ToText(value.get_double()) : "null";
    if (!value.is_structured()) return boost::json::serialize(value);
    std::string text = value.is_array() ? "[" : "{";
    auto separate = [&] {
        // The opening bracket is the first character, so a longer text already holds an element
        // and needs a comma.
        if (text.size() > 1) text += ',';
    };
    if (value.is_array()) {
        for (const auto& element : value.get_array()) {
            separate();
            text += TextOf(element);
        }
    } else {
        for (const auto& [key, member] : value.get_object()) {
            separate();
            // Serializing the key adds its quotes and escapes.
            text += boost::json::serialize(key);
            text += ':';
            text += TextOf(member);
        }
    }
    text += value.is_array() ? ']' : '}';
    return text;
}

std::string TextOf(const Type& type, const void* value) {
    switch (type.kind) {
        case Type::Bool: return ToText(As<bool>(value));
        case Type::Integer: return IntegerText(static_cast<const IntegerType&>(type), value);
        case Type::Float: return type.size == 4 ? ToText(As<float>(value)) : ToText(As<double>(value));
        case Type::Text: return *static_cast<const std::string*>(value);
        case Type::TextForm: return static_cast<const TextFormType&>(type).toText(value);
        case Type::Enumeration: {
            const auto& enumeration = static_cast<const EnumerationType&>(type);
            int64_t number = enumeration.Read(value);
            const auto* known = enumeration.Find(number);
            // A number without a name is written in digits, which ParseText reads back through its
            // number branch.
            return known ? std::string(known->name) : std::to_string(number);
        }
        default: return type.name;
    }
}

bool ParseText(std::string_view text, const Type& type, void* value) {
    switch (type.kind) {
        case Type::Bool: {
            text = Trimmed(text);
            bool isTrue = Equal(text, "true");
            if (!isTrue && !Equal(text, "false")) return false;
            std::memcpy(value, &isTrue, 1);
            return true;
        }
        case Type::Integer: return ParseInteger(text, static_cast<const IntegerType&>(type), value);
        case Type::Float: return type.size == 4 ? Parse<float>(text, value) : Parse<double>(text, value);
        case Type::Text: *static_cast<std::string*>(value) = text; return true;
        case Type::TextForm: return static_cast<const TextFormType&>(type).fromText(text, value);
        case Type::Enumeration: {
            const auto& enumeration = static_cast<const EnumerationType&>(type);
            // Names are tried first; digits are the fallback, also for numbers that no listed
            // value has.
            if (const auto* known = enumeration.Find(text)) {
                enumeration.Write(value, known->number);
                return true;
            }
            int64_t number;
            if (!Parse<int64_t>(text, &number)) return false;
            enumeration.Write(value, number);
            return true;
        }
        default: return false;
    }
}
