#include "profile/unsent_settings.h"
#include "backend/kept.h"
#include "protocol/functions/account.h"

namespace {
struct Change {
    std::string MessageId, Value;
    std::string Replaced;  // what the server had when it last answered
    BOOST_DESCRIBE_CLASS(Change, (), (MessageId, Value, Replaced), (), ())
};
using Changes = std::map<std::string, Change>;  // the last one of each setting

constexpr Kept<Changes> kept("UnsentSettings");

void Confirm(const std::string& key, const Change& change) {
    Changes changes = kept.Read();
    const auto last = changes.find(key);
    if (last == changes.end()) return;
    if (last->second.MessageId == change.MessageId)
        changes.erase(last);
    else
        last->second.Replaced = change.Value;
    kept.Write(changes);
}

void SendUntilAnswered(const std::string& key, const Change& change) {
    auto onError = [key, change](const BackendError& error) {
        if (error.Code == ErrorCode::NoAnswer) return SendUntilAnswered(key, change);
        PlayFabCalls::OnPlayFabCallbackError(error);
        if (error.Code == ErrorCode::InvalidArguments) Confirm(key, change);  // it will never take this one
    };
    auto onResult = [key, change, onError](const CallResult& result) {
        if (!result.scriptError) return Confirm(key, change);
        onError(BackendError::Of(direct::UpdateUserData::name, ErrorCode::ServerFailed,
                                 result.scriptError->Message));
    };
    BackendClient::Send(change.MessageId, direct::UpdateUserData::name,
                        ToJson(direct::UpdateUserData{key, change.Value}), onResult, onError);
}
}  // namespace

void UnsentSettings::Send(const std::string& key, const std::string& value, const std::string& replaced) {
    Changes changes = kept.Read();
    Change& change = changes.try_emplace(key, Change{.Replaced = replaced}).first->second;
    change.MessageId = BackendClient::NewId();
    change.Value = value;
    kept.Write(changes);
    SendUntilAnswered(key, change);
}

void UnsentSettings::MakeUp(std::map<std::string, std::string>& settings) {
    Changes changes = kept.Read();
    std::erase_if(changes, [&](const auto& entry) {
        const auto present = settings.find(entry.first);
        return (present == settings.end() ? "" : present->second) != entry.second.Replaced;
    });
    kept.Write(changes);
    for (const auto& [key, change] : changes) {
        settings[key] = change.Value;
        SendUntilAnswered(key, change);
    }
}
