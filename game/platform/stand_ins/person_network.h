#pragma once
#include <optional>
#include "platform/social_network.h"
#include "platform/stand_ins/late_answers.h"
#include "platform/stand_ins/person_file.h"

// The game's own social network. A person is a name, a public id and a key that the server issues once; the
// key is the access token. The graph is answered on the device.
class PersonNetwork : public SocialNetwork, public std::enable_shared_from_this<PersonNetwork> {
public:
    LateAnswers answers;

    void Init(std::function<void()> done, std::function<void(bool isShown)> onGameShown) override;
    bool IsInitialized() const override { return _isInitialized; }
    std::string AppId() const override { return "brickvolley"; }

    void LogInWithReadPermissions(const std::vector<std::string>& permissions,
                                  std::function<void(const LoginResult&)> answer) override;
    void LogOut() override;  // the key stays
    bool IsLoggedIn() const override { return _person.has_value(); }
    std::string AccessToken() const override { return _person ? _person->Key : ""; }
    std::string UserId() const override { return _person ? _person->Id : ""; }
    std::string KnownName() const override;

    void Api(const std::string& query, std::function<void(const GraphResult&)> answer) override;
    void AppRequest(const std::string& message, const std::string& title,
                    std::function<void(const RequestResult&)> answer) override;
    void FeedShare(const std::string& link, std::function<void(const std::string& error)> answer) override;

private:
    bool _isInitialized = false;
    std::optional<KeptPerson> _person;  // who is logged in
    std::function<void(bool)> _onGameShown;

    std::string OpenLoginDialog(std::function<void(const LoginResult&)> answer);  // answers why it couldn't
    LoginResult LogInAs(const KeptPerson& person);
    GraphResult Look(std::string_view path) const;
    void TellGameShown(bool isShown) const;
};
