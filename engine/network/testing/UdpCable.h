#pragma once

#include <netinet/in.h>

#include <chrono>
#include <deque>
#include <random>
#include <string>

/// Carries the packets between one client and a service on this machine, until it is cut.
class UdpCable {
public:
    explicit UdpCable(int servicePort);
    ~UdpCable();
    UdpCable(const UdpCable&) = delete;

    /// Where the client is to connect.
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

    void TakeIn();

    std::deque<Packet> underWay;
    std::mt19937 chance;
    int handle;
    sockaddr_in service;
    sockaddr_in client{};
};
