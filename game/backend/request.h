#pragma once
#include "backend/backend_client.h"

// A call of a cloud function. Make it shared, fill it, and call it once:
//
//     auto request = std::make_shared<PlayFabBuyBallsRequest>();
//     request->Count = 5;
//     request->Call(this, [this](const auto& response) { if (response && response->Status == 0) ... });
//
// It then lives until its handler has run, or until the game is reloaded.

// The part of a request that is the same for every kind of response.
class BackendRequest : public std::enable_shared_from_this<BackendRequest> {
public:
    std::string messageId = BackendClient::NewId();  // the same for every send

    virtual ~BackendRequest() = default;

    // The client's answer to one send.
    virtual void ResultCallback(const CallResult& result);
    virtual void ErrorCallback(const BackendError& error);

protected:
    const std::string actionId;  // the function's name

    explicit BackendRequest(std::string function) : actionId(std::move(function)) {}
    void Send();

private:
    virtual std::string Arguments() const = 0;                         // JSON
    virtual void Answer(const std::optional<std::string>& value) = 0;  // the hook, then the handler
    virtual void AnswerOffline() = 0;                                  // the handler alone
};

template <class T>
class PlayFabBaseRequest : public BackendRequest {
public:
    using Handler = std::function<void(const std::optional<T>&)>;

    // The handler gets none when there is no answer. In offline mode that happens inside the call.
    void Call(Handler handler = {}) {
        onResponse = std::move(handler);
        Send();
    }
    // The handler ends with its owner. The request and its hook go on.
    void Call(Referable* owner, Handler handler) {
        Call([owner = Ref<Referable>(owner), handler = std::move(handler)](const std::optional<T>& response) {
            if (owner) handler(response);
        });
    }

protected:
    Handler onResponse;

    using BackendRequest::BackendRequest;
    virtual void OnResponse(const std::optional<T>&) {}  // the request's own hook, before the handler
    virtual std::optional<T> OnOfflineResponse() { return {}; }

private:
    void Answer(const std::optional<std::string>& value) override {
        std::optional<T> response;
        if (value) FromJson(*value, response);  // a result that doesn't fit stays none
        OnResponse(response);
        if (onResponse) onResponse(response);
    }
    void AnswerOffline() override {
        if (onResponse) onResponse(OnOfflineResponse());
    }
};

// Sends again at once after an error or a script error, three times in all.
template <class T>
class PlayFabSelfRetryingRequest : public PlayFabBaseRequest<T> {
public:
    static inline Event<const std::string&> onApiCallError;

    void ResultCallback(const CallResult& result) override {
        if (!result.scriptError || !TryAgain()) BackendRequest::ResultCallback(result);
    }
    void ErrorCallback(const BackendError& error) override {
        const bool cameTooEarly = error.Code == ErrorCode::ServerFailed;
        if (cameTooEarly || !TryAgain()) BackendRequest::ErrorCallback(error);
    }

protected:
    using PlayFabBaseRequest<T>::PlayFabBaseRequest;

private:
    int retryCounter = 0;
    int maxRetryAmount = 3;

    bool TryAgain() {
        if (++retryCounter >= maxRetryAmount) {
            BackendClient::onConnectionLost(this->messageId);
            return false;
        }
        this->Send();
        return true;
    }
};

// The request of a function whose record is in protocol/functions. It has the record's members, and sends
// those. The game's own, in requests/, also log the answer and tell the analytics:
//
//     using PlayFabBuyBallsRequest = HookedRequest<cloud::BuyBalls>;
template <class Function>
class FunctionRequest : public PlayFabSelfRetryingRequest<typename Function::Response>, public Function {
public:
    explicit FunctionRequest(Function arguments = {})
        : PlayFabSelfRetryingRequest<typename Function::Response>(Function::name),
          Function(std::move(arguments)) {}

private:
    std::string Arguments() const override { return ToJson<Function>(*this); }
};
