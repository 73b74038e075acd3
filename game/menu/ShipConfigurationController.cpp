#include "game/menu/ShipConfigurationController.h"

#include "engine/Game.h"
#include "engine/data/DataFolder.h"
#include "engine/data/Records.h"

void ShipConfigurationController::ShipConfiguration::Describe(ClassOf<ShipConfiguration>& it) {
    it.Field("currentTheme", &ShipConfiguration::currentTheme);
    it.Field("availableThemes", &ShipConfiguration::availableThemes);
}

void ShipConfigurationController::SaveConfiguration() const {
    Game::Current()->files.Write("Data/ShipConfiguration.txt", ToJson(currentShipConfiguration));
}
