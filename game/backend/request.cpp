/*
 * Sends a request, or settles it at once in offline mode, and hands the client's result to the
 * part that knows the response type.
 */
#include "backend/request.h"
#include "backend/offline_manager.h"

void BackendRequest::Send() {
    if (OfflineManager::OfflineMode) return AnswerOffline();
    // Both callbacks hold the request, so it lives as long as the client keeps them.
    auto self = shared_from_this();
    BackendClient::Send(
        messageId, actionId, Arguments(), [self](const CallResult& result) { self->ResultCallback(result); },
        [self](const BackendError& error) { self->ErrorCallback(error); });
}

void BackendRequest::ResultCallback(const CallResult& result) {
    if (!result.logs.empty()) {
        std::string lines;
        for (const ServerLogLine& line : result.logs)
            lines += Concat(lines.empty() ? "" : "\n", line.Message, "  ", line.Data);
        LogInfo("ServerLog: ", lines);
    }
    if (result.scriptError) {
        LogInfo("ServerError: ", result.scriptError->Error);
        LogInfo("Message: ", result.scriptError->Message);
        LogInfo("Stack: ", result.scriptError->StackTrace);
    }
    Answer(result.value);
}

void BackendRequest::ErrorCallback(const BackendError& error) {
    if (!error.Message.empty()) {
        LogInfo("ErrrLog: ", error.Message);
        if (error.Code == ErrorCode::NoSession) BackendClient::onSessionExpired();
    }
    // An error ends like offline mode: the handler gets what OnOfflineResponse returns, and the
    // hook doesn't run.
    AnswerOffline();
}
