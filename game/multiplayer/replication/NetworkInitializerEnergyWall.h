#pragma once

#include "game/multiplayer/replication/NetworkInitializerBase.h"

/// Gives an energy wall of a map its name and size.
class NetworkInitializerEnergyWall : public NetworkInitializerBase {
public:
    static void Describe(ClassOf<NetworkInitializerEnergyWall>&) {}

private:
    void OnNetworkCreated(const ValueList& data) override { TakeNameAndScale(data); }
};
