#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// The game's own store for what must survive restarts: cached configuration, session records, flags. A value
// is known at once and reaches the disk with Save. Each key has one of six kinds of storage, and an index of
// them lies in the preferences. Files that nobody has read or written for seven days are deleted at the next
// start.
//
// Keys hold no "," and no ":", don't end in ".new", and are neither "TamsoPrefs" nor "fileTimestamps".
// Failures are logged, and the operation gives its empty result.
//
// The settings BRICKVOLLEY_STORE_KEY and BRICKVOLLEY_STORE_IV (environment variables, Base64 of 32 and 16
// bytes) set the cipher's key. Without the first, one is made at the first start and kept beside the player's
// data.
namespace TamsoPrefs {
enum class ContainerType : uint8_t { Prefs, PrefsEncrypted, File, FileEncrypted, Cache, CacheEncrypted };

void SetString(std::string_view key, std::string_view value, ContainerType kind = ContainerType::Prefs);
void SetInt(std::string_view key, int32_t value, ContainerType kind = ContainerType::Prefs);
std::string GetString(std::string_view key);  // empty when there is none
int32_t GetInt(std::string_view key, int32_t defaultValue = -1);

// Reads the stored value again, over one that wasn't saved; false when there is none.
bool LoadString(std::string_view key);

bool HasKey(std::string_view key, bool lookAlsoInCache = false);  // false for what was set and never saved
bool Save();       // what fails is tried again with the next Save; false as long as something waits for that
void DeleteAll();  // with all files that lie directly in the two folders, and all preferences
void SaveFileTimestamps();

std::string GetDataPath();
std::string GetCachePath();

// Spare from here on: no caller in the game yet.
// Bytes lie in files only, and are never enciphered.
void SetBytes(std::string_view key, std::string_view value, ContainerType kind);
std::optional<std::string> GetBytes(std::string_view key);
bool LoadBytes(std::string_view key);
std::string EncryptStringToString(std::string_view text);
std::string DecryptStringFromString(std::string_view base64);
}  // namespace TamsoPrefs
