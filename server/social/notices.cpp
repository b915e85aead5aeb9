/*
 * Keeps a stock of messages that may still be sent, at most one for each sender, recipient and
 * type. The On functions, called when an invitation or friendship changes, put entries in or take
 * them out, and Pass uses one up when the message comes. Messages about duels need no entry but a
 * friendship.
 */
#include "server/social/notices.h"
#include "server/social/friendship.h"
#include "server/social/public_player.h"
#include "server/storage/schema.h"

using chat::FriendEvent;
using chat::Key;

REGISTER_TABLES("notices", R"(
    CREATE TABLE unsent_notices (
        sender INTEGER NOT NULL REFERENCES accounts,
        recipient INTEGER NOT NULL REFERENCES accounts,
        type INTEGER NOT NULL, -- a chat::FriendEvent
        PRIMARY KEY (sender, recipient, type)
    ) STRICT, WITHOUT ROWID;)");

namespace {
void Allow(const Account& from, const Account& to, FriendEvent type) {
    from.Db().Run("REPLACE INTO unsent_notices VALUES (?, ?, ?)", from.Row(), to.Row(), int(type));
}

// Deleting and asking are one step, so no entry serves twice.
bool UseUp(const Account& from, const Account& to, FriendEvent type) {
    return from.Db().Run("DELETE FROM unsent_notices WHERE sender = ? AND recipient = ? AND type = ?",
                         from.Row(), to.Row(), int(type)) > 0;
}

void ForgetAll(const Account& one, const Account& other) {
    one.Db().Run(
        "DELETE FROM unsent_notices WHERE (sender = ?1 AND recipient = ?2) OR (sender = ?2 AND recipient = "
        "?1)",
        one.Row(), other.Row());
}
}  // namespace

// The game tells its no without waiting for the function, so that is allowed from the start.
void Notices::OnInvited(const Account& sender, const Account& recipient) {
    Allow(sender, recipient, FriendEvent::FriendInvite);
    Allow(recipient, sender, FriendEvent::FriendInviteReject);
}

void Notices::OnAccepted(const Account& sender, const Account& recipient) {
    // The reject entry from OnInvited is gone if the no has passed already, and then no yes is
    // allowed. It must be read before ForgetAll deletes it.
    bool isUnanswered = UseUp(recipient, sender, FriendEvent::FriendInviteReject);
    ForgetAll(sender, recipient);
    if (isUnanswered) Allow(recipient, sender, FriendEvent::FriendInviteAccept);
}

void Notices::OnDeclined(const Account& sender, const Account& recipient) {
    // The recipient's reject entry stays, so his no can still pass.
    UseUp(sender, recipient, FriendEvent::FriendInvite);
}

void Notices::OnParted(const Account& leaver, const Account& left) {
    ForgetAll(leaver, left);
    Allow(leaver, left, FriendEvent::DeleteFriend);
}

std::optional<chat::Body> Notices::Pass(const Account& sender, const std::string& recipientId,
                                        chat::Body body) {
    auto recipient = sender.Other(recipientId);
    if (!recipient) return {};
    // Goes by the order of the enum: a new type's place decides which of the two checks it meets.
    bool isAboutADuel = body.type <= FriendEvent::CantPlayRightNow;
    if (isAboutADuel ? !AreFriends(sender, *recipient) : !UseUp(sender, *recipient, body.type)) return {};

    if (body.type == FriendEvent::ChallengeAccept &&
        (body.texts[Key::PlayerA] != recipientId || body.texts[Key::PlayerB] != sender.Id()))
        return {};
    if (body.type == FriendEvent::FriendInvite) {
        // Name and avatar come from the account, whatever the sender wrote.
        ShortUserInfo info = ShortInfoOf(sender);
        body.texts = {{Key::Name, info.DisplayName}, {Key::Avatar, info.AvatarId}};
    }
    return body;
}
