/*
 * Reads JSON into C++ values described by run-time types. Read chooses by the kind of the target
 * and calls itself, through ReadStep, for the elements of lists and maps and for the members of
 * classes. Each ReadStep links a Step on the stack into the chain at _at, from which Place builds
 * the path to the value being read. Mismatches go through Expect, which words the message and
 * hands it to Fail. Where null is accepted it generally stands for the empty or zero value, but a
 * text form refuses it.
 */
#include "base/reflect/value_reader.h"
#include <cmath>
#include <cstring>
#include "base/log.h"
#include "base/math/vector.h"
#include "base/text.h"
#include "base/value.h"

namespace json = boost::json;

std::string ValueReader::Place() const {
    std::string place;
    for (const Step* step = _at; step; step = step->above) {
        std::string part = step->name.empty() ? Concat("[", step->index, "]") : std::string(step->name);
        // The chain runs from the innermost step outwards, so parts are put in front. A dot is
        // left out before an index: "time", then "[2].time", then "keys[2].time".
        if (!place.empty() && place[0] != '[') part += '.';
        place = part + place;
    }
    return place;
}

void ValueReader::Expect(const char* what, const json::value& found) {
    std::string text = TextOf(found);
    // Keeps 57 characters and three dots, so 60 at most.
    if (text.size() > 60) text = text.substr(0, 57) + "...";
    Fail(Concat("must be ", what, ", not ", text));
}

void ValueReader::ReadStep(std::string_view name, size_t index, const json::value& from, const Type& type,
                           void* to) {
    Step step{_at, name, index};
    // Declared after `step` and so destroyed before it: `above` is read while the step still
    // exists, and _at never keeps a pointer to a dead one.
    struct Back {  // also after an error
        const Step*& at;
        ~Back() { at = at->above; }
    } back{_at};
    _at = &step;
    Read(from, type, to);
}

void ValueReader::Read(const json::value& from, const Type& type, void* to) {
    switch (type.kind) {
        case Type::Bool:
            if (from.is_bool())
                *static_cast<bool*>(to) = from.get_bool();
            else if (from.is_null())
                *static_cast<bool*>(to) = false;
            else if (from.is_int64())
                *static_cast<bool*>(to) = from.get_int64() != 0;
            else if (!from.is_string() || !ParseText(from.get_string(), type, to))
                Expect("true or false", from);
            return;
        case Type::Integer:
        case Type::Float: return ReadNumber(from, type, to);
        case Type::Text: {
            auto& text = *static_cast<std::string*>(to);
            if (from.is_string())
                text = std::string_view(from.get_string());
            else if (from.is_null())
                text.clear();
            else
                text = TextOf(from);  // a text may itself hold JSON
            return;
        }
        case Type::TextForm:
            if (!from.is_string() || !ParseText(from.get_string(), type, to))
                Expect("a text of its form", from);
            return;
        case Type::Enumeration: return ReadEnumeration(from, static_cast<const EnumerationType&>(type), to);
        case Type::List: {
            const auto& list = static_cast<const ListType&>(type);
            // Null takes the same path as an empty list, so `fill` is called with a count of 0 and
            // drops the old elements.
            static const json::array none;
            if (!from.is_array() && !from.is_null()) return Expect("a list", from);
            const json::array& values = from.is_array() ? from.get_array() : none;
            const Type& element = list.element();
            list.fill(to, values.size(),
                      [&](void* into, size_t index) { ReadStep({}, index, values[index], element, into); });
            return;
        }
        case Type::Map: {
            const auto& map = static_cast<const MapType&>(type);
            static const json::object none;
            if (!from.is_object() && !from.is_null()) return Expect("an object", from);
            const json::object& values = from.is_object() ? from.get_object() : none;
            const Type& element = map.element();
            // The key and the value are asked for separately, so both callbacks find their entry
            // by the same index.
            auto entry = [&](size_t index) { return values.begin() + ptrdiff_t(index); };
            map.fill(
                to, values.size(), [&](size_t index) { return std::string_view(entry(index)->key()); },
                [&](void* into, size_t index) {
                    ReadStep(entry(index)->key(), 0, entry(index)->value(), element, into);
                });
            return;
        }
        case Type::Optional: {
            const auto& optional = static_cast<const OptionalType&>(type);
            if (from.is_null())
                optional.clear(to);
            else
                Read(from, optional.element(), optional.fill(to));
            return;
        }
        case Type::Reference: return ReadReference(from, static_cast<const ReferenceType&>(type), to);
        case Type::Named: return ReadNamed(from, static_cast<const NamedType&>(type), to);
        case Type::Json: *static_cast<json::value*>(to) = from; return;
        case Type::Class: return ReadClass(from, static_cast<const ClassType&>(type), to);
    }
}

