/*
 * Checks the bytes that players exchange: their exact layout, that values survive the way there
 * and back, and that damaged or oversized input is refused. Expected bytes are written as text and
 * turned into bytes by Spelled; Replaced changes one place in a valid message. Snapshots are
 * compressed, so tests inflate them before looking inside and deflate them again after a change.
 */
#include "pvp/wire/custom_types.h"
#include <gtest/gtest.h>
#include "base/codec/digest.h"
#include "base/codec/zlib.h"
#include "base/json.h"
#include "engine/draw/sprite.h"
#include "match/aiming/aim_recorder.h"
#include "testing/wire_samples.h"

using namespace CustomTypes;

namespace {
// Bytes in hexadecimal, with plain letters between single quotes.
std::string Spelled(std::string_view spelling) {
    std::string bytes;
    bool isQuoted = false;
    // Digits are read in pairs: i++ here and ++i in the loop step over both. Thus 05'angle' gives
    // six bytes, a 5 and five letters. Spaces are skipped outside the quotes but kept inside.
    for (size_t i = 0; i < spelling.size(); ++i) {
        if (spelling[i] == '\'')
            isQuoted = !isQuoted;
        else if (isQuoted)
            bytes += spelling[i];
        else if (spelling[i] != ' ')
            bytes += char(std::stoi(std::string(spelling.substr(i++, 2)), nullptr, 16));
    }
    return bytes;
}

// Changes the first match only, so from must be long enough to hit the right place. The new part
// may differ in length, and an empty one removes the match.
std::string Replaced(std::string bytes, std::string_view from, std::string_view to) {
    return bytes.replace(bytes.find(Spelled(from)), Spelled(from).size(), Spelled(to));  // throws without it
}

// Still in spelled form, to be joined with the rest of a message before Spelled converts both.
const std::string opening = "00 01000000 ffffffff 01000000 00000000  0c 02000000 0b'Brickvolley'";
}  // namespace

TEST(WireTypes, SmallValuesHaveTheAgreedBytes) {
    // Names are preceded by their length, as 0b for the 11 letters of NetworkMove. The values
    // follow in the order of the names: 90 as 0000b442, 0.5 as 0000003f, then true and false.
    // Numbers have their lowest byte first.
    std::string move =
        Spelled(opening +
                "05 01000000 0b'NetworkMove' 04000000 05'angle' 08'distance' 06'inZone' 09'isdraging'"
                "00000000 0b0b0101 02000000  0000b442 0000003f 01 00  0b");
    EXPECT_EQ(ToHex(ObjectToByteArray(NetworkMove{90, 0.5f, true, false})), ToHex(move));
    EXPECT_EQ(ToJson(ObjectFromByteArray<NetworkMove>(move).value()),
              ToJson(NetworkMove{90, 0.5f, true, false}));

    std::string skill = Spelled(opening +
                                "05 01000000 0c'NetworkSkill' 02000000 02'Id' 05'Level' 0100 08 02000000"
                                "06 03000000 04'howl' 00000000  0b");
    EXPECT_EQ(ToHex(ObjectToByteArray(NetworkSkill{"howl"})), ToHex(skill));
    EXPECT_EQ(ObjectFromByteArray<NetworkSkill>(skill).value().Id, "howl");
    // With 0a in place of the string the Id arrives empty, and the message is still accepted.
    EXPECT_EQ(ObjectFromByteArray<NetworkSkill>(Replaced(skill, "06 03000000 04'howl'", "0a")).value().Id,
              "");
    // Well formed, but of another class, so it is refused.
    EXPECT_FALSE(ObjectFromByteArray<NetworkMove>(skill));

    // The fourth component goes first: 4, 1, 2, 3. Reading must undo this order.
    EXPECT_EQ(SerializeQuaternion({1, 2, 3, 4}), Spelled("00008040 0000803f 00000040 00004040"));
    EXPECT_EQ(DeserializeQuaternion(SerializeQuaternion({1, 2, 3, 4})), (Quaternion{1, 2, 3, 4}));
    EXPECT_EQ(DeserializeVector2(SerializeVector2({1, 2})), (Vector2{1, 2}));
    EXPECT_EQ(DeserializeVector3(SerializeVector3({1, 2, 3})), (Vector3{1, 2, 3}));
    // Two floats are too short for a vector of three.
    EXPECT_FALSE(DeserializeVector3(SerializeVector2({1, 2})));
}

