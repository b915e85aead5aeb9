/*
 * Finds templates, assets and texts below the content folder by path. Templates and assets are
 * read on the first request, through scene_file.h, and then kept, with null for what is absent or
 * unusable; texts are read anew each time. Reading one may ask for others here, so both lookups
 * can be entered again before they return.
 */
#include "engine/scenes/resources.h"
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>
#include <sstream>
#include "base/log.h"
#include "engine/app/app.h"
#include "engine/objects/object.h"
#include "engine/scenes/scene_file.h"

namespace {
// What was asked for once, absent things too: whether a template exists is asked again and again.
std::map<std::string, Ref<Object>, std::less<>> templates;
std::map<std::string, Asset*, std::less<>> assets;

bool ReadFile(const std::filesystem::path& path, std::string& text) {
    std::ifstream file(path, std::ios::binary);
    if (!file) return false;
    std::ostringstream all;
    all << file.rdbuf();
    text = std::move(all).str();
    return true;
}
}  // namespace

std::string Resources::PathOf(std::string_view folder, std::string_view path, std::string_view extension) {
    std::filesystem::path wanted(path);
    bool leadsOut = path.empty() || wanted.is_absolute() || path.find('\0') != path.npos;
    // Whole parts are compared: "a..b" passes, while "a/../b" is refused even though it would stay
    // inside.
    for (const auto& part : wanted) leadsOut |= part == "..";
    if (leadsOut) {
        LogError("\"", path, "\" is no path below content/", folder);
        return "";
    }
    return Concat(App::ContentFolder(), "/", folder, "/", path, extension);
}

Object* Resources::Template(std::string_view path) {
    auto known = templates.find(path);
    if (known != templates.end()) return known->second;
    std::string file = PathOf("templates", path, ".json");
    Object* object = !file.empty() && std::filesystem::exists(file) ? ReadTemplateFile(path) : nullptr;
    // Assignment, not emplace, which would keep that null: when A asks for A while being read, the
    // inner call stores null first and this one replaces it.
    templates[std::string(path)] = object;  // a cyclic template has left none here meanwhile
    return object;
}

Asset* Resources::FindAsset(std::string_view path) {
    auto known = assets.find(path);
    if (known != assets.end()) return known->second;
    std::string file = PathOf("assets", path, ".json");
    // The entry exists before the file is read, so an asset that leads back here finds it instead
    // of reading it again. The reference stays good while nested reads add entries, since map
    // nodes don't move.
    Asset*& asset = assets.emplace(path, nullptr).first->second;
    if (!file.empty() && std::filesystem::exists(file)) ReadAssetFile(path, asset);
    return asset;
}

bool Resources::ReadText(std::string_view path, std::string& text) {
    for (std::string_view extension : {".txt", ".json"}) {
        std::string file = PathOf("texts", path, extension);
        if (file.empty()) return false;
        if (ReadFile(file, text)) return true;
    }
    return false;
}

std::vector<Resources::File> Resources::ReadTexts(std::string_view folder) {
    std::vector<File> files;
    std::string path = PathOf("texts", folder);
    // With an error code, a missing folder gives false instead of an exception.
    std::error_code absent;
    if (path.empty() || !std::filesystem::is_directory(path, absent)) return files;
    for (const auto& entry : std::filesystem::directory_iterator(path)) {
        if (!entry.is_regular_file()) continue;
        File& file = files.emplace_back();
        file.name = entry.path().stem();
        if (!ReadFile(entry.path(), file.text)) LogError("Can't read ", entry.path().string());
    }
    // Directories are listed in no set order.
    std::sort(files.begin(), files.end(), [](const File& a, const File& b) { return a.name < b.name; });
    return files;
}

void Resources::Clear() {
    templates.clear();
    for (auto& [path, asset] : assets) delete asset;
    assets.clear();
}
