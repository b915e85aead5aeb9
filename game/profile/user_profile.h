#pragma once

// The player who is logged in.
class UserProfile {
public:
    static inline bool IsLoggedIn = false;
    static inline bool FacebookLinked = false, GooglePlayLinked = false;
};
