#pragma once
#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <vector>
#include "protocol/wire/backend_error.h"

// The envelopes of the backend's messages; server/README.md tells them. What is inside stays JSON text.
namespace wire {

inline constexpr const char* backendService = "backend";
inline constexpr size_t longestRequest = 64 << 10;  // bytes of one message to any service
inline constexpr size_t longestAnswer = 8 << 20;

// What the server answered, short of an error.
struct Result {
    std::optional<std::string> value;
    std::optional<ScriptError> scriptError;
    std::vector<ServerLogLine> logs;
};

// An answer, or with a name in `push` something that the server says by itself.
struct FromServer {
    std::string id;
    Result result;
    std::optional<BackendError> error;
    std::string push, pushData;
};

std::string WriteRequest(std::string_view id, std::string_view call, std::string_view arguments);
std::string WriteAnswer(std::string_view id, const Result& result);
std::string WriteAnswer(std::string_view id, const BackendError& error);
std::string WritePush(std::string_view name, std::string_view data);
std::optional<FromServer> ReadFromServer(std::string_view message);  // none when it is no such message

}  // namespace wire
