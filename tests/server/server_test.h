/*
 * Shared helpers for the server tests: one reads a player's combined info, the other polls a
 * condition at short intervals.
 */
#pragma once
#include <gmock/gmock.h>
#include <thread>
#include "protocol/functions/account.h"
#include "protocol/functions/login.h"
#include "protocol/functions/startup.h"
#include "protocol/functions/title.h"
#include "testing/test_server.h"

inline constexpr double day = 24 * 3600;  // seconds

inline CombinedInfo InfoOf(TestPlayer& player) { return player.Call(direct::GetCombinedInfo{}); }

// For what another thread or process does.
template <class Condition>
bool Eventually(Condition holds) {
    // The condition is tried before the clock, so one that already holds returns true at once.
    auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
    for (; !holds(); std::this_thread::sleep_for(std::chrono::milliseconds(2)))
        if (std::chrono::steady_clock::now() > end) return false;
    return true;
}
