#pragma once
#include <string>

// The PEM files with which a server proves itself.
struct Certificate {
    std::string file, keyFile;

    static Certificate OwnIn(const std::string& folder);  // made at the first call, and signed by itself
    std::string Fingerprint() const;                      // throws when the file holds no certificate
};
