#pragma once
#include <functional>
#include <optional>
#include <string>
#include "base/ref.h"
#include "protocol/functions/missions.h"

class PVEData;
struct PVEChest;
struct UIMissionCompletePopupDM;

// A mission's calls to the server. Each books its answer in the profile, also when the caller is gone by
// then; only what he wanted to be told ends with him. Without a line that happens inside the call.
namespace MissionBooks {
using StartAnswer = std::optional<cloud::StartPVEGame::Response>;
using ChestAnswer = std::optional<cloud::ClaimPVEChest::Response>;  // none for a refusal, too
enum class Outcome { NoAnswer, Refused, Booked };

// Takes a life. Without a `then` it restarts the mission that is on.
void Start(Referable* owner = nullptr, std::function<void(const StartAnswer&)> then = {});
void OnEnded();  // by its player. When anything else ends it, the menu tells that it has cost a life
void UsePowerUp(const std::string& id);  // or a booster. It is spent at once, whatever the server says
void Revive(Referable* owner, std::function<void(bool isRevived)> then);
// A win with new stars is kept at once, and reported when he claims it, leaves or comes back.
void KeepWin(UIMissionCompletePopupDM& win);
void ReportWin(const UIMissionCompletePopupDM& win, bool adWatched, Referable* owner,
               std::function<void(Outcome)> then);
void ClaimChest(const PVEChest& chest, PVEData* campaign, Referable* owner,
                std::function<void(const ChestAnswer&)> then);
}  // namespace MissionBooks
