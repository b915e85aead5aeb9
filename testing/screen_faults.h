#pragma once
#include <string>
#include <vector>

// What a careful eye would object to on the screen as it is laid out now, a line for each: a text that leaves
// its box or the screen, a key in place of a text, a missing picture, a button under something else, and a
// button or a list's row that leaves its frame or the screen and can't be pulled back. It needs no window.
std::vector<std::string> FindScreenFaults();

class Object;
bool IsOnShow(const Object* element);  // not faded out, not flattened, and not on a page beside the screen
