#pragma once
#include <deque>
#include <functional>
#include <map>
#include <string>

// Whose call is next. The lines of a household take turns, and have only a few calls under way together, so
// nobody waits behind the queue of a stranger. This machine's own (an empty household) never wait.
class Turns {
public:
    void Await(const std::string& household, std::function<void()> begin);  // which may be at once
    void End(const std::string& household);                                 // of one that has begun

private:
    struct Household {
        int underWay = 0;
        std::deque<std::function<void()>> waiting;
    };
    std::map<std::string, Household> _households;
};
