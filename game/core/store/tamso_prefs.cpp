/*
 * Keeps texts and bytes under string keys, in Prefs or in files, plain or enciphered. The setters
 * change only memory; Save writes what was modified and then the index, which tells each key's
 * kind. GetString and GetBytes look in the cache first and else find the place through the index.
 * The first read, set or Save opens the store: it reads the index, drops files that were unused
 * for seven days and has pending times of use saved on leaving. All this works on one shared
 * State.
 */
#include "core/store/tamso_prefs.h"
#include <boost/json/parse.hpp>
#include <boost/json/serialize.hpp>
#include <charconv>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <set>
#include <stdexcept>
#include "base/codec/aes.h"
#include "base/codec/base64.h"
#include "base/codec/digest.h"
#include "base/date_conversions.h"
#include "base/file.h"
#include "base/guarded_file.h"
#include "base/guid.h"
#include "base/log.h"
#include "base/string_extensions.h"
#include "engine/app/app.h"
#include "engine/app/per_run.h"
#include "engine/app/prefs.h"
#include "engine/app/time.h"

namespace fs = std::filesystem;
namespace json = boost::json;
using TamsoPrefs::ContainerType;

namespace {
// Under this name Prefs holds the enciphered index, as entries of key:kind with commas between
// them.
constexpr std::string_view indexKey = "TamsoPrefs";
// The times of use lie in the store itself, as an encrypted file with its own entry in the index.
constexpr std::string_view timestampsKey = "fileTimestamps";
constexpr std::string_view unfinishedEnding = ".new";      // of what WriteFile is writing
constexpr int64_t longestUnused = 7 * 24 * 3600 * 1000LL;  // milliseconds
constexpr double readStampPause = 1;                       // seconds between two savings of read times
// Exactly 16 bytes, the block size that AES asks of an IV. With another one, what was stored under
// this one could not be read.
constexpr std::string_view defaultIV = "brickvolley data";

// std::less<> lets a string_view be looked up without building a string first.
template <class Value>
using Map = std::map<std::string, Value, std::less<>>;

// A modified value is also in the cache; it leaves the modified ones when it is written. Texts and
// bytes are kept apart, but a key has one kind for both.
struct State {
    Map<std::string> cache, modified;
    Map<std::string> cacheBytes, modifiedBytes;
    Map<int64_t> fileTimestamps;   // by path: the last use in Unix milliseconds
    Map<ContainerType> kinds;      // the index
    std::set<std::string> missed;  // keys that were asked for while the index could not be read
    bool isInitialized = false;
    bool isIndexSaved = true, areStampsSaved = true;
    double lastTimestampsSave = -1;
    std::optional<AesKey> cipherKey;
};
PerRun<State> state;

// ---- The cipher

std::optional<std::string> Setting(const char* name, size_t size) {
    const char* text = std::getenv(name);
    if (!text) return {};
    std::optional<std::string> value = FromBase64(text);
    // A setting that is there but wrong throws instead of counting as absent. Otherwise the store
    // would go on with another key and could not read what it has.
    if (!value || value->size() != size)
        throw std::runtime_error(Concat(name, " is no Base64 of ", size, " bytes"));
    return value;
}

// The key of this installation. A new one is on the disk before anything is enciphered with it.
std::string OwnKey() {
    constexpr size_t size = 32;
    fs::path file = fs::path(App::DataFolder()) / "keys" / "store.key";
    if (auto key = ReadGuardedFile(file, [](std::string_view key) { return key.size() == size; }))
        return *key;
    std::string key(size, 0);
    FillSecurely({reinterpret_cast<uint8_t*>(key.data()), key.size()});
    // Without a data folder the key lasts only as long as this State.
    if (!App::DataFolder().empty()) WriteGuardedFile(file, key);
    return key;
}

const AesKey& CipherKey() {
    // Kept after the first success. If a setting throws, nothing is kept, and the next call tries
    // again.
    if (!state.cipherKey) {
        std::optional<std::string> key = Setting("BRICKVOLLEY_STORE_KEY", 32);
        std::optional<std::string> iv = Setting("BRICKVOLLEY_STORE_IV", 16);
        state.cipherKey = {key ? *key : OwnKey(), iv.value_or(std::string(defaultIV))};
    }
    return *state.cipherKey;
}

std::string Decrypt(std::string_view bytes) {
    if (auto text = DecryptAes(bytes, CipherKey())) return *text;
    throw std::runtime_error("what is stored can't be deciphered");
}

std::string ToCipherText(std::string_view text) {
    // Empty stays empty and needs no key; FromCipherText does the same the other way round.
    return text.empty() ? "" : ToBase64(EncryptAes(text, CipherKey()));
}

std::string FromCipherText(std::string_view base64) {
    if (base64.empty()) return {};
    if (auto bytes = FromBase64(base64)) return Decrypt(*bytes);
    throw std::runtime_error("what is stored is no Base64");
}

// ---- Where a key's value lies

bool IsEncrypted(ContainerType kind) {
    return kind == ContainerType::PrefsEncrypted || kind == ContainerType::FileEncrypted ||
           kind == ContainerType::CacheEncrypted;
}

bool IsFile(ContainerType kind) {
    // Relies on the order of ContainerType: the file and cache kinds must stay together, from File
    // to CacheEncrypted.
    return kind >= ContainerType::File && kind <= ContainerType::CacheEncrypted;
}

std::string StoredName(std::string_view key, ContainerType kind) {
    // The hash gives 32 hex digits, so with an encrypted kind even a key with a slash can name a
    // file.
    return IsEncrypted(kind) ? ToHex(Md5(key)) : std::string(key);
}

// A key that names a plain file must not lead out of its folder.
bool IsFileName(std::string_view key) {
    return !key.empty() && key != "." && key != ".." && key.find_first_of("/\\") == std::string_view::npos;
}

std::string PathOf(std::string_view key, ContainerType kind) {
    std::string name = StoredName(key, kind);
    // Checked here too, since a key may come from the stored index and not through CanStore.
    if (!IsFileName(name)) throw std::invalid_argument(Concat("\"", name, "\" can't name a file"));
    bool isCached = kind == ContainerType::Cache || kind == ContainerType::CacheEncrypted;
    return fs::path(isCached ? App::CacheFolder() : App::DataFolder()) / name;
}

bool CanStore(std::string_view key, ContainerType kind) {
    bool isFileName = IsEncrypted(kind) || !IsFile(kind) || IsFileName(key);
    bool isReserved = key == indexKey || key == timestampsKey || key.ends_with(unfinishedEnding);
    // The index is split at commas, and at the first colon of an entry. A key "a:b" would leave
    // "b:" in front of the kind's number, and reading would fail there. Reserved are the store's
    // own two names and the ending of unfinished files.
    if (key.find_first_of(",:") == std::string_view::npos && isFileName && !isReserved) return true;
    LogError("Nothing can be stored under the key \"", key, "\"");
    return false;
}

// ---- The index and the times of use

// What was set in place of a value that could not be read must not replace it.
void TakeStoredKind(const std::string& key, ContainerType kind) {
    if (state.missed.contains(key))
        for (auto* values : {&state.cache, &state.modified, &state.cacheBytes, &state.modifiedBytes})
            values->erase(key);
    // A value that was set and not yet saved keeps the kind it was set with, not the one from the
    // index.
    if (!state.modified.contains(key) && !state.modifiedBytes.contains(key)) state.kinds[key] = kind;
}

void ReadIndex() {
    if (!Prefs::Has(indexKey)) return;
    try {
        // If an entry is bad, those before it stay and the rest are skipped.
        for (const std::string& entry : SplitToList(FromCipherText(Prefs::GetString(indexKey)), ',')) {
            size_t colon = entry.find(':');
            uint8_t kind = 0;
            const char* end = entry.data() + entry.size();
            // The number must reach the end of the entry, so "coins:3x" is refused.
            if (colon == std::string::npos || std::from_chars(&entry[colon + 1], end, kind).ptr != end)
                throw std::runtime_error(Concat("no kind in ", entry));
            TakeStoredKind(entry.substr(0, colon), ContainerType(kind));
        }
    } catch (const std::exception& error) {
        LogWarning("Can't read prefs.. ", error.what());
    }
}

void SaveIndex() {
    std::string text;
    for (const auto& [key, kind] : state.kinds) text += Concat(text.empty() ? "" : ",", key, ":", int(kind));
    try {
        // An empty index is not written, so one that could not be read isn't replaced by nothing.
        if (!text.empty()) Prefs::SetString(indexKey, ToCipherText(text));
        // This also saves the values that WriteText has only handed to Prefs.
        state.isIndexSaved = Prefs::Save();
    } catch (const std::exception& error) {
        LogError("The index of the store is not saved: ", error.what());
        state.isIndexSaved = false;
    }
}

// Only files directly in one of the two folders count, so "keys/store.key" does not. Appending ""
// makes "/data" and "/data/" alike: both become "/data/", whose parent is "/data". Normalizing
// first resolves any ".." in the path.
bool LiesInOurFolders(const std::string& path) {
    fs::path folder = fs::path(path).lexically_normal().parent_path();
    for (const std::string& own : {App::DataFolder(), App::CacheFolder()})
        if (folder == (fs::path(own) / "").lexically_normal().parent_path()) return true;
    return false;
}

void DeleteUnusedFiles() {
    if (!TamsoPrefs::HasKey(timestampsKey, true)) return;
    try {
        // Read without ReadStampedFile, so that this file gets no time of its own and never counts
        // as unused.
        json::value stamps =
            json::parse(Decrypt(ReadFile(PathOf(timestampsKey, ContainerType::FileEncrypted))));
        // Comes after reading, deciphering and parsing; if one of them fails, the times in memory
        // stay.
        state.fileTimestamps.clear();
        for (const auto& [path, time] : stamps.as_object()) state.fileTimestamps[path] = time.as_int64();
    } catch (const std::exception& error) {
        LogError("The times of use are lost: ", error.what());
    }
    int64_t now = ToTimestamp(DateTime::UtcNow());
    std::erase_if(state.fileTimestamps, [&](const auto& entry) {
        const auto& [path, time] = entry;
        // A file used six days ago stays, one used eight days ago goes.
        if (time >= now - longestUnused) return false;
        std::error_code error;
        if (LiesInOurFolders(path) && fs::is_regular_file(path, error) && fs::remove(path, error))
            LogInfo("Remove old file: ", path);
        // The time is forgotten even if the file could not be removed. The index keeps the key,
        // and reading it then finds no file.
        return true;
    });
}

void SavePendingStamps() {
    if (!state.areStampsSaved) TamsoPrefs::SaveFileTimestamps();
}

// False while the cipher's key can't be had. The index is then unknown, not empty: nothing may be written,
// and the next operation tries again.
bool Initialize() {
    if (state.isInitialized) return true;
    try {
        // Tried only when there is an index. A new store has nothing to decipher yet and opens
        // without the key.
        if (Prefs::Has(indexKey)) CipherKey();
    } catch (const std::exception& error) {
        LogError("The store can't be opened: ", error.what());
        return false;
    }
    // Must be set before the next two calls: DeleteUnusedFiles asks HasKey, which comes back to
    // Initialize and would start over.
    state.isInitialized = true;
    ReadIndex();
    DeleteUnusedFiles();

    static Referable listener;
    // The listener is static and outlives a State. Removing it first keeps it to one call when a
    // new State is opened.
    Prefs::onLeaving.RemoveAll(&listener);
    Prefs::onLeaving.Add(&listener, SavePendingStamps);
    return true;
}

void InitializeToRead(std::string_view key) {
    // Remembers that the caller has seen no stored value. TakeStoredKind later drops what was set
    // under this key meanwhile.
    if (!Initialize()) state.missed.emplace(key);
}

void StampFile(const std::string& path) {
    state.fileTimestamps[path] = ToTimestamp(DateTime::UtcNow());
    // Only marked here. Saving follows with a later read, with Save or on leaving.
    state.areStampsSaved = false;
}

std::string ReadStampedFile(const std::string& path) {
    std::string content = ReadFile(path);
    StampFile(path);
    // Reads close together share one saving. After one at 10.0 seconds, a read at 10.5 leaves its
    // time pending, and one after 11.0 saves both.
    if (Time::SinceStart() > state.lastTimestampsSave + readStampPause) TamsoPrefs::SaveFileTimestamps();
    return content;
}

// ---- Texts

std::string ReadText(std::string_view key) {
    auto at = state.kinds.find(key);
    if (at == state.kinds.end()) return {};
    ContainerType kind = at->second;
    try {
        if (IsFile(kind)) {
            std::string path = PathOf(key, kind);
            // A missing file is normal here, for instance one dropped as unused, and gives the
            // empty text without a log entry.
            if (!fs::exists(path)) return {};
            std::string content = ReadStampedFile(path);
            // Files hold the cipher's raw bytes; only Prefs, which takes texts, gets them as
            // Base64.
            return IsEncrypted(kind) ? Decrypt(content) : content;
        }
        if (kind == ContainerType::PrefsEncrypted)
            return FromCipherText(Prefs::GetString(StoredName(key, kind)));
        if (kind != ContainerType::Prefs) LogError("Unsuported on this platform");
        // Kinds unknown here are read from Prefs because WriteText puts them there.
        return Prefs::GetString(key);
    } catch (const std::exception& error) {
        LogError(error.what());
        return {};
    }
}

bool WriteText(const std::string& key, const std::string& value) {
    ContainerType kind = state.kinds[key];
    try {
        if (IsFile(kind)) {
            std::string path = PathOf(key, kind);
            if (IsEncrypted(kind) && value.empty()) {  // nothing to encipher, and no old value may come back
                fs::remove(path);
                return true;
            }
            WriteFile(path, IsEncrypted(kind) ? EncryptAes(value, CipherKey()) : value);
            // Only after the write has succeeded, since WriteFile throws otherwise.
            StampFile(path);
        } else if (kind == ContainerType::PrefsEncrypted) {
            Prefs::SetString(StoredName(key, kind), ToCipherText(value));
        } else {
            if (kind != ContainerType::Prefs) LogWarning("Unsuported on this platform, saving to prefs");
            Prefs::SetString(key, value);
        }
        return true;
    } catch (const std::exception& error) {
        LogError(error.what());
        LogError("Key error: ", StoredName(key, kind));
        // False makes Save keep the value for another try.
        return false;
    }
}

// ---- Bytes

std::optional<std::string> ReadBytes(std::string_view key) {
    auto at = state.kinds.find(key);
    if (at == state.kinds.end()) return {};
    ContainerType kind = at->second;
    // Comes before the check for files, so the kinds behind the last cache kind get their own
    // message.
    if (kind > ContainerType::CacheEncrypted) {
        LogError("Unsuported read on this platform");
        return {};
    }
    try {
        if (!IsFile(kind)) throw std::runtime_error("Unsupported read bytes from prefs");
        std::string path = PathOf(key, kind);
        // Unlike a text, a missing file of bytes is logged; the throw goes to the catch below.
        if (!fs::exists(path)) throw std::runtime_error("Missing path: " + path);
        return ReadStampedFile(path);
    } catch (const std::exception& error) {
        LogError(error.what());
        LogError("Unable to read: ", IsFile(kind) ? StoredName(key, kind) : std::string(key));
        return {};
    }
}

// True also for what can never be written, so that it isn't tried again.
bool WriteBytes(const std::string& key, const std::string& value) {
    ContainerType kind = state.kinds[key];
    if (!IsFile(kind)) {
        LogError(kind == ContainerType::PrefsEncrypted ? "Unsupported save bytes to  ecrypted prefs"
                                                       : "Unsupported save bytes to prefs");
        return true;
    }
    try {
        std::string path = PathOf(key, kind);
        WriteFile(path, value);
        StampFile(path);
        LogInfo("Save bytes to file: ", path);
        return true;
    } catch (const std::exception& error) {
        LogError(error.what());
        return false;
    }
}
}  // namespace

