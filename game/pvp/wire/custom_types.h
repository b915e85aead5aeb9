#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include "base/describe.h"

struct Game;
struct NetworkMove;
struct PlayerProps;
struct PlayerPropsContainer;
struct Sprite;
struct Vector2;
struct Vector3;

struct NetworkSkill {
    std::string Id;
    int Level = 0;  // always 0: a skill takes the level of its avatar
    BOOST_DESCRIBE_CLASS(NetworkSkill, (), (Id, Level), (), ())
};

// The game's own values as the bytes in which they travel through a room. The readers take any bytes: what
// they can't read is logged as a warning and gives none.
namespace CustomTypes {

enum class Code : uint8_t {
    Quaternion = 1,
    Vector2,
    Vector3,
    Game,
    NetworkMove,
    PlayerProps,
    Texture,
    NetworkSkill
};

std::string SerializeGame(const Game& game);
std::optional<Game> DeserializeGame(std::string_view bytes);

std::string PlayerPropsToByteArray(const PlayerProps& props);
std::optional<PlayerProps> PlayerPropsFromByteArray(std::string_view bytes);

std::string ObjectToByteArray(const Game& game);
std::string ObjectToByteArray(const PlayerPropsContainer& props);
std::string ObjectToByteArray(const NetworkMove& move);
std::string ObjectToByteArray(const NetworkSkill& skill);
template <class Record>  // a NetworkMove or a NetworkSkill
std::optional<Record> ObjectFromByteArray(std::string_view bytes);

// A JPEG file; no bytes for none, and for a picture of the atlas, whose pixels only the graphics memory has.
std::string TextureToByteArray(const Sprite* picture);
const Sprite* TextureFromByteArray(std::string_view bytes);  // also reads PNG

struct Quaternion {
    float x = 0, y = 0, z = 0, w = 1;
    bool operator==(const Quaternion&) const = default;
};

std::string SerializeVector3(const Vector3& vector);
// Spare from here on: no caller in the game yet.
std::string SerializeQuaternion(const Quaternion& rotation);
std::string SerializeVector2(const Vector2& vector);
std::optional<Quaternion> DeserializeQuaternion(std::string_view bytes);
std::optional<Vector2> DeserializeVector2(std::string_view bytes);
std::optional<Vector3> DeserializeVector3(std::string_view bytes);

}  // namespace CustomTypes
