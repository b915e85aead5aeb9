/*
 * Finds the household whose limits an address shares: an IPv4 address whole, an IPv6 one by its
 * first 64 bits.
 */
#include "server/wire/origin.h"
#include <boost/asio/ip/address.hpp>
#include <boost/asio/ip/network_v6.hpp>

namespace ip = boost::asio::ip;

Origin Origin::Of(const std::string& text) {
    ip::address address = ip::make_address(text);
    if (address.is_v4()) return {text, text};
    ip::address_v6 v6 = address.to_v6();
    if (v6.is_v4_mapped()) return Of(ip::make_address_v4(ip::v4_mapped, v6).to_string());
    return {text, ip::make_network_v6(v6, 64).canonical().to_string()};
}
