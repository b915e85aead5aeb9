#include "profile/unsent_settings.h"
#include <algorithm>
#include <set>
#include "backend/kept.h"
#include "protocol/functions/account.h"
#include "protocol/functions/title.h"

namespace {
struct Change {
    std::string MessageId, Value;
    std::set<std::string> Replaced;  // the server has one of these, or he has changed it elsewhere
    BOOST_DESCRIBE_CLASS(Change, (), (MessageId, Value, Replaced), (), ())
};
using Changes = std::map<std::string, Change>;  // the last one of each setting

constexpr Kept<Changes> kept("UnsentSettings");

auto WithId(const std::string& messageId) {
    return [messageId](const auto& setting) { return setting.second.MessageId == messageId; };
}

void Forget(const std::string& messageId) {
    Changes changes = kept.Read();
    if (std::erase_if(changes, WithId(messageId)) > 0) kept.Write(changes);
}

void SendOnceBack(const std::string& messageId);

void Send(const std::string& messageId) {
    const Changes changes = kept.Read();
    const auto found = std::ranges::find_if(changes, WithId(messageId));
    if (found == changes.end()) return;  // he has changed it once more
    auto onError = [messageId](const BackendError& error) {
        if (error.Code == ErrorCode::NoAnswer) return SendOnceBack(messageId);
        PlayFabCalls::OnPlayFabCallbackError(error);
        if (error.Code == ErrorCode::InvalidArguments) Forget(messageId);  // it will never take this one
    };
    auto onResult = [messageId, onError](const CallResult& result) {
        if (!result.scriptError) return Forget(messageId);
        onError(BackendError::Of(direct::UpdateUserData::name, ErrorCode::ServerFailed,
                                 result.scriptError->Message));
    };
    BackendClient::Send(messageId, direct::UpdateUserData::name,
                        ToJson(direct::UpdateUserData{found->first, found->second.Value}), onResult, onError);
}

// He may have gone on elsewhere meanwhile, and changed it there. The game knows by the time of this answer,
// and leaves it to the next login then.
void SendOnceBack(const std::string& messageId) {
    auto onResult = [messageId](const direct::GetTime::Response&) {
        if (!BackendClient::IsOutdated()) Send(messageId);
    };
    BackendClient::Call(direct::GetTime{}, onResult, [messageId](const BackendError& error) {
        if (error.Code == ErrorCode::NoAnswer) SendOnceBack(messageId);
    });
}
}  // namespace

void UnsentSettings::Send(const std::string& key, const std::string& value, const std::string& replaced) {
    Changes changes = kept.Read();
    Change& change = changes[key];
    change.MessageId = BackendClient::NewId();
    change.Value = value;
    change.Replaced.insert(replaced);
    kept.Write(changes);
    ::Send(change.MessageId);
}

void UnsentSettings::MakeUp(std::map<std::string, std::string>& settings) {
    Changes changes = kept.Read();
    std::erase_if(changes, [&](const auto& entry) {
        const auto present = settings.find(entry.first);
        return !entry.second.Replaced.contains(present == settings.end() ? "" : present->second);
    });
    kept.Write(changes);
    for (const auto& [key, change] : changes) {
        settings[key] = change.Value;
        ::Send(change.MessageId);
    }
}
