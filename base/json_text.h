#pragma once
#include <boost/json/parse_options.hpp>
#include <boost/json/value.hpp>
#include <string>
#include <string_view>

// Null for what is no JSON; `fault` then tells why, and in which line.
boost::json::value ParseJson(std::string_view text, std::string& fault,
                             const boost::json::parse_options& options = {});
