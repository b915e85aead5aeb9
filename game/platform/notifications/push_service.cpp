/*
 * Hands the backend's challenge pushes to the game's listeners, with a note of whether the window
 * was hidden; pushes of other names, or with unreadable JSON, are dropped.
 */
#include "platform/notifications/push_service.h"
#include "backend/backend_client.h"
#include "base/guid.h"
#include "base/register.h"
#include "engine/app/app.h"
#include "protocol/functions/social.h"

void PushService::Awake() { BackendClient::onPush.Add(this, &PushService::OnPush); }

// The server pushes by account. The token only tells it that the game listens.
void PushService::Register() {
    App::Post([self = Ref(this)] {
        if (self) self->onTokenReceived(ToText(Guid::New()));
    });
}

void PushService::OnPause(bool isPaused) {
    _isHidden = isPaused;
    // Stays true after the return until LateUpdate, so pushes read in that first frame still count
    // as hidden.
    _wasHidden |= isPaused;
}

void PushService::OnPush(const std::string& name, const std::string& json) {
    if (Data data; name == ChallengePush::name && FromJson(json, data)) onMessageReceived(data, _wasHidden);
}

REGISTER(PushService);
