/*
 * Turns records, pictures and small maths values into bytes for the wire and back. Records pass
 * through the object stream's Writer and Reader; a Game is also deflated, and a player's picture
 * travels as a JPEG beside the props. Vectors and rotations are bare floats with no header. Failed
 * reads end in Drop, which logs the reason, and the caller gets an empty optional, or null for a
 * picture. The one lasting state is the table of decoded pictures.
 */
#include "pvp/wire/custom_types.h"
#include "base/codec/zlib.h"
#include "base/log.h"
#include "engine/draw/bitmap.h"
#include "engine/draw/sprite.h"
#include "pvp/wire/stream_reader.h"
#include "pvp/wire/stream_writer.h"

namespace CustomTypes {
using ObjectStream::Bytes;
using ObjectStream::Writer;

namespace {
constexpr int longestSide = 1024;    // of a picture, pixels
constexpr size_t mostPictures = 16;  // in a run: a texture never goes, and a peer may send any number

// nullopt converts to an empty optional of whatever type the caller returns, so one statement both
// logs and fails.
std::nullopt_t Drop(std::string_view what, std::string_view why) {
    LogWarning("Dropped a ", what, " that can't be read: ", why);
    return std::nullopt;
}

template <class Root>
std::optional<Root> Read(std::string_view bytes) {
    // Reader throws at the first misfit, and here that becomes an empty result. Only Unreadable is
    // caught; other exceptions pass on to the caller.
    try {
        return ObjectStream::Reader::Read<Root>(bytes);
    } catch (const ObjectStream::Unreadable& fault) {
        return Drop(ObjectStream::className<Root>, fault.what());
    }
}

template <size_t count>
std::optional<std::array<float, count>> ReadFloats(std::string_view what, std::string_view bytes) {
    std::array<float, count> floats;
    // The length must match exactly: a Vector3 is 3 floats of 4 bytes, so 12 bytes are copied,
    // while 11 or 13 are dropped.
    if (bytes.size() != sizeof floats) return Drop(what, Concat(bytes.size(), " bytes"));
    std::memcpy(floats.data(), bytes.data(), sizeof floats);
    return floats;
}
}  // namespace

std::string SerializeGame(const Game& game) {
    return Deflate(ObjectToByteArray(game), Compression::Strongest);
}

std::optional<Game> DeserializeGame(std::string_view bytes) {
    // The limit of 65536 bytes is on the inflated size, and is the same one Reader::Read sets for
    // a stream.
    std::optional<std::string> stream = Inflate(bytes, ObjectStream::largest);
    if (!stream) return Drop("Game", "it doesn't inflate, or to too much");
    return Read<Game>(*stream);
}

std::string PlayerPropsToByteArray(const PlayerProps& props) {
    return ObjectToByteArray(PlayerPropsContainer{TextureToByteArray(props.Texture), props});
}

std::optional<PlayerProps> PlayerPropsFromByteArray(std::string_view bytes) {
    std::optional<PlayerPropsContainer> container = Read<PlayerPropsContainer>(bytes);
    if (!container) return {};
    // A picture that can't be used leaves Texture null; the rest of the props still count.
    container->props.Texture = TextureFromByteArray(container->texture);
    return container->props;
}

std::string ObjectToByteArray(const Game& game) { return Writer::Write(game); }
std::string ObjectToByteArray(const PlayerPropsContainer& props) { return Writer::Write(props); }
std::string ObjectToByteArray(const NetworkMove& move) { return Writer::Write(move); }
std::string ObjectToByteArray(const NetworkSkill& skill) { return Writer::Write(skill); }

template <class Record>
std::optional<Record> ObjectFromByteArray(std::string_view bytes) {
    return Read<Record>(bytes);
}
// The template's body is in this source file, so each record type that other files read needs an
// instantiation here, or linking fails.
template std::optional<NetworkMove> ObjectFromByteArray(std::string_view);
template std::optional<NetworkSkill> ObjectFromByteArray(std::string_view);

std::string TextureToByteArray(const Sprite* picture) {
    if (!picture || !picture->texture) return "";
    const Texture& texture = *picture->texture;
    return Bitmap{texture.Width(), texture.Height(), {texture.Pixels().begin(), texture.Pixels().end()}}
        .ToJpeg();
}

const Sprite* TextureFromByteArray(std::string_view bytes) {
    static std::map<std::string, const Sprite*, std::less<>> known;
    if (bytes.empty()) return nullptr;
    // Looked up before the limit is tested, so the first 16 pictures are still found after a 17th
    // is refused. The key is the whole encoded file.
    if (auto found = known.find(bytes); found != known.end()) return found->second;

    std::optional<Bitmap> bitmap = Bitmap::Read(bytes, longestSide);
    if (!bitmap || known.size() == mostPictures) {
        Drop("picture", bitmap ? "there were too many" : "it is damaged or too large");
        return nullptr;
    }
    Texture* texture = Texture::Create(bitmap->width, bitmap->height);
    std::ranges::copy(bitmap->pixels, texture->Write().begin());
    texture->Upload();
    return known[std::string(bytes)] = Sprite::From(texture);
}

std::string SerializeQuaternion(const Quaternion& rotation) {
    // w goes first on the wire but last in the struct: the default rotation travels as 1, 0, 0, 0.
    // DeserializeQuaternion undoes the order.
    return Bytes(rotation.w, rotation.x, rotation.y, rotation.z);
}
std::string SerializeVector2(const Vector2& vector) { return Bytes(vector.x, vector.y); }
std::string SerializeVector3(const Vector3& vector) { return Bytes(vector.x, vector.y, vector.z); }

std::optional<Quaternion> DeserializeQuaternion(std::string_view bytes) {
    auto floats = ReadFloats<4>("rotation", bytes);
    if (!floats) return {};
    auto [w, x, y, z] = *floats;
    return Quaternion{x, y, z, w};
}

std::optional<Vector2> DeserializeVector2(std::string_view bytes) {
    auto floats = ReadFloats<2>("vector", bytes);
    if (!floats) return {};
    auto [x, y] = *floats;
    return Vector2{x, y};
}

std::optional<Vector3> DeserializeVector3(std::string_view bytes) {
    auto floats = ReadFloats<3>("vector", bytes);
    if (!floats) return {};
    auto [x, y, z] = *floats;
    return Vector3{x, y, z};
}

}  // namespace CustomTypes
