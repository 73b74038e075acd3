#pragma once

#include <string>

#include "engine/objects/Component.h"

struct LogEntry;

/// Sends what the game logs to all machines of the local network, so that a headset can be watched from any
/// of them. Everybody there can read it: it is off in every new run until the player switches it on.
class Broadcaster : public Component {
public:
    static void Describe(ClassOf<Broadcaster>& it);

    int broadcastPort = 9999;
    /// All machines of the network.
    std::string remoteEndPoint = "255.255.255.255";

    void EnableBroadcaster(bool enable);
    bool IsLogEnabled() const { return logEnabled; }

private:
    void OnEnabled() override;
    void OnDisabled() override;

    void HandlelogMessageReceived(const LogEntry& entry);

    bool logEnabled = false;
    int client = -1;
};
