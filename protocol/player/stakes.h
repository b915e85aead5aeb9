#pragma once
#include <boost/describe/class.hpp>

// What a duel costs and pays, in coins.
struct Stakes {
    int EntryFee = 0;
    int Prize = 0;
    int Recovery = 0;  // offered back after a defeat

    bool operator==(const Stakes&) const = default;
    BOOST_DESCRIBE_CLASS(Stakes, (), (EntryFee, Prize, Recovery), (), ())
};
