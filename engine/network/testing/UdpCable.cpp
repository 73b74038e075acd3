/*
 * Sits between a client and a service as a single UDP socket that both send to. `TakeIn` empties
 * the socket, tells the sides apart and queues each packet with the time it is due; `Carry` sends
 * it on to the other side. Packets move only while `Carry` is being called, so it has to be called
 * often.
 */
#include "engine/network/testing/UdpCable.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <array>
#include <system_error>

namespace {

sockaddr_in Loopback(int port) {
    return {.sin_family = AF_INET,
            .sin_port = htons(static_cast<in_port_t>(port)),
            .sin_addr = {htonl(INADDR_LOOPBACK)}};
}

}  // namespace

UdpCable::UdpCable(int servicePort, int neighbour)
    : handle(socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK, 0)), service(Loopback(servicePort)) {
    // Port 0 lets the system choose a free one, which `Own` then asks for.
    sockaddr_in any = Loopback(0);
    if (neighbour > 0)
        any.sin_addr.s_addr = htonl(0x7F000100 + static_cast<in_addr_t>(neighbour));
    if (bind(handle, reinterpret_cast<const sockaddr*>(&any), sizeof(any)) != 0)
        throw std::system_error(errno, std::generic_category(), "No port on the loopback");
    chance.seed(static_cast<unsigned>(Port()));
}

UdpCable::~UdpCable() {
    close(handle);
}

std::string UdpCable::Address() const {
    return inet_ntoa(Own().sin_addr);
}

int UdpCable::Port() const {
    return ntohs(Own().sin_port);
}

sockaddr_in UdpCable::Own() const {
    sockaddr_in own{};
    socklen_t size = sizeof(own);
    getsockname(handle, reinterpret_cast<sockaddr*>(&own), &size);
    return own;
}

void UdpCable::Carry() {
    // 20 bytes for IPv4 and 8 for UDP: a packet of 100 bytes counts as 128.
    constexpr long Headers = 28;
    TakeIn();
    // Looks only at the front, so packets keep their order: when `delay` gets shorter, later ones
    // still wait for those before them.
    for (; !underWay.empty() && underWay.front().due <= std::chrono::steady_clock::now();
         underWay.pop_front()) {
        const Packet& packet = underWay.front();
        sendto(handle, packet.bytes.data(), packet.bytes.size(), 0,
               reinterpret_cast<const sockaddr*>(packet.isFromService ? &client : &service),
               sizeof(sockaddr_in));
        if (packet.isFromService)
            bytesToClient += std::ssize(packet.bytes) + Headers;
    }
}

void UdpCable::TakeIn() {
    std::array<char, 4096> packet;
    for (;;) {
        sockaddr_in from{};
        socklen_t size = sizeof(from);
        const ssize_t length =
            recvfrom(handle, packet.data(), packet.size(), 0, reinterpret_cast<sockaddr*>(&from), &size);
        // The socket doesn't block, so this is how an empty one ends the loop. A length of 0 is a
        // packet without content and is carried too.
        if (length < 0)
            return;
        const bool isFromService = from.sin_port == service.sin_port;
        // The client's address is learned from what it sends, so it has to speak before the
        // service can reach it.
        if (!isFromService)
            client = from;
        if (!isCut && !std::bernoulli_distribution(loss)(chance))
            underWay.push_back({std::chrono::steady_clock::now() + delay, isFromService,
                                std::string(packet.data(), static_cast<std::size_t>(length))});
    }
}
