#pragma once
#include <string>
#include <string_view>

// Readable ids that tell where they were made: "standalone_A7KQ-...". Four letters, of which the second
// follows from the other three, the data given, nine letters, and the time as letters.
class IdGenerator {
public:
    enum class Platform { Editor, Standalone, IPhone, Android, Web, WindowsStore, TvOS, Other };

    static std::string GenerateUniqueId();  // this installation's, the same at every call
    static std::string GenerateId(Platform targetPlatform, std::string_view uniqueData);  // throws for Other
    static int Rand(int max);  // 0 to max - 1, unguessable
    static char ControlCharacter(std::string_view characters);
};
