// How two who have met in a duel become friends.
#include "protocol/functions/friends.h"
#include "protocol/player/record_keys.h"
#include "server/backend/calls.h"
#include "server/social/friendship.h"
#include "server/social/notices.h"
#include "server/social/public_player.h"
#include "server/storage/schema.h"

// One invitation for each direction, so two players can have invited each other. A new row gets a
// higher number than those standing, so row gives the order of age.
REGISTER_TABLES("invitations", R"(
    CREATE TABLE invitations (
        row INTEGER PRIMARY KEY,
        sender INTEGER NOT NULL REFERENCES accounts,
        recipient INTEGER NOT NULL REFERENCES accounts,
        UNIQUE (sender, recipient)
    ) STRICT;
    CREATE INDEX invitations_by_recipient ON invitations (recipient);)");

namespace {
constexpr int rememberedOpponents = 100;
constexpr int keptInvitations = 100;  // sent ones, and received ones
constexpr size_t mostFriends = 500;

// Only the invited player's own books count: anybody can name anybody as his opponent.
bool MayInvite(const Account& sender, const Account& recipient) {
    // The recipient's last 100 duels are taken first and searched afterwards, so a declined duel
    // still fills one of the places, and an opponent from 101 duels ago no longer counts. The
    // books name the opponent by id, not by row.
    return sender.Db()
        .Number(R"(SELECT 1 FROM (SELECT opponent, is_declined FROM duels WHERE account = ?
                                  ORDER BY rowid DESC LIMIT ?) WHERE opponent = ? AND NOT is_declined)",
                recipient.Row(), rememberedOpponents, sender.Id())
        .has_value();
}

// The Status that tells whose list is full, or 0.
int FullList(const Account& own, const Account& other) {
    // When both lists are full, the caller's own is the one reported.
    if (FriendsOf(own).size() >= mostFriends) return cloud::ownFriendsAreFull;
    return FriendsOf(other).size() >= mostFriends ? cloud::othersFriendsAreFull : 0;
}

bool Remove(const Account& sender, const Account& recipient) {
    return sender.Db().Run("DELETE FROM invitations WHERE sender = ? AND recipient = ?", sender.Row(),
                           recipient.Row()) > 0;
}

// Keeps the newest 100 of the sender's sent and of the recipient's received invitations: OFFSET
// skips those and LIMIT -1 takes the whole rest, so with 101 the oldest goes. The one just made is
// the newest in both lists and stays. A dropped row may name another player on either side, so
// both come back by RETURNING.
void DropOldest(const Account& sender, const Account& recipient) {
    Rows dropped = sender.Db().Query(R"(DELETE FROM invitations WHERE
        row IN (SELECT row FROM invitations WHERE sender = ?1 ORDER BY row DESC LIMIT -1 OFFSET ?3) OR
        row IN (SELECT row FROM invitations WHERE recipient = ?2 ORDER BY row DESC LIMIT -1 OFFSET ?3)
        RETURNING sender, recipient)",
                                     sender.Row(), recipient.Row(), keptInvitations);
    while (dropped.Next())
        Notices::OnDeclined(sender.Other(dropped.Number(0)), sender.Other(dropped.Number(1)));
}

cloud::StatusResponse InviteFriend(Account& account, const cloud::InviteFriend& call, UnixTime) {
    auto invited = account.Other(call.FriendUserInfo.Id);
    if (!invited || invited->Row() == account.Row() || AreFriends(account, *invited) ||
        !MayInvite(account, *invited))
        return {socialRefusal};
    if (const int full = FullList(account, *invited)) return {full};
    // A repeated invitation ends without a fresh notice, so it allows no second message.
    if (!account.Db().Run("INSERT OR IGNORE INTO invitations (sender, recipient) VALUES (?, ?)",
                          account.Row(), invited->Row()))
        return {};  // it stands already
    Notices::OnInvited(account, *invited);
    DropOldest(account, *invited);
    return {};
}

cloud::StatusResponse AcceptFriend(ServerTransaction& transaction, const cloud::AcceptFriend& call) {
    Account account = Calls::Caller(transaction);
    auto sender = account.Other(call.Id);
    if (!sender) return {socialRefusal};
    // If both invited each other and both accept, the first acceptance clears both invitations;
    // the second finds none but gets 0, as they are friends.
    if (!Remove(*sender, account))
        return {AreFriends(account, *sender) ? 0 : socialRefusal};  // their words may have crossed
    if (const int full = FullList(account, *sender)) return {full};
    // An invitation the other way has lost its purpose.
    Remove(account, *sender);
    MakeDirectFriends(account, *sender);
    NoteChangedFriendship(transaction, account, *sender);
    Notices::OnAccepted(*sender, account);
    return {};
}

cloud::StatusResponse DeleteFriendInvitation(Account& account, const cloud::DeleteFriendInvitation& call,
                                             UnixTime) {
    auto sender = account.Other(call.Id);
    if (!sender || !Remove(*sender, account)) return {socialRefusal};
    // Marks the decliner's duels with this sender, so MayInvite refuses him until a newer,
    // unmarked duel is among the last 100.
    account.Db().Run("UPDATE duels SET is_declined = 1 WHERE account = ? AND opponent = ?", account.Row(),
                     call.Id);
    Notices::OnDeclined(*sender, account);
    return {};
}

void ReportInvitations(Account& account, CombinedInfo& info, UnixTime) {
    // Each query must give the other player's row as its first column. The oldest invitation comes
    // first, and an empty list is written too.
    auto report = [&](const char* key, Sql others) {
        std::vector<ShortUserInfo> players;
        for (Rows rows = account.Db().Query(others, account.Row()); rows.Next();)
            players.push_back(ShortInfoOf(account.Other(rows.Number(0))));
        info.ReadOnlyData[key] = ToJson(players);
    };
    report(PlayerDataType::FriendInvitesSent,
           "SELECT recipient FROM invitations WHERE sender = ? ORDER BY row");
    report(PlayerDataType::FriendInvitesReceived,
           "SELECT sender FROM invitations WHERE recipient = ? ORDER BY row");
}
}  // namespace

REGISTER_CALL(InviteFriend);
REGISTER_CALL(AcceptFriend, Repeat::GetsStoredAnswer);
REGISTER_CALL(DeleteFriendInvitation);
REGISTER_COMBINED_INFO(ReportInvitations);
