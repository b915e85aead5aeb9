#pragma once
#include "backend/request.h"

// The request of one cloud function. Before the caller's handler runs the function's hook, which logs the
// answer and tells the analytics. All are compiled once, in request_hooks.cpp: a new one needs a line there.
template <class Function>
class HookedRequest : public FunctionRequest<Function> {
public:
    explicit HookedRequest(Function arguments = {});
    // The arguments, in the order of the function's record.
    template <class First, class... More>
    requires(!std::is_base_of_v<Function, First>) explicit HookedRequest(First first, More... more)
        : HookedRequest(Function{std::move(first), std::move(more)...}) {}
    ~HookedRequest() override;

protected:
    void OnResponse(const std::optional<typename Function::Response>& response) override;
};
