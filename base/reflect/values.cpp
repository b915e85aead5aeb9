/*
 * Builds the descriptions of numbers, texts, JSON values and small groups of numbers, and hands
 * them out through TypeOf. Each is made on the first call for its type and kept for the rest of
 * the run, so a reference to it stays valid. A group names its number type by function, so that
 * description is made only when it is asked for.
 */
#include <boost/json/value.hpp>
#include "base/math/vector.h"
#include "base/register.h"

// The types that everyone uses, described once.

namespace {
template <class T>
const Type* MakeInteger(const char* name) {
    auto* type = new IntegerType(std::is_signed_v<T>);
    reflect::SetBasics<T>(*type);
    type->name = name;
    return type;
}

template <class T>
const Type* MakeSimple(Type::Kind kind, const char* name) {
    auto* type = new Type(kind);
    reflect::SetBasics<T>(*type);
    type->name = name;
    return type;
}

// T must consist of nothing but Number fields in the order of the names, as offsets are counted
// out here and not taken from T.
template <class T, class Number>
const Type* MakeTuple(const char* name, std::initializer_list<std::string_view> members) {
    static_assert(sizeof(T) % sizeof(Number) == 0);
    auto* type = new ClassType;
    reflect::SetBasics<T>(*type);
    type->name = name;
    type->isTuple = true;
    // For z of Vector3 two members are already there, so the offset is 2 * 4 = 8 bytes.
    for (std::string_view member : members)
        type->ownMembers.push_back(
            {member, true, ptrdiff_t(type->ownMembers.size() * sizeof(Number)), &TypeOf<Number>});
    return type;
}
}  // namespace

// A make with commas outside round brackets, as in MakeTuple<Vector2, float>, needs brackets
// around it, or it would be split into several macro arguments.
#define DESCRIBE_VALUE(T, make)         \
    template <>                         \
    const Type& TypeOf<T>() {           \
        static const Type* type = make; \
        return *type;                   \
    }

DESCRIBE_VALUE(bool, MakeSimple<bool>(Type::Bool, "bool"))
DESCRIBE_VALUE(char, MakeInteger<char>("char"))
DESCRIBE_VALUE(signed char, MakeInteger<signed char>("signed char"))
DESCRIBE_VALUE(unsigned char, MakeInteger<unsigned char>("unsigned char"))
DESCRIBE_VALUE(short, MakeInteger<short>("short"))
DESCRIBE_VALUE(unsigned short, MakeInteger<unsigned short>("unsigned short"))
DESCRIBE_VALUE(int, MakeInteger<int>("int"))
DESCRIBE_VALUE(unsigned, MakeInteger<unsigned>("unsigned"))
DESCRIBE_VALUE(long, MakeInteger<long>("long"))
DESCRIBE_VALUE(unsigned long, MakeInteger<unsigned long>("unsigned long"))
DESCRIBE_VALUE(long long, MakeInteger<long long>("long long"))
DESCRIBE_VALUE(unsigned long long, MakeInteger<unsigned long long>("unsigned long long"))
DESCRIBE_VALUE(float, MakeSimple<float>(Type::Float, "float"))
DESCRIBE_VALUE(double, MakeSimple<double>(Type::Float, "double"))
DESCRIBE_VALUE(std::string, MakeSimple<std::string>(Type::Text, "text"))
DESCRIBE_VALUE(boost::json::value, MakeSimple<boost::json::value>(Type::Json, "JSON"))
DESCRIBE_VALUE(Vector2, (MakeTuple<Vector2, float>("Vector2", {"x", "y"})))
DESCRIBE_VALUE(Vector3, (MakeTuple<Vector3, float>("Vector3", {"x", "y", "z"})))
DESCRIBE_VALUE(Vector2d, (MakeTuple<Vector2d, double>("Vector2d", {"x", "y"})))
DESCRIBE_VALUE(Color, (MakeTuple<Color, float>("Color", {"r", "g", "b", "a"})))
DESCRIBE_VALUE(Rect, (MakeTuple<Rect, float>("Rect", {"x", "y", "width", "height"})))
