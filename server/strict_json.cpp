/*
 * Checks JSON from outside against a type and reads it into an object, answering the first misfit
 * with its place. ShapeCheck first walks the value and the type together and writes nothing; only
 * when it finds no misfit does Reader fill the target, and report what is out of range or
 * malformed. ShapeCheck puts the place together on the way back out of its recursion.
 */
#include "server/strict_json.h"
#include <algorithm>
#include "base/reflect/value_reader.h"
#include "base/text.h"

namespace json = boost::json;

namespace {
constexpr size_t longestText = 4096;  // bytes, in arguments
constexpr size_t longestList = 256;

// But for line breaks. JSON writes each of them in six characters, so they would swell all answers that hold
// them.
bool HoldsControls(std::string_view text) {
    // Unsigned, for a signed char would make the bytes of a UTF-8 letter negative and so less than
    // a space.
    return std::ranges::any_of(text, [](unsigned char c) { return c < ' ' && c != '\n'; });
}

// Holds the kinds of all values against their types. Ranges and text forms are left to the reading.
class ShapeCheck {
public:
    explicit ShapeCheck(Strictness strictness) : _isArguments(strictness == Strictness::Arguments) {}

    // None when the value fits. Lists, maps, optionals and classes call it again for what they
    // hold, and the first misfit ends the walk.
    std::optional<Misfit> Of(const json::value& value, const Type& type) const {
        switch (type.kind) {
            case Type::Bool: return Unless(value.is_bool(), "must be true or false");
            case Type::Integer:
                // Boost.JSON keeps whole numbers above the int64 range as uint64. 5.0 is a double
                // there, and refused.
                return Unless(value.is_int64() || value.is_uint64(), "must be a whole number");
            case Type::Float: return Unless(value.is_number(), "must be a number");
            case Type::Text:
                if (!_isArguments && value.is_structured()) return {};  // a file may spell out a text of JSON
                [[fallthrough]];
            case Type::TextForm:
                if (!value.is_string()) return Misfit{{}, "must be a text"};
                if (!_isArguments) return {};
                if (HoldsControls(value.get_string())) return Misfit{{}, "holds a control character"};
                // Counted in bytes: 4096 still fit, and a letter of two bytes counts twice.
                return Unless(value.get_string().size() <= longestText, "is too long");
            case Type::Enumeration: return OfEnumeration(value, static_cast<const EnumerationType&>(type));
            case Type::List: return OfList(value, static_cast<const ListType&>(type).element());
            case Type::Map: return OfMap(value, static_cast<const MapType&>(type).element());
            case Type::Optional:
                if (value.is_null()) return {};
                return Of(value, static_cast<const OptionalType&>(type).element());
            case Type::Class: return OfClass(value, static_cast<const ClassType&>(type));
            case Type::Json: return {};
            case Type::Reference:
            case Type::Named: break;
        }
        return Misfit{{}, "can't come from outside"};
    }

private:
    bool _isArguments;

    static std::optional<Misfit> Unless(bool fits, const char* what) {
        return fits ? std::nullopt : std::optional(Misfit{{}, what});
    }

    // Puts one step before the place that the levels below have found. For "Count" in the fourth
    // item, "[3]" gives "[3].Count", and "Items" then gives "Items[3].Count", without a dot before
    // a bracket.
    static Misfit Below(std::string_view step, Misfit misfit) {
        bool needsDot = !misfit.place.empty() && misfit.place[0] != '[';
        misfit.place = Concat(step, needsDot ? "." : "", misfit.place);
        return misfit;
    }

    std::optional<Misfit> OfEnumeration(const json::value& value, const EnumerationType& type) const {
        bool isKnown = value.is_int64()
                           ? type.Find(value.get_int64()) != nullptr
                           : value.is_string() && type.Find(std::string_view(value.get_string()));
        return Unless(isKnown, "is none of its values");
    }

    std::optional<Misfit> OfList(const json::value& value, const Type& element) const {
        if (!value.is_array()) return Misfit{{}, "must be a list"};
        const json::array& list = value.get_array();
        if (_isArguments && list.size() > longestList) return Misfit{{}, "is too long"};
        for (size_t i = 0; i < list.size(); ++i)
            if (auto misfit = Of(list[i], element)) return Below(Concat("[", i, "]"), *misfit);
        return {};
    }

    std::optional<Misfit> OfMap(const json::value& value, const Type& element) const {
        if (!value.is_object()) return Misfit{{}, "must be an object"};
        if (_isArguments && value.get_object().size() > longestList) return Misfit{{}, "is too long"};
        for (const auto& [key, entry] : value.get_object())
            if (auto misfit = Of(entry, element)) return Below(key, *misfit);
        return {};
    }

    std::optional<Misfit> OfClass(const json::value& value, const ClassType& type) const {
        // In a file, the form of a tuple is left to Reader.
        if (type.isTuple && !_isArguments) return {};
        if (!value.is_object()) return Misfit{{}, "must be an object"};
        const json::object& object = value.get_object();
        for (const Member& member : type.Members()) {
            if (!member.isPublic) continue;
            if (const json::value* found = object.if_contains(member.name)) {
                if (auto misfit = Of(*found, member.type())) return Below(member.name, *misfit);
            } else if (_isArguments && member.type().kind != Type::Optional) {
                return Misfit{std::string(member.name), "is missing"};
            }
        }
        if (_isArguments) return {};  // the game also sends what its records only compute
        for (const auto& [key, entry] : object)
            if (!type.Find(key)) return Misfit{key, "is not known"};
        return {};
    }
};

// Fail returns instead of throwing, so more than one failure may come; the first is kept.
class Reader : public ValueReader {
public:
    std::optional<Misfit> misfit;  // the first one

protected:
    // The message is dropped, as it might quote the value, which a Misfit must not do.
    void Fail(const std::string&) override {
        if (!misfit) misfit = Misfit{Place(), "is out of range, or of a wrong form"};
    }
    // Does nothing: a reference keeps what the target had.
    void ReadReference(const json::value&, const ReferenceType&, void*) override {}
    // A member that isn't public is not found, so JSON can't set it by its name.
    const Member* FindMember(const ClassType& type, std::string_view name) override {
        auto found = std::ranges::find(type.Members(), name, &Member::name);
        return found != type.Members().end() && found->isPublic ? &*found : nullptr;
    }
};
}  // namespace

std::optional<Misfit> ReadStrictly(const json::value& from, const Type& type, void* to,
                                   Strictness strictness) {
    if (auto misfit = ShapeCheck(strictness).Of(from, type)) return misfit;
    Reader reader;
    reader.Read(from, type, to);
    // By now the target may be filled in part, so it is not to be used when there is a misfit.
    return reader.misfit;
}
