// build/test/trial_fuzz_wire MESSAGES [SEED]
// Gives the readers of the wire types mutated bytes, as a hostile opponent would. Fails on a crash, and when
// a value that was accepted doesn't survive being sent on.
// In every test run: 5000
#include <cstdio>
#include "base/codec/zlib.h"
#include "base/log.h"
#include "base/random.h"
#include "match/aiming/aim_recorder.h"
#include "pvp/wire/custom_types.h"
#include "testing/wire_samples.h"

using namespace CustomTypes;

namespace {
// Mostly leaves the length alone, so that the damage is met deep inside.
std::string Mutated(std::string bytes, Random& random) {
    constexpr int32_t numbers[] = {0, 1, 2, 3, 5, 9, 12, -1, 1025, 65536, INT32_MAX, INT32_MIN, 0x7fc00000};
    constexpr char codes[] = {0, 1, 5, 6, 7, 9, 10, 11, 12, 15, '\x80', '\xff'};
    // May be the size itself, one past the last byte: the string's methods still take that, while
    // a larger place would throw. Empty bytes give 0.
    auto place = [&] { return size_t(random.Next(int(bytes.size()) + 1)); };
    // Makes at least one change, and after each the chance of another is one in three.
    do {
        size_t at = place(), length = size_t(random.Next(1, 40));
        switch (random.Next(12)) {
            case 0: bytes.erase(at, length); break;
            case 1: bytes.insert(at, bytes.substr(place(), length)); break;
            case 2: bytes.resize(at); break;
            case 3: bytes.replace(at, length, bytes.substr(place(), length)); break;
            case 4:
            case 5: bytes.replace(at, 1, 1, codes[random.Next(std::size(codes))]); break;
            case 6:
            case 7:
                // Writes the number in the machine's own byte order. Near the end this lengthens
                // the bytes: at 8 of 10, two are replaced by four, which makes 12.
                bytes.replace(at, 4, reinterpret_cast<const char*>(numbers + random.Next(std::size(numbers))),
                              4);
                break;
            default: bytes.replace(at, 1, 1, char(random.Next(256)));
        }
    } while (random.Next(3) == 0);
    return bytes;
}

// Compares the second writing with the first, not with the input, which may spell the same value
// differently. The caller has to name Value where the reader is a template itself, as for
// NetworkMove.
template <class Value>
bool IsAccepted(std::string_view bytes, std::optional<Value> (*read)(std::string_view),
                std::string (*write)(const Value&)) {
    // A string has a zero after its end, which could hide such a read.
    std::vector<char> exact(bytes.begin(), bytes.end());  // so that a read past the end is caught
    std::optional<Value> value = read({exact.data(), exact.size()});
    // Refusing damaged bytes is a right answer, not an error.
    if (!value) return false;
    std::string sentOn = write(*value);
    std::optional<Value> again = read(sentOn);
    if (!again || write(*again) != sentOn) LogError("An accepted value has changed on its way on");
    return true;
}

struct Target {
    const char* name;
    // Stays sound: Mutated works on a copy, so damage doesn't add up from one message to the next.
    std::string sample;
    std::function<bool(const std::string&)> isAccepted;
    int tried = 0, accepted = 0;
};
}  // namespace

int main(int count, char** arguments) {
    int messages = count > 1 ? std::atoi(arguments[1]) : 1'000'000;
    Random random(count > 2 ? std::atoi(arguments[2]) : 1);

    auto game = [](const std::string& bytes) { return IsAccepted(bytes, DeserializeGame, SerializeGame); };
    auto picture = [](const std::string& bytes) { return Bitmap::Read(bytes, 1024).has_value(); };
    // The first two differ in where the damage lands: one is mutated unpacked and deflated
    // afterwards, so that it gets past the unpacking, the other is hit in its packed form.
    // Pictures and floats are only read, not written again.
    Target targets[] = {
        {"snapshot", *Inflate(SerializeGame(SampleGame(3))),
         [&](auto& bytes) { return game(Deflate(bytes)); }},
        {"deflated snapshot", SerializeGame(SampleGame(3)), game},
        {"player", PlayerPropsToByteArray(SampleProps()),
         [](auto& bytes) { return IsAccepted(bytes, PlayerPropsFromByteArray, PlayerPropsToByteArray); }},
        {"aim", ObjectToByteArray(NetworkMove{45, 80, true, true}),
         [](auto& bytes) { return IsAccepted<NetworkMove>(bytes, ObjectFromByteArray, ObjectToByteArray); }},
        {"skill", ObjectToByteArray(NetworkSkill{"howl"}),
         [](auto& bytes) { return IsAccepted<NetworkSkill>(bytes, ObjectFromByteArray, ObjectToByteArray); }},
        {"JPEG", SampleBitmap(24, 24).ToJpeg(), picture},
        {"PNG", ToPng(SampleBitmap(24, 24)), picture},
        {"floats", SerializeVector3({1, 2, 3}), [](auto& bytes) {
             return DeserializeQuaternion(bytes) || DeserializeVector2(bytes) || DeserializeVector3(bytes);
         }}};

    // Without this, a reader that refuses everything would pass. An error here also keeps the loop
    // below from starting.
    for (const Target& target : targets)
        if (!target.isAccepted(target.sample)) LogError("A sound ", target.name, " was refused");
    // The targets take turns, so 5000 messages give each of the eight 625. The first error ends
    // it.
    for (int i = 0; i < messages && ErrorCount() == 0; ++i) {
        Target& target = targets[size_t(i) % std::size(targets)];
        ++target.tried;
        target.accepted += target.isAccepted(Mutated(target.sample, random));
    }
    for (const Target& target : targets)
        std::printf("%s: %d of %d accepted\n", target.name, target.accepted, target.tried);
    return ErrorCount() > 0;
}
