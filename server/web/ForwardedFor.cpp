/*
 * Finds the address under which an asker is counted. The header is read only for connections from
 * 127.x; its last entry loses its port, is parsed and is printed again, so that one address has
 * one spelling. Where that fails, the connection's own address stands.
 */
#include "server/web/ForwardedFor.h"

#include <arpa/inet.h>

#include <algorithm>
#include <array>
#include <cstring>

#include "engine/text/Strings.h"

namespace {

std::string Text(int family, const void* address) {
    std::array<char, INET6_ADDRSTRLEN> text{};
    return inet_ntop(family, address, text.data(), text.size());
}

/// "::1" of "[::1]:80", and "10.0.0.1" of "10.0.0.1:80".
std::string WithoutPort(const std::string& address) {
    if (address.starts_with('['))
        return address.substr(1, address.find(']') - 1);
    // A bare IPv6 address has at least two colons and stays whole.
    return std::ranges::count(address, ':') == 1 ? address.substr(0, address.find(':')) : address;
}

/// Empty where there is none.
std::string LastAddressIn(const std::string& header) {
    // Without a comma, npos + 1 is 0: the whole header.
    const std::string address =
        WithoutPort(std::string(Trimmed(std::string_view(header).substr(header.rfind(',') + 1))));
    in_addr four{};
    if (inet_pton(AF_INET, address.c_str(), &four) == 1)
        return Text(AF_INET, &four);
    in6_addr six{};
    if (inet_pton(AF_INET6, address.c_str(), &six) != 1)
        return "";
    constexpr std::size_t BytesOfNetwork = 8, BytesBeforeFour = 12;
    if (IN6_IS_ADDR_V4MAPPED(&six))
        return Text(AF_INET, six.s6_addr + BytesBeforeFour);
    // "2001:db8:1:2:3:4:5:6" becomes "2001:db8:1:2::".
    std::memset(six.s6_addr + BytesOfNetwork, 0, sizeof(six) - BytesOfNetwork);
    return Text(AF_INET6, &six);
}

}  // namespace

std::string AddressOfAsker(const std::string& connection, const std::string& forwardedFor) {
    const std::string asker = connection.starts_with("127.") ? LastAddressIn(forwardedFor) : "";
    return asker.empty() ? connection : asker;
}
