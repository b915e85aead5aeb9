/*
 * Builds and parses the JSON envelopes that carry calls, answers and pushes. The writers quote ids
 * and names but splice arguments, results and push data in as they are, so a caller must pass
 * valid JSON there. The reader takes an envelope apart and serializes each payload to text again,
 * for the caller to interpret.
 */
#include "protocol/wire/messages.h"
#include <boost/json/parse.hpp>
#include <boost/json/serialize.hpp>
#include "base/json.h"
#include "base/text.h"

namespace json = boost::json;

namespace {
std::string Quoted(std::string_view text) { return json::serialize(json::string_view(text)); }
}  // namespace

std::string wire::WriteRequest(std::string_view id, std::string_view call, std::string_view arguments) {
    return Concat(R"({"id":)", Quoted(id), R"(,"call":)", Quoted(call), R"(,"args":)", arguments, "}");
}

std::string wire::WriteAnswer(std::string_view id, const Result& result) {
    std::string message = Concat(R"({"id":)", Quoted(id));
    // An absent value leaves out its key, while the text "null" is written and read back as a
    // value.
    if (result.value) message.append(R"(,"result":)").append(*result.value);
    if (result.scriptError) message += R"(,"scriptError":)" + ToJson(*result.scriptError);
    if (!result.logs.empty()) message += R"(,"logs":)" + ToJson(result.logs);
    return message += '}';
}

std::string wire::WriteAnswer(std::string_view id, const BackendError& error) {
    return Concat(R"({"id":)", Quoted(id), R"(,"error":)", ToJson(error), "}");
}

std::string wire::WritePush(std::string_view name, std::string_view data) {
    return Concat(R"({"push":)", Quoted(name), R"(,"data":)", data, "}");
}

std::optional<wire::FromServer> wire::ReadFromServer(std::string_view message) {
    boost::system::error_code problem;
    json::value parsed = json::parse(message, problem);
    if (problem || !parsed.is_object()) return {};
    FromServer read;
    for (const auto& [name, value] : parsed.get_object()) {
        std::string text = json::serialize(value);
        bool fits = true;
        // Names that match no branch are passed over, since fits stays true.
        if (name == "result")
            read.result.value = std::move(text);
        else if (name == "data")
            read.pushData = std::move(text);
        else if (name == "id")
            fits = FromJson(text, read.id);
        else if (name == "push")
            fits = FromJson(text, read.push);
        else if (name == "error")
            fits = FromJson(text, read.error);
        else if (name == "scriptError")
            fits = FromJson(text, read.result.scriptError);
        else if (name == "logs")
            fits = FromJson(text, read.result.logs);
        if (!fits) return {};
    }
    // Exactly one of id and push must be filled: a message with both or with neither is refused.
    if (read.id.empty() == read.push.empty()) return {};
    return read;
}
