/*
 * Plays a social network on the device: popups stand for its dialogs, and graph queries are
 * answered from `_person`, who is logged in. A login is posted, opens a dialog, and passes the
 * chosen person to LogInAs, which puts him on the disk before it remembers his id in the
 * preferences. Init restores the login from these two places. Answers to callers go through
 * `answers`, which delays them or makes them fail.
 */
#include "platform/stand_ins/person_network.h"
#include <system_error>
#include "backend/backend_client.h"
#include "engine/app/prefs.h"
#include "engine/draw/sprite.h"
#include "platform/facebook_local_user.h"
#include "platform/person_picture.h"
#include "platform/stand_ins/stand_in_dialogs.h"
#include "profile/user_profile.h"
#include "ui/framework/ui_popup.h"

namespace {
constexpr const char* unavailable = "The social network is not available";

// Holds the public id of who is logged in.
std::string LoginPref() { return "LoggedInPerson_" + BackendClient::ServerKey(); }

// The name is cut at its first and last blank: "Anna Maria Berg" gives "Anna" and "Berg". Without
// a blank the whole name becomes the first name, and the last name stays empty.
FacebookFriend ProfileOf(const KeptPerson& person) {
    FacebookFriend profile;
    profile.id = person.Id;
    profile.name = person.Name;
    profile.first_name = person.Name.substr(0, person.Name.find(' '));
    if (size_t blank = person.Name.rfind(' '); blank != std::string::npos)
        profile.last_name = person.Name.substr(blank + 1);
    return profile;
}
}  // namespace

void PersonNetwork::Init(std::function<void()> done, std::function<void(bool)> onGameShown) {
    _onGameShown = std::move(onGameShown);
    try {
        std::optional<KeptPerson> kept = PersonFile::Read();
        // The login is restored only if the person on file is the one whose id was remembered. If
        // another has taken his place in the file, nobody is logged in.
        if (kept && kept->Id == Prefs::GetString(LoginPref())) _person = kept;
    } catch (const std::system_error& error) {
        LogError("The person's key can't be read: ", error.what());
    }
    // The captured shared_ptr keeps the network alive until the answer, so it must itself be owned
    // by a shared_ptr. The flag is set first, so that `done` already finds the network
    // initialized.
    answers.Post([self = shared_from_this(), done] {
        self->_isInitialized = true;
        done();
    });
}

void PersonNetwork::TellGameShown(bool isShown) const {
    if (_onGameShown) _onGameShown(isShown);
}

void PersonNetwork::LogInWithReadPermissions(const std::vector<std::string>&,
                                             std::function<void(const LoginResult&)> answer) {
    answers.Post([self = shared_from_this(), answer] {
        // An empty text means that there is nothing to report from here, because an open dialog
        // will bring the answer.
        if (std::string error = self->OpenLoginDialog(answer); !error.empty()) answer({error, false, ""});
    });
}

std::string PersonNetwork::OpenLoginDialog(std::function<void(const LoginResult&)> answer) {
    if (answers.fail) return unavailable;
    if (UIPopupGroup::IsPopupOpen(TypeOf<UIPersonLoginPopupDM>()))
        return "";  // the first tap's answer will do
    auto dialog = std::make_shared<UIPersonLoginPopupDM>();
    try {
        dialog->known = PersonFile::Read();
    } catch (const std::system_error& error) {
        return error.what();
    }
    // The server makes a person only for an account that is logged in, and has none.
    dialog->canMakeNew = UserProfile::IsLoggedIn && !UserProfile::FacebookLinked;
    if (!dialog->known && !dialog->canMakeNew) return "This data folder holds no person's key";

    // Both handlers end here. The game hears at once that it is shown again, and the caller gets
    // the result in a later frame.
    auto end = [self = shared_from_this(), answer](const LoginResult& result) {
        self->TellGameShown(true);
        self->answers.Post([answer, result] { answer(result); });
    };
    // The plain `this` stays valid because `end`, captured beside it, holds a shared_ptr to the
    // same object. LogInAs runs first, so its disk error reaches the caller as the result.
    dialog->onChosen = [this, end](const KeptPerson& person) { end(LogInAs(person)); };
    dialog->onCancelled = [end] { end({"", true, ""}); };
    if (!UIPopupGroup::Open(dialog)) return unavailable;
    // Told only once the popup is open, for only its handlers tell the game that it is shown
    // again.
    TellGameShown(false);
    return "";
}

