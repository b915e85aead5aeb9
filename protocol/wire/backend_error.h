#pragma once
#include <map>
#include <string>
#include "base/describe.h"

enum class ErrorCode {
    InvalidArguments = 1000,  // also an unknown call, and a refusal without a code of its own
    AccountNotFound = 1001,
    AccountBanned = 1002,
    InvalidCredentials = 1003,
    AccountHasPerson = 1011,
    PersonHasAccount = 1012,
    InvalidSocialToken = 1013,
    NoSession = 1074,
    ServerFailed = 1110,  // a script error to a direct call; also one that came too early
    NoAnswer = 1123,      // made by the game: the call may have been applied, or not
};
BOOST_DESCRIBE_ENUM(ErrorCode, InvalidArguments, AccountNotFound, AccountBanned, InvalidCredentials,
                    AccountHasPerson, PersonHasAccount, InvalidSocialToken, NoSession, ServerFailed, NoAnswer)

// Why a call has no result.
struct BackendError {
    std::string Call;
    ErrorCode Code = ErrorCode::ServerFailed;
    std::string CodeName;
    int HttpStatus = 0;
    std::map<std::string, std::string> Details;  // what is wrong, by argument
    std::string Message;                         // the server's is never empty

    static BackendError Of(std::string call, ErrorCode code, std::string message);
};
BOOST_DESCRIBE_STRUCT(BackendError, (), (Call, Code, CodeName, HttpStatus, Details, Message))

// The server itself failed, and applied nothing.
struct ScriptError {
    std::string Error;
    std::string Message;
    std::string StackTrace;
};
BOOST_DESCRIBE_STRUCT(ScriptError, (), (Error, Message, StackTrace))

// What a function tells the developer, beside its result.
struct ServerLogLine {
    std::string Message;
    std::string Data;
};
BOOST_DESCRIBE_STRUCT(ServerLogLine, (), (Message, Data))
