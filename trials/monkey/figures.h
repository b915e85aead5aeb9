#pragma once
#include <cstdint>
#include <string>

struct Diary;
class Random;
struct Sections;

// The host's figures: a copy of content/data, in which he changes one now and then. A change counts from the
// server's next start.
class Figures {
public:
    // Where a copy is already, it stays as it is. The diary hears which arenas he closes.
    Figures(std::string contentFolder, Diary& diary);

    const std::string& ContentFolder() const { return _folder; }
    std::string Change(Random& chance, int64_t now);  // answers what he has changed

    static std::string DigestOf(const Sections& figures);

private:
    std::string _folder;
    Diary& _diary;
};
