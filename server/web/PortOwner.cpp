/*
 * Looks through the kernel's lists of TCP sockets, first IPv4 and then IPv6, for another user's
 * listener on the port.
 */
#include "server/web/PortOwner.h"

#include <pwd.h>
#include <unistd.h>

#include <cstdio>
#include <fstream>

std::string OtherUserOfPort(int port) {
    constexpr int Listening = 10;
    for (const char* list : {"/proc/net/tcp", "/proc/net/tcp6"}) {
        std::ifstream lines(list);
        for (std::string line; std::getline(lines, line);) {
            // Number, own address and port, those of the other side, state, queues, timer, tries, user.
            int itsPort = 0, state = 0;
            uid_t owner = 0;
            // Port and state are hexadecimal there: 1F90 is port 8080, 0A is 10. The heading has
            // no number, so it yields fewer than three values and is skipped.
            if (std::sscanf(line.c_str(), "%*d: %*[0-9A-F]:%x %*s %x %*s %*s %*s %u", &itsPort, &state,
                            &owner) != 3 ||
                itsPort != port || state != Listening || owner == geteuid())
                continue;
            const passwd* user = getpwuid(owner);
            return user ? user->pw_name : std::to_string(owner);
        }
    }
    return "";
}
