#pragma once
#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>
#include <cstddef>

// One description of a class serves scene files, JSON and look-up by name:
//
//     BOOST_DESCRIBE_CLASS(BallCounter, (Behaviour), (public members), (protected ones), (private ones))
//
// - Behaviours, assets, and whatever else is made by its name also need REGISTER(BallCounter) at the end of
//   their source file (base/register.h).
// - Plain records need nothing more: describe them as above, or after the struct with
//   BOOST_DESCRIBE_STRUCT(Record, (), (members)), and hand them to FromJson and ToJson (base/json.h).
// - Enumerations: BOOST_DESCRIBE_ENUM(Ease, Linear, InQuad).
//
// Listed methods can be called by name; a pair Score/SetScore is a property. Where the outside world's name
// is a word of C++, add an underscore: `int default_` is "default". A list ends at 52 names. These two go on:

// As BOOST_DESCRIBE_CLASS, with two lists of public members.
#define DESCRIBE_LONG_CLASS(C, Bases, Public, MorePublic, Protected, Private)                   \
    BOOST_DESCRIBE_MAYBE_UNUSED friend BOOST_DESCRIBE_BASES_(C BOOST_DESCRIBE_PP_UNPACK Bases)  \
        BOOST_DESCRIBE_MAYBE_UNUSED friend inline auto                                          \
        boost_public_member_descriptor_fn(C**) {                                                \
        return boost::describe::detail::member_descriptor_fn_impl<boost::describe::mod_public>( \
            0 DESCRIBE_EACH(C BOOST_DESCRIBE_PP_UNPACK Public)                                  \
                DESCRIBE_EACH(C BOOST_DESCRIBE_PP_UNPACK MorePublic));                          \
    }                                                                                           \
    BOOST_DESCRIBE_MAYBE_UNUSED friend BOOST_DESCRIBE_PROTECTED_MEMBERS_(                       \
        C BOOST_DESCRIBE_PP_UNPACK Protected)                                                   \
        BOOST_DESCRIBE_MAYBE_UNUSED friend BOOST_DESCRIBE_PRIVATE_MEMBERS_(                     \
            C BOOST_DESCRIBE_PP_UNPACK Private)
#define DESCRIBE_EACH(...) BOOST_DESCRIBE_PP_FOR_EACH(BOOST_DESCRIBE_MEMBER_IMPL, __VA_ARGS__)

// As BOOST_DESCRIBE_ENUM, for any number of names.
#define DESCRIBE_LONG_ENUM(E, ...)                                     \
    inline LongEnum<E> DescribeLongEnum(E) {                           \
        using enum E;                                                  \
        static constexpr E values[] = {__VA_ARGS__};                   \
        return {#__VA_ARGS__, values, sizeof values / sizeof *values}; \
    }
template <class E>
struct LongEnum {
    const char* names;  // "Brick, HalfBrick"
    const E* values;
    size_t count;
};
