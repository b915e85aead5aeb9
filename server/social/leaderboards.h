/*
 * Adds won coins to the winner's standing in the current season.
 */
#pragma once
#include "server/backend/account.h"

void CountForLeaderboards(const Account& winner, int coins, UnixTime now);
