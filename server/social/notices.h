#pragma once
#include "protocol/chat/chat_messages.h"
#include "server/backend/account.h"

// Which chat messages may pass. One that tells of an invitation or a friendship needs its deed in the books,
// and passes once for it.
namespace Notices {
void OnInvited(const Account& sender, const Account& recipient);
void OnAccepted(const Account& sender, const Account& recipient);  // of the invitation
void OnDeclined(const Account& sender, const Account& recipient);
void OnParted(const Account& leaver, const Account& left);

// What the recipient is to get, or none.
std::optional<chat::Body> Pass(const Account& sender, const std::string& recipientId, chat::Body body);
}  // namespace Notices
