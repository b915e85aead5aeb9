#pragma once
#include <string>

// Names for those who have none.
class ResourcesManager {
public:
    static std::string LoadBotName();  // "Guest_4FA91C", or now and then a first name
};
