#pragma once
#include <string>

// What the host should hear of strangers, in server.log. They could make it say the same a million times, so
// each line comes only the first time in an hour, the tenth, the hundredth. Any thread.
namespace Guestbook {
void Note(const std::string& what);
}
