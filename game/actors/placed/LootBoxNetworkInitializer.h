#pragma once

#include "game/multiplayer/replication/NetworkInitializerBase.h"

/// Makes the crate on its object one that lies where a map has put it, for good, and holds what the map says.
class LootBoxNetworkInitializer : public NetworkInitializerBase {
public:
    static void Describe(ClassOf<LootBoxNetworkInitializer>&) {}

private:
    void OnNetworkCreated(const ValueList& data) override;
};
