#pragma once
#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

// One description of a class serves scene files, JSON and look-up by name:
//
//     BOOST_DESCRIBE_CLASS(BallCounter, (Behaviour), (public members), (protected ones), (private ones))
//
// and a line REGISTER(BallCounter) at the end of its source file (engine/register.h).
// Listed methods can be called by name; a pair Score/SetScore is a property.
