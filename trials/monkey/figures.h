#pragma once
#include <string>

class Random;
struct Sections;

// The host's figures: a copy of content/data, in which he changes one now and then. A change counts from the
// server's next start.
class Figures {
public:
    explicit Figures(std::string contentFolder);  // where a copy is already, it stays as it is

    const std::string& ContentFolder() const { return _folder; }
    std::string Change(Random& chance);  // answers what he has changed

    static std::string DigestOf(const Sections& figures);

private:
    std::string _folder;
};
