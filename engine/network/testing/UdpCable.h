#pragma once

#include <netinet/in.h>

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

private:
    int handle;
    sockaddr_in service;
    sockaddr_in client{};
};
