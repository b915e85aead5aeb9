#include "server/wire/household.h"

using namespace std::chrono_literals;

namespace {
constexpr int share = 10;       // one part in so many is a household's
constexpr auto credit = 500ms;  // until it has to wait: twenty games that start at once need half of it
}  // namespace

void Household::NoteUse(Clock::duration time) { _paidAt = std::max(_paidAt, Clock::now()) + share * time; }

bool Household::IsSquare() const { return lines == 0 && _paidAt <= Clock::now(); }

bool Household::MayGoOn() const { return _waiting.empty() && _paidAt - credit <= Clock::now(); }

void Household::Await(Step step) {
    _waiting.push_back(std::move(step));
    if (_waiting.size() == 1) GoOn();
}

void Household::GoOn() {
    _timer.expires_at(_paidAt - credit);
    _timer.async_wait([self = shared_from_this()](boost::system::error_code error) {
        if (error) return;
        Step step = std::move(self->_waiting.front());
        self->_waiting.pop_front();
        step({});
        if (!self->_waiting.empty()) self->GoOn();
    });
}
