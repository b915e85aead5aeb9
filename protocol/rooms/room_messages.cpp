/*
 * Turns requests and messages of the rooms into JSON and back, and applies changes to a table of
 * properties. Writer walks the described public members of a record and leaves out those at their
 * default; Reader fills a fresh record, so that what was left out has its default again. Both
 * choose an overload by the member's type, so a new kind of member needs one in each. A text that
 * doesn't fit gives no record at all.
 */
#include "protocol/rooms/room_messages.h"
#include <bit>
#include <boost/describe/members.hpp>
#include <boost/json/monotonic_resource.hpp>
#include <boost/json/parse.hpp>
#include <boost/json/serialize.hpp>
#include <boost/mp11/algorithm.hpp>
#include <utility>
#include "base/codec/base64.h"

namespace json = boost::json;

namespace rooms {
namespace {
// The position is the index of the alternative in Value. Writer takes the tag by that index and
// the cases in Reader use the same numbers, so all three change together. The first is never
// written, as None becomes null.
constexpr const char* tags[] = {"", "bool", "byte", "int", "float", "text", "custom"};  // in a Value's order

template <class T>
concept Record = boost::describe::has_describe_members<T>::value;
// Enums count as numbers and travel as their numeric value. A bool has its own overloads, as JSON
// has its own form for it.
template <class T>
concept Number = (std::is_integral_v<T> && !std::is_same_v<T, bool>) || std::is_enum_v<T>;
template <class T>
using MembersOf = boost::describe::describe_members<T, boost::describe::mod_public>;

// A member that has its default is left out.
template <class T>
bool IsDefault(const T& value, const T& standard) {
    // Strings and containers are left out when empty, and optionals when they hold nothing,
    // whatever the standard record has. Such a member therefore needs an empty default to come
    // back as it was.
    if constexpr (requires { value.empty(); })
        return value.empty();
    else if constexpr (requires { value.has_value(); })
        return !value;
    else
        return value == standard;
}

struct Writer {
    std::string text;

    void Put(None) { text += "null"; }
    void Put(bool flag) { text += flag ? "true" : "false"; }
    void Put(Number auto number) { text += std::to_string(int64_t(number)); }
    // 1.0f is written as 1065353216. This also carries infinities and NaN, for which JSON has no
    // number.
    void Put(float number) { Put(std::bit_cast<uint32_t>(number)); }  // so that it arrives bit for bit
    // The serializer adds the quotes and escapes what JSON demands.
    void Put(const std::string& words) { text += json::serialize(json::string_view(words)); }
    // Writes two elements, so that the array around them has three: the tag, the type and the
    // bytes in Base64.
    void Put(const Custom& custom) {
        Put(custom.type);
        text.append(",\"").append(ToBase64(custom.bytes)) += '"';
    }

    void Put(const Value& value) {
        // None has no tag and no array around it.
        if (value.index() == 0) return Put(None{});
        text.append("[\"").append(tags[value.index()]) += "\",";
        std::visit([this](const auto& inner) { Put(inner); }, value);
        text += ']';
    }

    void Put(const Properties& table) {
        text += '{';
        for (const auto& [key, value] : table) {
            Separate();
            Put(key);
            text += ':';
            Put(value);
        }
        text += '}';
    }

    template <class T>
    void Put(const std::optional<T>& value) {
        // The optional must hold something. For a record's members IsDefault has seen to that
        // before.
        Put(*value);
    }

    template <class T>
    void Put(const std::vector<T>& list) {
        text += '[';
        for (const T& item : list) {
            Separate();
            Put(item);
        }
        text += ']';
    }

    template <Record T>
    void Put(const T& record) {
        // One default record for each T, made at first use and then only read. It tells which
        // members can be left out.
        static const T standard;
        text += '{';
        boost::mp11::mp_for_each<MembersOf<T>>([&](auto member) {
            if (IsDefault(record.*member.pointer, standard.*member.pointer)) return;
            Separate();
            text.append("\"").append(member.name) += "\":";
            Put(record.*member.pointer);
        });
        text += '}';
    }

    void Separate() {
        // A comma is due unless a bracket has just been opened. The callers add that bracket
        // first, so text is never empty here. A string that ends in a bracket does no harm, as its
        // closing quote comes last.
        if (text.back() != '{' && text.back() != '[') text += ',';
    }
};

// Each answers whether the JSON has the form of its target.
struct Reader {
    static bool Get(const json::value& from, bool& flag) {
        if (from.is_bool()) flag = from.get_bool();
        return from.is_bool();
    }

    template <Number T>
    static bool Get(const json::value& from, T& number) {
        using Plain = typename std::conditional_t<std::is_enum_v<T>, std::underlying_type<T>,
                                                  std::type_identity<T>>::type;
        // The range is checked before the cast, so 256 for an unsigned 8-bit number is refused,
        // not wrapped to 0. A number with a fraction or exponent is refused as well. An enum is
        // held to the range of its underlying type, not to its enumerators.
        if (!from.is_int64() || !std::in_range<Plain>(from.get_int64())) return false;
        number = T(from.get_int64());
        return true;
    }

