/*
 * Compares the device and the number of players in the room with what a component asks for.
 */
#include "game/spares/devices/DeviceCondition.h"

#include <algorithm>

#include "engine/network/Network.h"
#include "game/foundation/settings/AppSettings.h"

void DeviceCondition::Describe(ClassOf<DeviceCondition>& it) {
    it.Field("ifDeviceType", &DeviceCondition::ifDeviceType);
    it.Field("AndNumPlayers", &DeviceCondition::AndNumPlayers);
}

bool DeviceCondition::Holds() const {
    // An empty room counts as one player, so AndNumPlayers of 1 holds there and 2 does not.
    const int players = std::max(1, static_cast<int>(network->Room().Players().size()));
    return AppSettings::instance->deviceType == ifDeviceType && players >= AndNumPlayers;
}
