#pragma once
#include <optional>
#include <string>
#include "base/describe.h"

// A member of the social network, with the secret that proves it.
struct KeptPerson {
    std::string Id, Name, Key;
    BOOST_DESCRIBE_CLASS(KeptPerson, (), (Id, Name, Key), (), ())
};

// The person who is offered in this data folder, for the present server. His key is the only way into a
// linked account, and a player may put another one in its place by hand. So everybody who was ever here is
// also kept in a file that ends in his id, which nothing overwrites. Both throw std::system_error when the
// disk refuses.
namespace PersonFile {
std::optional<KeptPerson> Read();
void Write(const KeptPerson& person);
std::string Path();
}  // namespace PersonFile
