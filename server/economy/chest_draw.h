#pragma once
#include "protocol/player/chests.h"

class Account;
class Configuration;
class Random;
struct Lootbox;

constexpr int mostWeight = 100'000;  // of one choice, so that sums stay small

// Draws what a chest holds and books it.
ChestReward OpenChest(Account& account, const Lootbox& chest);

// Why a chest's contents can't be drawn, beginning with the field's name. Empty when they can.
std::string FaultOfContents(const Configuration& config, const Lootbox& chest);

// An index, each as often as it weighs.
size_t DrawWeighted(Random& chance, const std::vector<int>& weights);
