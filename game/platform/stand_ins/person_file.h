#pragma once
#include <optional>
#include <string>
#include "base/describe.h"

// A member of the social network, with the secret that proves it.
struct KeptPerson {
    std::string Id, Name, Key;
    BOOST_DESCRIBE_CLASS(KeptPerson, (), (Id, Name, Key), (), ())
};

// The one person that this data folder holds for the present server. His key is the only way into a linked
// account, so no file is ever overwritten. Both throw std::system_error when the disk refuses.
namespace PersonFile {
std::optional<KeptPerson> Read();
void Write(const KeptPerson& person);  // the one before goes to a file that ends in his id
std::string Path();
}  // namespace PersonFile
