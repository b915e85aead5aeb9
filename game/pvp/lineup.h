#pragma once
#include <optional>
#include <string>

class InitData;
struct PlayerProps;

// Who plays a duel against the bot, in place of the player's choice and the bot's draw: for developers, tests
// and tournaments.
struct Lineup {
    static std::optional<Lineup> local, opponent;

    std::string avatarId;
    int level = 0;         // from 0
    std::string ballId{};  // empty keeps the side's ball

    // "kovemi,orvex:5": the player's avatar and the bot's, with levels from 1. False when it is not of that
    // form.
    static bool Pick(const std::string& both);

    void ApplyTo(PlayerProps& props, const InitData& data) const;  // an unknown avatar or ball is an error
};
