#pragma once
#include <gmock/gmock.h>
#include "protocol/functions/account.h"
#include "protocol/functions/login.h"
#include "protocol/functions/startup.h"
#include "protocol/functions/title.h"
#include "testing/test_server.h"

inline constexpr double day = 24 * 3600;  // seconds

inline CombinedInfo InfoOf(TestPlayer& player) { return player.Call(direct::GetCombinedInfo{}); }
