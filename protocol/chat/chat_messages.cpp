/*
 * Turns chat messages into JSON text and back. Write and Read both go through ForEachMember, which
 * alone decides what members an operation has, so the two directions can't drift apart. Write
 * passes a visitor that stores each member with ValueOf, and Read passes one that fills it with
 * Take. The first Take that fails ends the visit, and Read then drops the half-filled message and
 * returns none.
 */
#include "protocol/chat/chat_messages.h"
#include <algorithm>
#include <array>
#include <boost/json/parse.hpp>
#include <boost/json/serialize.hpp>

namespace json = boost::json;

namespace chat {
namespace {
// In the order of Op: Write indexes this by the operation and Read casts the position found back
// to Op, so a new operation needs its name at the same place.
constexpr std::array<std::string_view, 11> opNames{"Login",      "ComeBack", "SetStatus", "Subscribe",
                                                   "Send",       "Welcome",  "Refused",   "Replaced",
                                                   "Subscribed", "Changed",  "Delivered"};

// The texts a body must have to be read. Types under default need none, and Read leaves out keys
// that aren't listed here.
std::vector<Key> KeysOf(FriendEvent type) {
    switch (type) {
        case FriendEvent::Challenge:
        case FriendEvent::ChallengeResponse: return {Key::ArenaId};
        case FriendEvent::ChallengeAccept: return {Key::RoomName, Key::ArenaId, Key::PlayerA, Key::PlayerB};
        case FriendEvent::FriendInvite: return {Key::Name, Key::Avatar};
        default: return {};
    }
}

// Keys travel as their numbers, so a Challenge for arena A is {"0":1,"2":"A"}. Reordering Key
// would change the format.
std::string NameOf(Key key) { return std::to_string(int(key)); }

// Visits the members of its operation, for as long as the visitor says yes.
bool ForEachMember(auto& message, auto visit) {
    switch (message.op) {
        case Op::Login:
        case Op::ComeBack:
            return visit("id", message.id) && visit("token", message.token) &&
                   visit("version", message.version);
        case Op::SetStatus: return visit("status", message.status);
        case Op::Subscribe: return visit("ids", message.ids);
        case Op::Subscribed:
        case Op::Changed: return visit("statuses", message.statuses);
        case Op::Send: return visit("to", message.to) && visit("body", message.body);
        case Op::Delivered:
            return visit("from", message.from) && visit("to", message.to) && visit("body", message.body);
        // Welcome, Refused and Replaced consist of "op" alone.
        default: return true;
    }
}

json::value ValueOf(const std::string& text) { return json::value(text); }
json::value ValueOf(int number) { return number; }
json::value ValueOf(const std::vector<std::string>& ids) { return json::array(ids.begin(), ids.end()); }
json::value ValueOf(const std::map<std::string, int>& statuses) {
    return json::object(statuses.begin(), statuses.end());
}
json::value ValueOf(const Body& body) {
    json::object table;
    table[NameOf(Key::MessageType)] = int(body.type);
    for (const auto& [key, text] : body.texts) table[NameOf(key)] = text;
    return table;
}

bool Take(const json::value* value, std::string& text) {
    if (!value || !value->is_string()) return false;
    text = std::string_view(value->get_string());
    return true;
}

// Takes whole numbers from 0 to 255 only; 256, -1 and 2.0 are refused. Statuses and body types
// both pass here.
bool Take(const json::value* value, int& byte) {
    if (!value || !value->is_int64() || value->get_int64() < 0 || value->get_int64() > 255) return false;
    byte = int(value->get_int64());
    return true;
}

bool Take(const json::value* value, std::vector<std::string>& ids) {
    return value && value->is_array() && std::ranges::all_of(value->get_array(), [&](const auto& id) {
               // The element is added before it is checked, so a failure leaves a partial list
               // behind. An empty array is accepted.
               return Take(&id, ids.emplace_back());
           });
}

bool Take(const json::value* value, std::map<std::string, int>& statuses) {
    return value && value->is_object() && std::ranges::all_of(value->get_object(), [&](const auto& entry) {
               return Take(&entry.value(), statuses[std::string(entry.key())]);
           });
}

bool Take(const json::value* value, Body& body) {
    const json::object* table = value ? value->if_object() : nullptr;
    int type = 0;
    if (!table || !Take(table->if_contains(NameOf(Key::MessageType)), type)) return false;
    // The cast can't wrap, since Take has kept the number within a byte; otherwise 257 would pass
    // for a Challenge.
    body.type = FriendEvent(type);
    if (body.type < FriendEvent::Challenge || body.type > FriendEvent::DeleteFriend) return false;
    // A missing key gives Take a null pointer, which it refuses like a value of the wrong kind.
    return std::ranges::all_of(
        KeysOf(body.type), [&](Key key) { return Take(table->if_contains(NameOf(key)), body.texts[key]); });
}
}  // namespace

std::string Write(const Message& message) {
    json::object object;
    object["op"] = opNames[size_t(message.op)];
    ForEachMember(message, [&](const char* name, const auto& member) {
        object[name] = ValueOf(member);
        return true;
    });
    return json::serialize(object);
}

std::optional<Message> Read(std::string_view text) {
    // With an error code, parse reports malformed text here instead of throwing.
    boost::system::error_code problem;
    json::value parsed = json::parse(text, problem);
    const json::object* object = problem ? nullptr : parsed.if_object();
    std::string opName;
    if (!object || !Take(object->if_contains("op"), opName)) return {};
    auto op = std::ranges::find(opNames, opName);
    if (op == opNames.end()) return {};

    Message message{.op = Op(op - opNames.begin())};
    auto take = [&](const char* name, auto& member) { return Take(object->if_contains(name), member); };
    if (!ForEachMember(message, take)) return {};
    return message;
}

}  // namespace chat
