/*
 * Builds a whole BackendError from a call, a code and a message; the code's name and HTTP status
 * follow from it, so NoSession becomes "NoSession" with 401.
 */
#include "protocol/wire/backend_error.h"
#include <boost/describe/enum_to_string.hpp>

namespace {
int HttpStatusOf(ErrorCode code) {
    switch (code) {
        case ErrorCode::NoSession: return 401;
        case ErrorCode::ServerFailed: return 500;
        case ErrorCode::NoAnswer: return 503;
        default: return 400;
    }
}
}  // namespace

BackendError BackendError::Of(std::string call, ErrorCode code, std::string message) {
    const char* name = boost::describe::enum_to_string(code, "Unknown");
    return {std::move(call), code, name, HttpStatusOf(code), {}, std::move(message)};
}