void TamsoPrefs::SetString(std::string_view key, std::string_view value, ContainerType kind) {
    // The result is ignored on purpose: if the store can't be opened yet, the value waits in
    // memory until a Save succeeds.
    Initialize();
    if (!CanStore(key, kind)) return;
    std::string name(key);
    // Nothing is written yet. GetString sees the new value at once, the disk only after Save.
    state.cache[name] = state.modified[name] = value;
    state.kinds[name] = kind;
}

void TamsoPrefs::SetInt(std::string_view key, int32_t value, ContainerType kind) {
    // Numbers are stored as decimal text, so GetString can read them too.
    SetString(key, std::to_string(value), kind);
}

std::string TamsoPrefs::GetString(std::string_view key) {
    InitializeToRead(key);
    auto at = state.cache.find(key);
    if (at != state.cache.end()) return at->second;
    // LoadString has just put the text into the cache. An empty one is never cached, so a missing
    // key is looked up again at each call.
    return LoadString(key) ? state.cache.find(key)->second : "";
}

int32_t TamsoPrefs::GetInt(std::string_view key, int32_t defaultValue) {
    std::string text = GetString(key);
    // An empty text counts as no value at all.
    return text.empty() ? defaultValue : TryToInt(text, defaultValue);
}

void TamsoPrefs::SetBytes(std::string_view key, std::string_view value, ContainerType kind) {
    Initialize();
    if (!CanStore(key, kind)) return;
    std::string name(key);
    state.cacheBytes[name] = state.modifiedBytes[name] = value;
    state.kinds[name] = kind;
}

