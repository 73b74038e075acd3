#pragma once

#include <vector>

#include "engine/objects/Component.h"

/// The colours of the player's ship.
class ShipConfigurationController : public Component {
public:
    static void Describe(ClassOf<ShipConfigurationController>&) {}

    struct ShipConfiguration {
        int currentTheme = 0;
        /// Those that the player owns.
        std::vector<int> availableThemes;

        static void Describe(ClassOf<ShipConfiguration>& it);
    };
    ShipConfiguration currentShipConfiguration;

    /// Into the player's folder.
    void SaveConfiguration() const;
};