    static bool Get(const json::value& from, float& number) {
        uint32_t bits = 0;
        bool fits = Get(from, bits);
        number = std::bit_cast<float>(bits);
        return fits;
    }

    static bool Get(const json::value& from, std::string& words) {
        if (from.is_string()) words = from.get_string().subview();
        return from.is_string();
    }

    static bool Get(const json::value& from, Value& value) {
        // Leaves a fresh Value at None. In a table of changes that entry has a meaning: Apply
        // erases the key.
        if (from.is_null()) return true;
        const json::array* parts = from.if_array();
        if (!parts || parts->size() < 2 || !parts->front().is_string()) return false;
        const json::value& inner = (*parts)[1];
        // An unknown tag gives the length of the array, 7, and the empty tag gives 0; both end in
        // the default case.
        switch (std::ranges::find(tags, std::string_view(parts->front().get_string())) - tags) {
            // emplace selects the alternative first, then Get fills it. After a failure the value
            // is half made, which is harmless because ReadWhole drops the whole record.
            case 1: return Get(inner, value.emplace<1>());
            case 2: return Get(inner, value.emplace<2>());
            case 3: return Get(inner, value.emplace<3>());
            case 4: return Get(inner, value.emplace<4>());
            case 5: return Get(inner, value.emplace<5>());
            case 6: return parts->size() == 3 && GetCustom(inner, parts->back(), value.emplace<6>());
            default: return false;
        }
    }

    static bool GetCustom(const json::value& type, const json::value& base64, Custom& custom) {
        // Anything but a string is treated like text that can't be decoded.
        auto bytes = base64.is_string() ? FromBase64(base64.get_string()) : std::nullopt;
        if (bytes) custom.bytes = std::move(*bytes);
        return bytes && Get(type, custom.type);
    }

    static bool Get(const json::value& from, Properties& table) {
        return from.is_object() && std::ranges::all_of(from.get_object(), [&](const auto& pair) {
                   // The subscript creates the entry that is then filled; the first misfit ends
                   // the walk.
                   return Get(pair.value(), table[std::string(pair.key())]);
               });
    }

    template <class T>
    static bool Get(const json::value& from, std::optional<T>& value) {
        // A null doesn't stand for an empty optional: it goes to the reader of T, and only a Value
        // accepts it. To say none, the member is left out.
        return Get(from, value.emplace());
    }

    template <class T>
    static bool Get(const json::value& from, std::vector<T>& list) {
        return from.is_array() && std::ranges::all_of(from.get_array(), [&](const json::value& item) {
                   return Get(item, list.emplace_back());
               });
    }

    template <Record T>
    static bool Get(const json::value& from, T& record) {
        if (!from.is_object()) return false;
        bool fits = true;
        for (const auto& pair : from.get_object())
            boost::mp11::mp_for_each<MembersOf<T>>([&](auto member) {
                // A name that no member has is passed over, so a peer may send members that this
                // side doesn't know. A known name with a wrong form makes the whole record unfit.
                if (pair.key() == member.name) fits &= Get(pair.value(), record.*member.pointer);
            });
        return fits;
    }
};

template <class T>
std::string WriteWhole(const T& record) {
    Writer writer;
    writer.Put(record);
    // Without std::move the text would be copied, since a member of a local object isn't moved on
    // return by itself.
    return std::move(writer.text);
}

template <class T>
std::optional<T> ReadWhole(std::string_view text) {
    unsigned char space[2048];  // enough for an aim, which is most of all messages
    // Takes from the array first and from the heap when that is used up. It has to be declared
    // before the parsed value, which lives in it and must be destroyed first.
    json::monotonic_resource memory(space);
    boost::system::error_code error;
    json::value parsed = json::parse(text, error, &memory);
    std::optional<T> record;
    // Reader may have filled a part before it failed, so the record is emptied.
    if (error || !Reader::Get(parsed, record)) record.reset();
    return record;
}
}  // namespace

// Keys that changes doesn't mention stay as they are. The two must be different objects, because
// erasing from the table being walked would invalidate the loop.
void Apply(Properties& table, const Properties& changes) {
    for (const auto& [key, value] : changes) {
        if (std::holds_alternative<None>(value))
            table.erase(key);
        else
            table[key] = value;
    }
}

// WriteWhole adds no mark of the record's type, so the receiver has to know whether to call
// ReadRequest or ReadMessage.
std::string Write(const Request& request) { return WriteWhole(request); }
std::string Write(const Message& message) { return WriteWhole(message); }
std::optional<Request> ReadRequest(std::string_view text) { return ReadWhole<Request>(text); }
std::optional<Message> ReadMessage(std::string_view text) { return ReadWhole<Message>(text); }

}  // namespace rooms