std::optional<std::string> TamsoPrefs::GetBytes(std::string_view key) {
    InitializeToRead(key);
    auto at = state.cacheBytes.find(key);
    if (at == state.cacheBytes.end() && LoadBytes(key)) at = state.cacheBytes.find(key);
    // Empty bytes are a value of their own here, unlike an empty text; nothing comes back only
    // when there was nothing to load.
    if (at == state.cacheBytes.end()) return {};
    return at->second;
}

bool TamsoPrefs::LoadString(std::string_view key) {
    InitializeToRead(key);
    // Goes past the cache to the stored value. If that is empty, the cache stays as it was.
    std::string text = ReadText(key);
    if (text.empty()) return false;
    state.cache[std::string(key)] = std::move(text);
    return true;
}

bool TamsoPrefs::LoadBytes(std::string_view key) {
    InitializeToRead(key);
    std::optional<std::string> bytes = ReadBytes(key);
    if (!bytes) return false;
    state.cacheBytes[std::string(key)] = std::move(*bytes);
    return true;
}

bool TamsoPrefs::HasKey(std::string_view key, bool lookAlsoInCache) {
    InitializeToRead(key);
    auto at = state.kinds.find(key);
    if (at == state.kinds.end()) return false;
    // Finds values that were set but not saved. Without the cache the answer tells only whether
    // the key's place in Prefs or on the disk exists.
    if (lookAlsoInCache && state.cache.contains(key)) return true;
    ContainerType kind = at->second;
    try {
        return IsFile(kind) ? fs::exists(PathOf(key, kind)) : Prefs::Has(StoredName(key, kind));
    } catch (const std::exception& error) {
        LogWarning(error.what());
        return false;
    }
}

