#pragma once
#include <string>
#include "core/singleton.h"

// What the analytics know of the network: the device's address, and the time there and back. Both are asked
// of the player's server, once he is logged in.
class NetworkStats : public Singleton<NetworkStats> {
public:
    int GlobalPing = -1;   // milliseconds; -1 before the first measurement, 0 without an answer
    std::string PublicIP;  // empty until it is known

    // Asks once for each installation, unless forced. Then the tester check begins.
    Routine RefreshPublicIP(bool isForced = false);
    void Start() override;
    Routine MeasureGlobalPing();
    // Spare from here on: no caller in the game yet.
    bool GlobalNetworkReachability() const { return GlobalPing > 0; }

private:
    BOOST_DESCRIBE_CLASS(NetworkStats, (Singleton<NetworkStats>), (), (), ())
};
