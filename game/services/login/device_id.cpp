#include "services/login/device_id.h"
#include <filesystem>
#include <map>
#include "backend/backend_client.h"
#include "base/file.h"
#include "engine/app/app.h"
#include "protocol/wire/secret.h"

namespace fs = std::filesystem;

std::string DeviceId::Get() {
    std::string server = BackendClient::ServerKey();
    if (App::DataFolder().empty()) {
        static std::map<std::string, std::string> ofThisRun;
        return ofThisRun.try_emplace(server, NewSecret()).first->second;
    }
    // Not in the store, whose files expire; and in a folder of its own, which emptying the store spares.
    fs::path path = fs::path(App::DataFolder()) / "logins" / (server + ".device");
    try {
        if (fs::exists(path)) {
            std::string id = ReadFile(path);
            id.erase(id.find_last_not_of(" \r\n") + 1);  // what an editor adds
            if (HasFormOfSecret(id)) return id;
            LogError(path.string(), " is damaged. It is set aside, and a new account begins.");
            fs::rename(path, path.string() + ".damaged");
        }
        fs::create_directories(path.parent_path());
        std::string id = NewSecret();
        WriteFile(path, id);
        return id;
    } catch (const std::system_error& error) {
        LogError("The device id can't be kept: ", error.what());
        return "";
    }
}
