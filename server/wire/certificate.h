#pragma once
#include <string>

// The PEM files with which a server proves itself.
struct Certificate {
    std::string file, keyFile;

    static Certificate OwnIn(const std::string& folder);  // made at the first call, and signed by itself
    // None for one that an authority has signed: games check its name, which stays when it is renewed. Throws
    // when the file holds no certificate.
    std::string Fingerprint() const;
};