// Linking unlinks the device, so nobody learns of a key that is not on the disk.
SocialNetwork::LoginResult PersonNetwork::LogInAs(const KeptPerson& person) {
    try {
        std::optional<KeptPerson> kept = PersonFile::Read();
        // A person already on file with the same key needs no write. If the disk throws, `_person`
        // and the preference are untouched, so an earlier login stands.
        if (!kept || kept->Key != person.Key) PersonFile::Write(person);
    } catch (const std::system_error& error) {
        return {error.what(), false, ""};
    }
    _person = person;
    // The preference gets only the id, which Init compares with the person on file. The key stays
    // out of it.
    Prefs::SetString(LoginPref(), person.Id);
    Prefs::Save();
    return {"", false, person.Key};
}

// Reads the file and not `_person`, so the name is still known after LogOut, which leaves the file
// alone.
std::string PersonNetwork::KnownName() const {
    try {
        if (std::optional<KeptPerson> kept = PersonFile::Read()) return kept->Name;
    } catch (const std::system_error& error) {
        LogWarning("Nobody is known: ", error.what());  // the login says more
    }
    return {};
}

void PersonNetwork::LogOut() {
    _person.reset();
    Prefs::Delete(LoginPref());
    Prefs::Save();
}

void PersonNetwork::Api(const std::string& query, std::function<void(const GraphResult&)> answer) {
    // The result is made now, so a logout before the answer doesn't change it. The query loses all
    // from "?" on: "/me?fields=name" is looked up as "/me" and gets the whole profile, whatever
    // fields it names.
    answers.Post([answer, result = Look(query.substr(0, query.find('?')))] { answer(result); });
}

SocialNetwork::GraphResult PersonNetwork::Look(std::string_view path) const {
    if (answers.fail) return {unavailable};
    if (!_person) return {"Nobody is logged in"};
    if (path == "/me") return {"", ToJson(ProfileOf(*_person))};
    if (path == "/me/friends" || path == "/me/invitable_friends" || path == "/" + AppId() + "/achievements")
        return {"", R"({"data":[]})"};
    // In "/12ab/picture" the second slash is at 5, so the id is the four characters from 1,
    // "12ab". The id "me" means the person logged in.
    if (size_t slash = path.find('/', 1);
        path.starts_with('/') && slash != path.npos && path.substr(slash) == "/picture") {
        std::string id(path.substr(1, slash - 1));
        return {"", "", PersonPicture(id == "me" ? _person->Id : id)->texture};
    }
    return {"The graph has no such entry"};
}

// No message travels: the two tell each other their ids in any way they like.
void PersonNetwork::AppRequest(const std::string&, const std::string& title,
                               std::function<void(const RequestResult&)> answer) {
    if (UIPopupGroup::IsPopupOpen(TypeOf<UIAppRequestPopupDM>())) return;
    auto dialog = std::make_shared<UIAppRequestPopupDM>();
    dialog->title = title;
    dialog->ownId = UserId();
    // Takes a copy of `answers` and not the network, so the dialog may outlive it. The result
    // tells of cancelling, hence the negation.
    dialog->onEnd = [late = answers, answer](bool isSent) { late.Post([=] { answer({"", !isSent}); }); };
    // The order matters: the dialog is opened only when failure isn't asked for and somebody is
    // logged in.
    if (answers.fail || !_person || !UIPopupGroup::Open(dialog))
        answers.Post([answer] { answer({unavailable}); });
}

void PersonNetwork::FeedShare(const std::string&, std::function<void(const std::string&)> answer) {
    auto dialog = std::make_shared<UISharePopupDM>();
    dialog->onEnd = [late = answers, answer] { late.Post([answer] { answer("Nothing was sent"); }); };
    // When no dialog opens, its end handler is called by hand. Every end gives the same error, so
    // a caller never takes a share for done.
    if (answers.fail || !UIPopupGroup::Open(dialog)) dialog->onEnd();
}
