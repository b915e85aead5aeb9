/*
 * Turns described values into JSON text and back. Append walks a value by the kind of its type and
 * calls itself for what lists, maps, optionals and classes contain, adding to one string. Reading
 * parses the whole text first, then lets RecordReader carry the parsed value into a trial object;
 * where the type can create one, the target is touched only after a trial without errors. The type
 * descriptions decide which members and methods take part.
 */
#include "base/json.h"
#include <algorithm>
#include <boost/json/parser.hpp>
#include <boost/json/serialize.hpp>
#include <cmath>
#include <memory>
#include "base/json_text.h"
#include "base/reflect/value_reader.h"
#include "base/text.h"
#include "base/value.h"

namespace json = boost::json;

namespace {
class RecordReader : public ValueReader {
public:
    std::string error;  // the first one

protected:
    void Fail(const std::string& what) override {
        std::string place = Place();
        if (error.empty()) error = place.empty() ? what : Concat(place, " ", what);
    }
    void ReadReference(const json::value&, const ReferenceType&, void*) override {}  // objects stay at home
    const Member* FindMember(const ClassType& type, std::string_view name) override {
        const Member* member = type.Find(name);
        // A member that isn't public looks like one that doesn't exist, so a text can't set it
        // directly.
        return member && member->isPublic ? member : nullptr;
    }
    const Method* FindSetter(const ClassType& type, std::string_view name) override {
        return type.FindSetter(name);
    }
};

void Append(std::string& text, const Type& type, const void* value);

void AppendName(std::string& text, std::string_view name) {
    // The last character tells whether a comma is due: only right after the opening brace is there
    // none. The text must therefore already hold that brace.
    if (text.back() != '{') text += ',';
    text += json::serialize(json::string_view(name));
    text += ':';
}

void AppendMembers(std::string& text, const ClassType& type, const void* object) {
    const auto& members = type.Members();
    const auto& methods = type.Methods();
    text += '{';
    // `place` is the number of members before a method, so with members a and b a getter of place
    // 1 is written between them. The loop runs one step past the last member for getters declared
    // at the end, and it needs the methods sorted by place.
    for (size_t i = 0, method = 0; i <= members.size(); ++i) {
        for (; method < methods.size() && methods[method].place == i; ++method) {
            if (!methods[method].isGetter) continue;
            AppendName(text, methods[method].name);
            Value value = methods[method].call(methods[method].In(object), nullptr);
            if (value.IsNone() || value.Target())
                text += "null";
            else
                Append(text, *value.GetType(), value.Data());
        }
        if (i == members.size() || !members[i].isPublic) continue;
        AppendName(text, members[i].name);
        Append(text, members[i].type(), members[i].In(object));
    }
    text += '}';
}

void Append(std::string& text, const Type& type, const void* value) {
    switch (type.kind) {
        case Type::Bool: text += *static_cast<const bool*>(value) ? "true" : "false"; return;
        case Type::Integer: text += TextOf(type, value); return;
        case Type::Float: {
            std::string number = TextOf(type, value);
            // The last character is enough for the test, since inf and nan end in a letter.
            text += std::isdigit(number.back()) ? number : "null";  // JSON knows no infinity
            return;
        }
        case Type::Text:
        case Type::TextForm: text += json::serialize(json::string_view(TextOf(type, value))); return;
        case Type::Enumeration:
            text += std::to_string(static_cast<const EnumerationType&>(type).Read(value));
            return;
        case Type::List: {
            const auto& list = static_cast<const ListType&>(type);
            const Type& element = list.element();
            text += '[';
            list.each(value, [&](const void* each) {
                if (text.back() != '[') text += ',';
                Append(text, element, each);
            });
            text += ']';
            return;
        }
        case Type::Map: {
            const auto& map = static_cast<const MapType&>(type);
            const Type& element = map.element();
            text += '{';
            map.each(value, [&](std::string_view key, const void* each) {
                AppendName(text, key);
                Append(text, element, each);
            });
            text += '}';
            return;
        }
        case Type::Optional: {
            const auto& optional = static_cast<const OptionalType&>(type);
            if (const void* inner = optional.get(value))
                Append(text, optional.element(), inner);
            else
                text += "null";
            return;
        }
        case Type::Json: text += TextOf(*static_cast<const json::value*>(value)); return;
        case Type::Class: return AppendMembers(text, static_cast<const ClassType&>(type), value);
        // Objects behind references are not followed, which also keeps a cycle of them from
        // running without end.
        case Type::Reference:
        case Type::Named: text += "null"; return;
    }
}
}  // namespace

json::value ParseJson(std::string_view text, std::string& fault, const json::parse_options& options) {
    json::parser parser({}, options);
    boost::system::error_code problem;
    const size_t read = parser.write_some(text, problem);
    // The parser stops after the first full value without an error, so whatever follows it, as in
    // {} {}, is made one here.
    if (!problem && read < text.size()) problem = json::error::extra_data;
    // The text null also gives a null value, so a caller must tell a failure by `fault`. It has to
    // be empty beforehand, for success doesn't clear it.
    if (!problem) return parser.release();
    const auto line = 1 + std::count(text.begin(), text.begin() + ptrdiff_t(read), '\n');
    fault = Concat("line ", line, ": ", problem.message());
    return nullptr;
}

bool json_detail::Read(std::string_view text, const Type& type, void* target, std::string* error) {
    std::string fault;
    const json::value value = ParseJson(text, fault);
    RecordReader reader;
    if (!fault.empty()) {
        reader.error = "no JSON: " + fault;
    } else if (type.create) {
        // Read into a fresh copy first, so that a value that doesn't fit leaves the target untouched.
        const std::unique_ptr<void, void (*)(void*)> trial(type.create(), type.destroy);
        // The trial starts as a copy of the target, so members that the text leaves out keep their
        // present values when the trial is copied back.
        if (type.assign) type.assign(trial.get(), target);
        reader.Read(value, type, trial.get());
        if (reader.error.empty()) {
            if (type.assign)
                type.assign(target, trial.get());
            else
                reader.Read(value, type, target);
        }
    } else {
        reader.Read(value, type, target);
    }
    if (error) *error = reader.error;
    return reader.error.empty();
}

std::string json_detail::Write(const Type& type, const void* value) {
    std::string text;
    Append(text, type, value);
    return text;
}