TEST(WireTypes, ASnapshotArrivesWithEveryMemberAndItsObjectsClasses) {
    for (int objects : {0, 1, 60}) {
        std::string bytes = SerializeGame(SampleGame(objects));
        EXPECT_EQ(ToJson(DeserializeGame(bytes).value()), ToJson(SampleGame(objects)));
        EXPECT_EQ(ToHex(bytes.substr(0, 2)), "78da") << "the strongest compression";
    }
    // The records can be found only in the inflated stream. One object keeps the ids in them
    // predictable.
    std::string stream = *Inflate(SerializeGame(SampleGame(1)));
    for (const char* record :
         {"04'Game' 0b000000 09'TopPlayer' 0c'BottomPlayer' 0b'CurrentTurn'",
          "04 04 00 00 04 03 03 07 00 00 00  06'Player' 02000000 06'Player' 02000000 08 08 0a'PlayerType' "
          "02000000"
          "10'System.Int32[][]' 10'System.Int32[][]' 08 08 08 08 02000000",
          "0b'PlayerBoard' 01000000 07'objects' 04 12'ArenaObjectModel[]' 02000000 02000000 09 05000000",
          "01 07000000 03000000 02000000 55000000",  // the second player refers to the first
          "0a'PlayerType' 01000000 07'value__' 00 08 02000000 02000000",
          "07 05000000 00 01000000 01000000 04 10'ArenaObjectModel' 02000000 05",
          "10'BrickObjectModel' 07000000 04'Type' 09'PositionX' 09'PositionY' 06'ValueS' 08'MaxValue' "
          "08'Rotation' 06'Frozen'"
          "04 00 00 00 00 00 00 0a'ObjectType' 02000000 08 08 08 08 02 08",
          "07 0c000000 01 01000000 03000000 07 08 09", "0f 0e000000 02000000 08 07000000 04000000"})
        EXPECT_NE(stream.find(Spelled(record)), stream.npos) << record;
}

