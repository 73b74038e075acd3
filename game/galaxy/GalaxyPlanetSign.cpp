/*
 * Writes a planet's name, the number of its fighters and one icon into the title on the board.
 * Show builds the text, and SignOf picks the icon from the planet's state and the attack.
 */
#include "game/galaxy/GalaxyPlanetSign.h"

#include "game/foundation/language/LocalizationManager.h"
#include "game/galaxy/GalaxyGameController.h"

namespace {

std::string SignOf(const GalaxyPlanet& planet, bool isAttacked) {
    // The first match wins, so the order is a ranking: an attack hides all else, and a homeworld
    // never shows as contested or locked. Only the last case asks the galaxy's configuration.
    if (isAttacked)
        return "assault";
    if (planet.homeworld)
        return planet.IsHeld() ? "homeworld" : "alien";
    if (planet.controlledBy == GalaxyPlanet::Contested)
        return "contested";
    return GalaxyGameController::instance->config.IsOpen(planet) ? "" : "lock";
}

}  // namespace

void GalaxyPlanetSign::Describe(ClassOf<GalaxyPlanetSign>& it) {
    it.Field("planetTitle", &GalaxyPlanetSign::planetTitle);
}

void GalaxyPlanetSign::Show(const GalaxyPlanet& planet, int fighters, bool isAttacked) {
    // Tags are taken out of the translated name before the icon's own tag is added; the other way
    // round the icon would go too.
    std::string text = WithoutTags(LocalizationManager::GetText(planet.name));
    if (fighters > 0)
        text += " <icon=army>" + std::to_string(fighters);
    planetTitle->SetText(text);
    planetTitle->SetIcon(SignOf(planet, isAttacked));
}