bool TamsoPrefs::Save() {
    // With an unknown index nothing is written, and the modified values stay in memory.
    if (!Initialize()) return false;
    auto isAllSaved = [] {
        return state.modified.empty() && state.modifiedBytes.empty() && state.isIndexSaved;
    };
    if (isAllSaved()) {
        // Reads alone can leave times pending even when no value has changed.
        SavePendingStamps();
        return true;
    }
    // What fails waits for the next time, unless a newer value has come meanwhile.
    for (auto& [key, value] : std::exchange(state.modified, {}))
        if (!WriteText(key, value)) state.modified.try_emplace(key, value);
    for (auto& [key, value] : std::exchange(state.modifiedBytes, {}))
        if (!WriteBytes(key, value)) state.modifiedBytes.try_emplace(key, value);
    // The index comes after the values, so that its Prefs::Save includes them. SaveFileTimestamps
    // ends with SaveIndex itself, so either way it is saved once.
    if (state.areStampsSaved)
        SaveIndex();
    else
        SaveFileTimestamps();
    // Times of use that could not be saved don't make the result false.
    return isAllSaved();
}

void TamsoPrefs::DeleteAll() {
    state.cache.clear();
    state.modified.clear();
    state.cacheBytes.clear();
    state.modifiedBytes.clear();
    state.kinds.clear();
    state.areStampsSaved = true;  // their files go
    Prefs::DeleteAll();
    Prefs::Save();
    // Removes every regular file directly in both folders, whether the index knows it or not.
    // Subfolders stay, and with them the installation's key. A folder that can't be opened gives
    // an empty loop instead of an exception.
    for (const std::string& folder : {GetDataPath(), GetCachePath()}) {
        std::error_code error;
        for (const fs::directory_entry& entry : fs::directory_iterator(folder, error))
            if (entry.is_regular_file(error)) fs::remove(entry.path(), error);
    }
}