TEST(WireTypes, ADamagedSnapshotIsDropped) {
    std::string stream = *Inflate(SerializeGame(SampleGame(1)));
    const char* bonuses = "0f 0e000000 02000000 08 07000000 04000000";
    // Each case changes one place in a stream that is otherwise valid, so a refusal can be traced
    // to that change.
    struct Case {
        const char *what, *from, *to;
    } cases[] = {
        {"another library", "'Brickvolley'", "'Brickvalley'"},
        {"an unknown class", "'BrickObjectModel'", "'BrickObjectMoose'"},
        {"another member", "'Energy'", "'Enigma'"},
        {"a player of the board's class", "01 07000000 03000000", "01 07000000 04000000"},
        {"an id used twice", "01 07000000 03000000", "01 04000000 03000000"},
        {"a negative id", "01 07000000 03000000", "01 ffffffff 03000000"},
        {"an array referenced twice", "09 0d000000", "09 0c000000"},
        {"a missing array", bonuses, ""},
        {"an array that nothing refers to", "0f 0e000000", "0f 7e000000"},
        {"a huge array", "0f 0e000000 02000000", "0f 0e000000 ffffff7f"},
        {"a negative length", "07 0c000000 01 01000000 03000000", "07 0c000000 01 01000000 ffffffff"},
        {"floats for integers", "0f 0e000000 02000000 08", "0f 0e000000 02000000 0b"},
        {"a launcher that is nowhere", "cdcccc3d", "0000c07f"}};
    // Deflated again after the change, so that it is the content that gets refused and not a
    // broken compression.
    for (auto [what, from, to] : cases)
        EXPECT_FALSE(DeserializeGame(Deflate(Replaced(stream, from, to)))) << what;

    // Cuts the stream after 0, 7, 14 and so on bytes; no beginning may pass for the whole. A byte
    // too many is refused just the same, and so is a stream that isn't compressed.
    for (size_t length = 0; length < stream.size(); length += 7)
        EXPECT_FALSE(DeserializeGame(Deflate(stream.substr(0, length)))) << length;
    EXPECT_FALSE(DeserializeGame(Deflate(stream + '\x0b')));
    EXPECT_FALSE(DeserializeGame(stream));

    Game huge = SampleGame(1);
    // At four bytes each, 15,000 entries take 60,000 bytes and 17,000 take 68,000. The limit of 64
    // << 10, or 65,536, lies between them.
    huge.BonusTypes.resize(15'000);
    EXPECT_TRUE(DeserializeGame(SerializeGame(huge)));
    huge.BonusTypes.resize(17'000);
    EXPECT_FALSE(DeserializeGame(SerializeGame(huge)));
    EXPECT_FALSE(Inflate(SerializeGame(huge), 64 << 10));
}

TEST(WireTypes, APlayerArrivesWithOrWithoutHisPicture) {
    PlayerProps props = SampleProps();
    std::string bytes = PlayerPropsToByteArray(props);
    std::string emptyArray = "0f 03000000 00000000 02";
    // Three ways to have no picture: an empty array, no array with the reference to it replaced
    // too, and four bytes that are no image. Each time the other properties must arrive unharmed.
    for (std::string sent : {bytes, Replaced(Replaced(bytes, emptyArray, ""), "09 03000000", "0a"),
                             Replaced(bytes, emptyArray, "0f 03000000 04000000 02 'junk'")}) {
        PlayerProps arrived = PlayerPropsFromByteArray(sent).value();
        EXPECT_EQ(ToJson(arrived), ToJson(props));
        EXPECT_EQ(arrived.Texture, nullptr);
    }
    // The letter is exchanged for one byte, so the length before the text stays right. The byte is
    // invalid UTF-8 and becomes U+FFFD instead of spoiling the message.
    EXPECT_EQ(PlayerPropsFromByteArray(Replaced(bytes, "'wolf'", "'wol' ff")).value().AvatarId, "wol\uFFFD");

    props.Texture = TextureFromByteArray(ToPng(SampleBitmap(24, 32)));
    const Sprite* picture = PlayerPropsFromByteArray(PlayerPropsToByteArray(props)).value().Texture;
    ASSERT_NE(picture, nullptr);
    EXPECT_EQ(picture->size, (Vector2{24, 32}));
    // Red at the first pixel and blue at the last show that the picture isn't upside down; the
    // thresholds leave room for small changes of colour.
    EXPECT_GT(picture->texture->Pixels().front().r, 240);
    EXPECT_GT(picture->texture->Pixels().back().b, 240);
}

TEST(WireTypes, APeersPicturesTakeBoundedMemory) {
    EXPECT_TRUE(TextureFromByteArray(SampleBitmap(1024, 2).ToJpeg()));
    // 1024 is the longest side allowed. One more is refused in width and in height, as JPEG and as
    // PNG.
    for (Bitmap large : {SampleBitmap(1025, 2), SampleBitmap(2, 1025)}) {
        EXPECT_FALSE(TextureFromByteArray(large.ToJpeg()));
        EXPECT_FALSE(TextureFromByteArray(ToPng(large)));
    }
    std::string file = SampleBitmap(40, 40).ToJpeg();
    EXPECT_FALSE(TextureFromByteArray(file.substr(0, file.size() - 20)));

    const Sprite* first = TextureFromByteArray(file);
    int kept = 0;
    // Each width gives a different file. Of these 99 fewer than 16 are accepted, so a peer can't
    // fill the memory with ever new pictures.
    for (int width = 1; width < 100; ++width)
        kept += TextureFromByteArray(SampleBitmap(width, 2).ToJpeg()) != nullptr;
    EXPECT_LT(kept, 16);
    // A picture seen before is still answered with the same sprite, even when new ones are
    // refused.
    EXPECT_EQ(TextureFromByteArray(file), first);
}
