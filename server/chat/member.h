#pragma once
#include <set>
#include "protocol/chat/chat_messages.h"
#include "server/chat/chat_service.h"

namespace chat {

// One connection to the chat service.
class Member final : public Peer {
public:
    Member(ChatService& service, Connection& connection);
    ~Member() override;

    void OnMessage(std::string text) override;
    void OnSent() override { Pace(); }
    void Tick();
    void ReadFriends();  // anew, from the books
    const std::string& Version() const { return _version; }

private:
    enum class State { New, LoggingIn, LoggedIn, Closed };
    using Ids = std::set<std::string>;

    ChatService& _service;
    Connection& _connection;
    std::shared_ptr<Member*> _self;  // for the answers of the books, which may come after his end
    State _state = State::New;
    int64_t _account = 0;
    std::string _id, _version;
    int _status = offline;
    Ids _friends;
    std::map<std::string, int> _watched;  // with the status that he was last told
    int64_t _lastHeard;

    void LogIn(const Message& login);
    void Enter(int64_t account, Ids friends);
    void SetStatus(int status);
    void Subscribe(const std::vector<std::string>& ids);
    void Pass(Message message);
    void Close();
    void Leave();
    void Pace();

    void Send(const Message& message);
    int StatusOf(const std::string& id) const;  // as he may see it
    void TellIfChanged(const std::string& id);
    void ShowToFriends() const;
};

}  // namespace chat
