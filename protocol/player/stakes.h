#pragma once
#include <boost/describe/class.hpp>

// What a duel costs and pays, in coins.
struct Stakes {
    int EntryFee = 0;
    int Prize = 0;
    int Recovery = 0;  // offered back after a defeat

    BOOST_DESCRIBE_CLASS(Stakes, (), (EntryFee, Prize, Recovery), (), ())
};
