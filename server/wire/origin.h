#pragma once
#include <string>

// Where a line comes from.
struct Origin {
    std::string address = "127.0.0.1";
    // Who shares in what one stranger may have: the address, or the first half of an IPv6 one, for of the
    // rest its owner has plenty. Empty on this machine's own socket, which has no such limits.
    std::string household = {};

    static Origin Of(const std::string& address);  // over the network
};
