#include "services/login/device_id.h"
#include <filesystem>
#include <map>
#include "backend/backend_client.h"
#include "base/guarded_file.h"
#include "engine/app/app.h"
#include "engine/app/per_run.h"
#include "protocol/wire/secret.h"

namespace fs = std::filesystem;

namespace {
PerRun<std::map<std::string, std::string>> ofThisRun;  // by server

// An editor adds one.
std::string WithoutLineEnd(std::string_view text) {
    return std::string(text.substr(0, text.find_last_not_of(" \r\n") + 1));
}
}  // namespace

std::string DeviceId::Get() {
    std::string server = BackendClient::ServerKey();
    if (App::DataFolder().empty()) return ofThisRun.try_emplace(server, NewSecret()).first->second;
    // Not in the store, whose files expire; and in a folder of its own, which emptying the store spares.
    fs::path path = fs::path(App::DataFolder()) / "logins" / (server + ".device");
    try {
        auto isId = [](std::string_view text) { return HasFormOfSecret(WithoutLineEnd(text)); };
        if (std::optional<std::string> kept = ReadGuardedFile(path, isId)) return WithoutLineEnd(*kept);
        std::string id = NewSecret();
        WriteGuardedFile(path, id);
        return id;
    } catch (const std::system_error& error) {
        LogError("The device id can't be kept: ", error.what());
        return "";
    }
}
