/*
 * Puts the pictures of a planet on the sides of the loading screen whenever its object is enabled.
 * The planet follows from the scene ahead or, if that has none, from the active one; the first sky
 * serves where no other fits.
 */
#include "game/foundation/travel/LoadingSky.h"

#include <utility>

#include "engine/content/Scenes.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/multiplayer/replication/Properties.h"

namespace {

using Sky = LoadingSky::Sky;

// Pairs the path of a child with the member of Sky that it shows, so OnEnabled can fill them in
// one loop.
constexpr std::pair<const char*, PictureAsset Sky::*> Sides[] = {{"Front", &Sky::front},
                                                                 {"Around/Right", &Sky::right},
                                                                 {"Around/Left", &Sky::left},
                                                                 {"Around/Bottom", &Sky::bottom}};

/// Empty for what is no level.
std::string PlanetOf(const std::string& scene) {
    const AppSettings::LevelsData* level =
        AppSettings::instance ? AppSettings::instance->GetLevel(scene) : nullptr;
    return level ? level->planet : "";
}

std::string PlanetOfJourney() {
    // A follower goes by the level that the room names, others by their own target. From a level
    // back to the menu, the target has no planet, so the level being left decides.
    const std::string planet = PlanetOf(CoreSceneLoader::IsFollower() ? RoomKeys::Level.Read().value_or("")
                                                                      : *CoreSceneLoader::LoadSceneName);
    return planet.empty() ? PlanetOf(Game::Current()->scenes.Active().Name()) : planet;
}

}  // namespace

void LoadingSky::Describe(ClassOf<LoadingSky>& it) {
    it.Field("skies", &LoadingSky::skies);
}

void LoadingSky::Sky::Describe(ClassOf<Sky>& it) {
    it.Field("planet", &Sky::planet);
    it.Field("front", &Sky::front);
    it.Field("right", &Sky::right);
    it.Field("left", &Sky::left);
    it.Field("bottom", &Sky::bottom);
}

void LoadingSky::OnEnabled() {
    const Sky* known = FindIn(skies, &Sky::planet, PlanetOfJourney());
    // With an empty list this throws, so the template needs at least one sky.
    const Sky& sky = known ? *known : skies.at(0);
    for (const auto& [side, picture] : Sides)
        object.FindChild(side)->Get<Picture>()->SetPicture((sky.*picture).name);
}
