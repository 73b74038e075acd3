#pragma once

#include <netinet/in.h>

#include <chrono>
#include <deque>
#include <random>
#include <string>

/// Carries the packets between one client and a service on this machine, until it is cut.
class UdpCable {
public:
    /// The service sees the client at 127.0.0.1, or at another of this machine's addresses, 127.0.1.`neighbour`.
    explicit UdpCable(int servicePort, int neighbour = 0);
    ~UdpCable();
    UdpCable(const UdpCable&) = delete;

    // Where the client is to connect.

    std::string Address() const;
    int Port() const;
    /// Passes on what has come from either side.
    void Carry();

    bool isCut = false;
    /// Each way: how long a packet takes, and the share of those that are lost.
    std::chrono::milliseconds delay{0};
    float loss = 0;
    /// With the headers of IP and UDP.
    long bytesToClient = 0;

private:
    struct Packet {
        std::chrono::steady_clock::time_point due;
        bool isFromService;
        std::string bytes;
    };

    sockaddr_in Own() const;
    void TakeIn();

    std::deque<Packet> underWay;
    std::mt19937 chance;
    int handle;
    sockaddr_in service;
    sockaddr_in client{};
};
