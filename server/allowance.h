#pragma once
#include <cstddef>
#include <cstdint>
#include <deque>
#include <map>

// Lets each one do something only so often within a while.
template <class Who>
class Allowance {
public:
    Allowance(size_t most, int64_t milliseconds) : _most(most), _while(milliseconds) {}

    bool Take(const Who& who, int64_t now) {
        std::deque<int64_t>& times = _times[who];
        while (!times.empty() && now - times.front() >= _while) times.pop_front();
        if (times.size() >= _most) return false;
        times.push_back(now);
        return true;
    }

    // Forgets those who have their whole allowance again.
    void Tidy(int64_t now) {
        std::erase_if(_times, [&](const auto& entry) {
            return entry.second.empty() || now - entry.second.back() >= _while;
        });
    }

private:
    size_t _most;
    int64_t _while;
    std::map<Who, std::deque<int64_t>> _times;
};
