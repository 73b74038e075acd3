/*
 * Looks through the system's network interfaces for one that is running, has an internet address
 * and isn't the loopback.
 */
#include "game/online/service/Reachability.h"

#include <ifaddrs.h>
#include <net/if.h>

#include <memory>

bool HasNetworkLine() {
    ifaddrs* first = nullptr;
    // Without a list a line is assumed.
    if (getifaddrs(&first) != 0)
        return true;
    const std::unique_ptr<ifaddrs, void (*)(ifaddrs*)> owner(first, &freeifaddrs);
    for (const ifaddrs* line = first; line; line = line->ifa_next) {
        // An interface may have no address at all.
        const int family = line->ifa_addr ? line->ifa_addr->sa_family : AF_UNSPEC;
        if ((family == AF_INET || family == AF_INET6) && (line->ifa_flags & IFF_RUNNING) &&
            !(line->ifa_flags & IFF_LOOPBACK))
            return true;
    }
    return false;
}
