#pragma once
#include <boost/describe/class.hpp>
#include <cstdint>
#include <string>

struct LifeCurrencyData {
    int64_t LastUsedLife = 0;  // Unix milliseconds; the wait for the next life runs from here

    BOOST_DESCRIBE_CLASS(LifeCurrencyData, (), (LastUsedLife), (), ())
};

struct PVEProgressStatus {
    int StarAmount = 0;  // the best so far, up to 3

    BOOST_DESCRIBE_CLASS(PVEProgressStatus, (), (StarAmount), (), ())
};

struct PVEChestClaimStatusData {
    std::string PVEChestID;
    bool isClaimed = false;

    BOOST_DESCRIBE_CLASS(PVEChestClaimStatusData, (), (PVEChestID, isClaimed), (), ())
};
