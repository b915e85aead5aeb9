// The social network: new persons, and the ids that they enter.
#include <algorithm>
#include "protocol/functions/social.h"
#include "server/backend/calls.h"
#include "server/backend/names.h"
#include "server/backend/newcomers.h"
#include "server/backend/persons.h"
#include "server/backend/transaction.h"
#include "server/social/friendship.h"
#include "server/storage/database.h"

namespace {
constexpr int mostEnteredIds = 500;

direct::CreatePerson::Response CreatePerson(ServerTransaction& transaction,
                                            const direct::CreatePerson& call) {
    Account account = Calls::Caller(transaction);
    if (account.Linked().SocialNetwork)
        throw Refusal("The account already has a person", ErrorCode::AccountHasPerson);
    auto name = CheckedName(call.Name);
    if (!name) throw Refusal("A name has 3 to 16 characters, and no control characters");

    transaction.newcomers.Admit("person", transaction.origin, transaction.now);
    Database& db = account.Db();
    // An account keeps at most one person of its making that isn't linked yet; linked ones have an
    // account and stay.
    db.Run("DELETE FROM persons WHERE maker = ? AND account IS NULL", account.Row());
    Persons::Issued person = Persons::Create(db, *name);
    // Create isn't told who asks, so the maker is noted afterwards; the DELETE above looks for it
    // at the next call.
    db.Run("UPDATE persons SET maker = ? WHERE row = ?", account.Row(), person.row);
    return {person.id, *name, person.key};
}

cloud::EmptyResponse EnterPersonId(ServerTransaction& transaction, const direct::EnterPersonId& call) {
    Account account = Calls::Caller(transaction);
    if (!account.Linked().SocialNetwork) throw Refusal("The account has no person");
    auto id = Persons::CheckedId(call.PersonId);
    if (!id) throw Refusal("A person's id is 8 hexadecimal digits");

    Database& db = account.Db();
    // An id entered before ends here and notes no change.
    if (!db.Run("INSERT OR IGNORE INTO entered_persons VALUES (?, ?)", account.Row(), *id)) return {};
    // The new row is counted already: 500 ids pass, the 501st is refused.
    if (db.Number("SELECT count(*) FROM entered_persons WHERE account = ?", account.Row()) > mostEnteredIds)
        throw Refusal("No more ids can be entered");
    // The id may be nobody's, and that gets the same answer. If it has an account, the view
    // already takes in the new row, so the second of two mutual entries makes AreFriends true, and
    // both players are noted.
    auto row = db.Number("SELECT account FROM persons WHERE id = ?", *id);
    if (row && AreFriends(account, account.Other(*row)))
        NoteChangedFriendship(transaction, account, account.Other(*row));
    return {};
}
}  // namespace

// Run again, it deletes the first run's person, if still unlinked, and makes another.
REGISTER_CALL(CreatePerson, Repeat::RunsAgain);
REGISTER_CALL(EnterPersonId, Repeat::GetsStoredAnswer);