void TamsoPrefs::SaveFileTimestamps() {
    if (!Initialize()) return;
    // Set before the attempt, so a failing write is not repeated at every read.
    state.lastTimestampsSave = Time::SinceStart();
    // Without this entry HasKey would not find the file at the next start, and DeleteUnusedFiles
    // would do nothing.
    state.kinds[std::string(timestampsKey)] = ContainerType::FileEncrypted;
    json::object stamps;
    for (const auto& [path, time] : state.fileTimestamps) stamps[path] = time;
    try {
        WriteFile(PathOf(timestampsKey, ContainerType::FileEncrypted),
                  EncryptAes(json::serialize(stamps), CipherKey()));
        state.areStampsSaved = true;
    } catch (const std::exception& error) {
        LogError("The times of use are not saved: ", error.what());
    }
    // Runs even if the times were not written, because Save leaves the index to this method.
    SaveIndex();
}

std::string TamsoPrefs::GetDataPath() { return App::DataFolder(); }
std::string TamsoPrefs::GetCachePath() { return App::CacheFolder(); }

std::string TamsoPrefs::EncryptStringToString(std::string_view text) {
    try {
        return ToCipherText(text);
    } catch (const std::exception& error) {
        LogError(error.what());
        return {};
    }
}

std::string TamsoPrefs::DecryptStringFromString(std::string_view base64) {
    try {
        // Expects Base64 of what the same key and IV enciphered; anything else is logged and gives
        // the empty text.
        return FromCipherText(base64);
    } catch (const std::exception& error) {
        LogError(error.what());
        return {};
    }
}
