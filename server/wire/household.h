#pragma once
#include <boost/asio/io_context.hpp>
#include <boost/asio/steady_timer.hpp>
#include <chrono>
#include <deque>
#include <functional>
#include <memory>
#include <utility>  // Asio forgets it

// What the lines of one address have in common: their number, and a part of the relay thread's time. Who has
// used more than that waits a moment, so that others never wait for him.
class Household : public std::enable_shared_from_this<Household> {
public:
    using Clock = std::chrono::steady_clock;
    using Step = std::function<void(boost::system::error_code)>;

    explicit Household(boost::asio::io_context& io) : _timer(io) {}

    size_t lines = 0;

    bool IsSquare() const;  // it can be forgotten
    void NoteUse(Clock::duration time);
    bool MayGoOn() const;
    void Await(Step step);  // those who wait go on in turn

private:
    boost::asio::steady_timer _timer;
    Clock::time_point _paidAt = {};  // when all that it has used is made up for
    std::deque<Step> _waiting;

    void GoOn();
};
