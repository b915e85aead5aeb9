#pragma once
#include <string>
#include "base/ref.h"

// Values that a server sends, so that details of the game can change without a new version. Who fetches them
// sets the instance.
class RemoteConfig : public Referable {
public:
    static inline Ref<RemoteConfig> instance;

    virtual bool IsInit() const = 0;  // they are there, or never will be
    // False when there is no such value, or none of this kind.
    virtual bool TryToGetString(const std::string& key, std::string& value) const = 0;
    virtual bool TryToGetInt(const std::string& key, int& value) const = 0;
};
