#pragma once

#include "game/multiplayer/replication/NetworkInitializerBase.h"

/// Gives a door of a map its name, size and countdown.
class NetworkInitializerAnimatedDoor : public NetworkInitializerBase {
public:
    static void Describe(ClassOf<NetworkInitializerAnimatedDoor>&) {}

private:
    void OnNetworkCreated(const ValueList& data) override;
};
