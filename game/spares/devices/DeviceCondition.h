#pragma once

#include "game/foundation/settings/BuildSettings.h"

/// Asks for a kind of device, and for enough players if wanted.
struct DeviceCondition {
    static void Describe(ClassOf<DeviceCondition>& it);

    BuildSettings::DeviceType ifDeviceType = BuildSettings::DeviceType::Standalone;
    /// At least so many in the room; below 0 any number will do.
    int AndNumPlayers = -1;

    bool Holds() const;
};
