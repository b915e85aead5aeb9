#pragma once
#include <bit>
#include <boost/describe/members.hpp>
#include <boost/mp11/algorithm.hpp>
#include <concepts>
#include <string>
#include <vector>
#include "match/aiming/aim_recorder.h"
#include "profile/player_props.h"
#include "pvp/online/game.h"
#include "pvp/wire/custom_types.h"

// What the writer and the reader of object streams share: the records, and the classes that may travel. A
// stream is header, library, root, arrays, end. Numbers stand bare, texts and objects in place; an array's
// member holds a reference, and its record follows the root.
namespace ObjectStream {
static_assert(std::endian::native == std::endian::little, "Numbers are copied as they lie in memory");

constexpr size_t largest = 64 << 10;  // bytes
constexpr int32_t rootId = 1;
constexpr std::string_view libraryName = "Brickvolley";

enum class Record : uint8_t {
    Header = 0x00,
    FurtherObject = 0x01,
    FirstObject = 0x05,
    Text = 0x06,
    OtherArray = 0x07,
    Reference = 0x09,
    None = 0x0A,
    End = 0x0B,
    Library = 0x0C,
    PrimitiveArray = 0x0F
};
enum class TypeByte : uint8_t { Primitive = 0, Text = 1, SystemClass = 3, Class = 4, PrimitiveArray = 7 };

using Grid = std::vector<std::vector<int>>;
using Models = std::vector<ArenaObjectModelPtr>;

// A string that travels as an array, not as a text.
template <class String>
struct ByteArray {
    using value_type = char;
    String& bytes;
};

template <class T>
constexpr uint8_t primitiveCode = 0;
template <>
inline constexpr uint8_t primitiveCode<char> = 0x02;
template <>
inline constexpr uint8_t primitiveCode<bool> = 0x01;
template <>
inline constexpr uint8_t primitiveCode<uint8_t> = 0x02;
template <>
inline constexpr uint8_t primitiveCode<int32_t> = 0x08;
template <>
inline constexpr uint8_t primitiveCode<float> = 0x0B;

template <class T>
constexpr std::string_view className;
template <>
inline constexpr std::string_view className<NetworkMove> = "NetworkMove";
template <>
inline constexpr std::string_view className<NetworkSkill> = "NetworkSkill";
template <>
inline constexpr std::string_view className<PlayerPropsContainer> = "PlayerPropsContainer";
template <>
inline constexpr std::string_view className<PlayerProps> = "PlayerProps";
template <>
inline constexpr std::string_view className<Game> = "Game";
template <>
inline constexpr std::string_view className<PlayerModel> = "Player";
template <>
inline constexpr std::string_view className<PlayerBoard> = "PlayerBoard";
template <>
inline constexpr std::string_view className<PlayerType> = "PlayerType";
template <>
inline constexpr std::string_view className<ObjectType> = "ObjectType";
template <>
inline constexpr std::string_view className<ArenaObjectModel> = "ArenaObjectModel";
template <>
inline constexpr std::string_view className<BrickObjectModel> = "BrickObjectModel";

template <class T>
concept Primitive = primitiveCode<T>
!= 0;
template <class T>
concept Class = !className<T>.empty();

// Calls visit(name, member) in the order of the wire. The object may be const.
template <class T, class Visit>
void ForEachMember(T& object, Visit visit) {
    using Plain = std::remove_const_t<T>;
    if constexpr (std::is_enum_v<Plain>) {
        auto number = int32_t(object);
        visit("value__", number);
        if constexpr (!std::is_const_v<T>) object = T(number);
    } else if constexpr (std::derived_from<Plain, ArenaObjectModel>) {
        visit("Type", object.Type);
        visit("PositionX", object.PositionX);
        visit("PositionY", object.PositionY);
        visit("ValueS", object.Value);
        visit("MaxValue", object.MaxValue);
        visit("Rotation", object.Rotation);
        visit("Frozen", object.Frozen);
    } else if constexpr (std::same_as<Plain, PlayerBoard>) {
        visit("objects", object.objects);
    } else if constexpr (std::same_as<Plain, PlayerPropsContainer>) {
        ByteArray<std::remove_reference_t<decltype((object.texture))>> texture{object.texture};
        visit("texture", texture);
        visit("props", object.props);
    } else {
        using Members = boost::describe::describe_members<Plain, boost::describe::mod_public>;
        boost::mp11::mp_for_each<Members>([&](auto member) { visit(member.name, object.*member.pointer); });
    }
}

// Numbers and the bytes of enumerations as they are; a text behind its length, 7 bits a byte.
template <class... Parts>
std::string Bytes(const Parts&... parts) {
    std::string bytes;
    auto add = [&]<class Part>(const Part& part) {
        if constexpr (std::is_arithmetic_v<Part> || std::is_enum_v<Part>) {
            bytes.append(reinterpret_cast<const char*>(&part), sizeof part);
        } else {
            size_t length = std::string_view(part).size();
            for (; length >= 0x80; length >>= 7) bytes += char(length | 0x80);
            (bytes += char(length)) += part;
        }
    };
    (add(parts), ...);
    return bytes;
}

inline std::string Header() { return Bytes(Record::Header, rootId, -1, 1, 0); }

// The type byte of a member or of an array's items, followed by its extra.
template <class T>
std::string TypeOf(int32_t library) {
    if constexpr (Primitive<T>)
        return Bytes(TypeByte::Primitive, primitiveCode<T>);
    else if constexpr (Class<T>)
        return Bytes(TypeByte::Class, className<T>, library);
    else if constexpr (std::same_as<T, std::string>)
        return Bytes(TypeByte::Text);
    else if constexpr (std::same_as<T, Grid>)
        return Bytes(TypeByte::SystemClass, "System.Int32[][]");
    else if constexpr (std::same_as<T, Models>)
        return Bytes(TypeByte::Class, "ArenaObjectModel[]", library);
    else if constexpr (std::same_as<T, ArenaObjectModelPtr>)
        return TypeOf<ArenaObjectModel>(library);
    else
        return Bytes(TypeByte::PrimitiveArray, primitiveCode<typename T::value_type>);
}

// What stands between the id of a class's first object and its values.
template <Class T>
std::string Description(int32_t library) {
    int32_t count = 0;
    std::string names, types, extras;
    const T sample{};
    ForEachMember(sample, [&]<class Member>(const char* name, const Member&) {
        std::string type = TypeOf<Member>(library);
        ++count;
        names += Bytes(name);
        types += type[0];
        extras += type.substr(1);
    });
    return Bytes(className<T>, count) + names + types + extras + Bytes(library);
}

// What stands between the id of an array that holds no primitives and its length: its kind, and one
// dimension.
template <class Item>
std::string ArrayKind() {
    bool holdsArrays = !std::same_as<Item, ArenaObjectModelPtr>;
    return Bytes(holdsArrays, 1);
}
}  // namespace ObjectStream
