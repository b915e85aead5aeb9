/*
 * Turns a raw leaderboard entry into what a row displays: a name with fallbacks, a picture, and
 * colours for the medal and the background. Whether the row is the player's own is settled once,
 * on construction.
 */
#include "screens/leaderboards/leaderboard_entry.h"
#include "base/register.h"
#include "engine/draw/sprite.h"
#include "platform/person_picture.h"

namespace {
constexpr Color FromBytes(float r, float g, float b) { return {r / 255, g / 255, b / 255, 1}; }

// Indexed by the zero-based position, so the order is first, second, third.
constexpr Color medals[] = {{1, 0.92f, 0.016f, 1}, FromBytes(192, 192, 192), FromBytes(150, 75, 0)};
constexpr Color ownRow = FromBytes(1, 135, 66), otherRow = FromBytes(46, 47, 129);
}  // namespace

QVLeaderboardEntry::QVLeaderboardEntry(LeaderboardEntry entry, const std::string& localPlayerId)
    : _entry(std::move(entry)), _isLocalPlayer(_entry.PlayFabId == localPlayerId) {}

std::string QVLeaderboardEntry::DisplayName() const {
    // The board name wins, then the first word of the linked person's name, then the id. A name
    // without a space is kept whole, as find returns npos.
    if (!_entry.DisplayName.empty()) return _entry.DisplayName;
    if (!_entry.Person) return _entry.PlayFabId;
    return _entry.Person->Name.substr(0, _entry.Person->Name.find(' '));
}

const Sprite* QVLeaderboardEntry::Picture() const {
    return _entry.Person ? PersonPicture(_entry.Person->Id) : nullptr;
}

// The cast turns a negative position into a huge number, which also gets no medal.
bool QVLeaderboardEntry::ShowDistintion() const { return size_t(_entry.Position) < std::size(medals); }
Color QVLeaderboardEntry::DistinctionColor() const {
    return ShowDistintion() ? medals[_entry.Position] : Color{};
}
Color QVLeaderboardEntry::BackgroundColor() const { return _isLocalPlayer ? ownRow : otherRow; }

REGISTER(QVLeaderboardEntry);
