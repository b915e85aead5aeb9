/*
 * Builds ids from a platform symbol, secure random characters, the caller's data and the UTC time.
 * GenerateUniqueId makes one such id on its first call and keeps it in the preferences, from where
 * later calls read it.
 */
#include "spare/core/store/id_generator.h"
#include <stdexcept>
#include "base/date_time.h"
#include "base/guid.h"
#include "base/text.h"
#include "engine/app/prefs.h"

namespace {
constexpr std::string_view chars = "ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789";
constexpr std::string_view digitLetters = "QWERTYUIOP";  // for 0 to 9
constexpr std::string_view prefsKey = "device-id";

std::string_view Symbol(IdGenerator::Platform platform) {
    using enum IdGenerator::Platform;
    switch (platform) {
        case Editor: return "editor";
        case Standalone: return "standalone";
        case IPhone: return "ios";
        case Android: return "android";
        case Web: return "web";
        case WindowsStore: return "wsa";
        case TvOS: return "tvOS";
        case Other: break;
    }
    // Only Other, or a value outside the enum, gets here.
    throw std::out_of_range("platform");
}

std::string RandomPart(int length) {
    std::string part;
    while (length-- > 0) part += chars[size_t(IdGenerator::Rand(int(chars.size())))];
    return part;
}

std::string TimePart() {
    std::string part = DateTime::UtcNow().Format("ddMMyyyyHHmmssfffffff");
    // The format yields digits only, so each is an index into digitLetters: 0 becomes Q and 7
    // becomes I.
    for (char& c : part) c = digitLetters[size_t(c - '0')];
    return part;
}
}  // namespace

int IdGenerator::Rand(int max) {
    uint32_t number;
    FillSecurely({reinterpret_cast<uint8_t*>(&number), sizeof number});
    // max must be above zero.
    return int(number % uint32_t(max));
}

char IdGenerator::ControlCharacter(std::string_view characters) {
    unsigned sum = 0;
    // For "ABC" the sum goes 65, 521, 3714; 3714 % 36 is 6, which gives G.
    for (char c : characters) sum = sum * 7 + uint8_t(c);
    return chars[sum % chars.size()];
}

std::string IdGenerator::GenerateId(Platform targetPlatform, std::string_view uniqueData) {
    std::string group = RandomPart(4);
    // The second random character is overwritten, so the group can be checked against its other
    // three.
    group[1] = ControlCharacter(std::string{group[0], group[2], group[3]});
    return Concat(Symbol(targetPlatform), "_", group, "-", uniqueData, "-", RandomPart(9), "-", TimePart());
}

std::string IdGenerator::GenerateUniqueId() {
    std::string id = Prefs::GetString(prefsKey);
    if (id.empty()) {
        id = GenerateId(Platform::Standalone, RandomPart(6));
        Prefs::SetString(prefsKey, id);
    }
    return id;
}
