#pragma once

#include <string>

/// The address whose limits count: that of the connection or, where a proxy on this computer has made it,
/// that for whom the proxy speaks by its header "X-Forwarded-For". Nobody else is believed, and of the header
/// only the last address: the others have come from outside. An IPv6 network counts as one address, since
/// each home has a whole one.
std::string AddressOfAsker(const std::string& connection, const std::string& forwardedFor);