void ValueReader::ReadNumber(const json::value& from, const Type& type, void* to) {
    if (from.is_null()) return void(std::memset(to, 0, type.size));
    if (type.kind == Type::Float && from.is_number()) {
        double number = from.to_number<double>();
        if (type.size == sizeof number && std::isfinite(number))
            return void(std::memcpy(to, &number, sizeof number));
        float less = float(number);
        // Too large for a float, such as 1e39, becomes infinite here and is reported below rather
        // than stored.
        if (std::isfinite(less)) return void(std::memcpy(to, &less, sizeof less));
    } else if (from.is_string()   ? ParseText(from.get_string(), type, to)
               : from.is_int64()  ? ParseText(std::to_string(from.get_int64()), type, to)
               : from.is_uint64() ? ParseText(std::to_string(from.get_uint64()), type, to)
                                  : false) {
        return;
    } else if (from.is_double() && std::trunc(from.get_double()) == from.get_double() &&
               std::abs(from.get_double()) < 1e15) {  // 5.0 is a whole number too
        // The limit of 1e15 keeps the cast within int64_t and below 2^53, where a double holds
        // whole numbers exactly. 5.0 becomes "5" and is parsed like any integer; 5.5 fails the
        // trunc test and is reported.
        if (ParseText(std::to_string(int64_t(from.get_double())), type, to)) return;
    }
    Expect(type.kind == Type::Float ? "a number" : "a whole number in range", from);
}

void ValueReader::ReadEnumeration(const json::value& from, const EnumerationType& type, void* to) {
    if (from.is_null()) return type.Write(to, 0);
    // Numbers are stored as they come, without asking for a value of that number; the names matter
    // just for strings.
    if (from.is_int64()) return type.Write(to, from.get_int64());
    if (from.is_string() && ParseText(from.get_string(), type, to)) return;
    std::string names;
    for (const auto& value : type.values) names += Concat(names.empty() ? "" : ", ", value.name);
    // The joined text is a temporary that lives until Expect returns, so passing its c_str is
    // enough.
    Expect(Concat("one of ", names).c_str(), from);
}

void ValueReader::ReadNamed(const json::value& from, const NamedType& type, void* to) {
    if (!from.is_string() && !from.is_null()) return Expect("a name", from);
    const void* found = nullptr;
    // Null and the empty name both mean "none": the pointer is cleared without a message.
    if (from.is_string() && !from.get_string().empty()) {
        std::string_view name = from.get_string();
        // Counted before the search, so that a failure which `find` has already logged isn't
        // reported a second time.
        int errors = ErrorCount();
        found = type.find(name);
        if (!found) {
            if (errors == ErrorCount())
                Fail(Concat("there is no ", reflect::NameOf(*type.targetId), " ", name));
            if (type.standIn) found = type.standIn();
        }
    }
    // The target is itself a pointer, so the address is copied into it, not what it points to.
    std::memcpy(to, &found, sizeof found);
}

namespace {
// "#rrggbb" or "#rrggbbaa"
bool ParseColor(std::string_view text, Color& color) {
    if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9)) return false;
    // Alpha stays 1 when the text has just six digits.
    float parts[4] = {0, 0, 0, 1};
    for (size_t i = 1; i < text.size(); i += 2) {
        int part = 0;
        for (char digit : text.substr(i, 2)) {
            // Only characters from 'A' up are made lower case; otherwise the control character
            // 0x10 would turn into '0' and pass as a digit.
            size_t value = std::string_view("0123456789abcdef").find(char(digit | (digit >= 'A' ? 0x20 : 0)));
            if (value == std::string_view::npos) return false;
            part = part * 16 + int(value);
        }
        // Positions 1, 3, 5 and 7 give parts 0 to 3. In "#ff8800", 0x88 is 136, so green becomes
        // about 0.533.
        parts[i / 2] = float(part) / 255;
    }
    color = {parts[0], parts[1], parts[2], parts[3]};
    return true;
}
}  // namespace

void ValueReader::ReadClass(const json::value& from, const ClassType& type, void* to) {
    if (from.is_object()) return ReadMembers(from.get_object(), type, to);
    if (from.is_null()) {
        // Null resets the object to a freshly created one. A class that can't be created or
        // assigned is left as it is.
        if (!type.assign || !type.create) return;
        void* fresh = type.create();
        type.assign(to, fresh);
        type.destroy(fresh);
        return;
    }
    if (&type == &TypeOf<Color>() && from.is_string() &&
        ParseColor(from.get_string(), *static_cast<Color*>(to)))
        return;
    const auto& members = type.Members();
    // A shorter list is fine: the members it doesn't reach keep their values. Inherited members
    // take the first places.
    if (from.is_array() && type.isTuple && from.get_array().size() <= members.size()) {
        for (size_t i = 0; i < from.get_array().size(); ++i)
            ReadStep(members[i].name, 0, from.get_array()[i], members[i].type(), members[i].In(to));
        return;
    }
    Expect(&type == &TypeOf<Color>() ? "a colour such as #ff8800"
           : type.isTuple            ? "a list of its parts"
                                     : "an object",
           from);
}

// Goes through the names in the JSON, not the members of the class, so whatever isn't mentioned
// keeps its value.
void ValueReader::ReadMembers(const json::object& from, const ClassType& type, void* to) {
    for (const auto& [name, value] : from) {
        // A setter is preferred to writing the member directly, so that its code runs on the new
        // value.
        if (const Method* setter = FindSetter(type, name)) {
            const Type& valueType = setter->parameters[0]();
            // Holds the untyped value with its type's own `destroy`, so it is released even if
            // reading it throws.
            std::shared_ptr<void> read(valueType.create(), valueType.destroy);
            ReadStep(name, 0, value, valueType, read.get());
            Value argument(valueType, read.get());
            // In moves the pointer to the part of the object where the method was declared, which
            // may be a base at another offset.
            setter->call(setter->In(to), &argument);
        } else if (const Member* member = FindMember(type, name)) {
            ReadStep(member->name, 0, value, member->type(), member->In(to));
        }
    }
}
