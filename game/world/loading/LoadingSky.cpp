/*
 * Picks the planet for the loading screen's sides and has one picture read early for the way back.
 * On enabling, the sky is that of the place ahead, failing that the one of the place behind,
 * failing that the first of `skies`, and its pictures go to the child objects. After a scene has
 * loaded, the front picture for the place now around the player is asked for, since that place
 * lies behind on the next journey.
 */
#include "game/world/loading/LoadingSky.h"

#include <utility>

#include "engine/content/Scenes.h"
#include "engine/panels/Panels.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/multiplayer/sessions/SessionProperties.h"
#include "game/world/WorldBuilder.h"
#include "game/world/loading/PlaceAhead.h"

namespace {

using Sky = LoadingSky::Sky;

constexpr std::pair<const char*, PictureAsset Sky::*> Sides[] = {{"Front", &Sky::front},
                                                                 {"Around/Right", &Sky::right},
                                                                 {"Around/Left", &Sky::left},
                                                                 {"Around/Bottom", &Sky::bottom}};

const Sky* OnlyStars(const std::vector<Sky>& skies) {
    return FindIn(skies, &Sky::planet, std::string());
}

/// Null for what is no level.
const Sky* SkyOfLevel(const std::vector<Sky>& skies, const std::string& scene) {
    const AppSettings::LevelsData* level =
        AppSettings::instance ? AppSettings::instance->GetLevel(scene) : nullptr;
    return level ? FindIn(skies, &Sky::planet, level->planet) : nullptr;
}

// A map that can't be found gives the stars and not null, because null would make `OnEnabled` show
// the planet left behind. Null remains for a scene that is no level, or when no entry matches.
const Sky* SkyAhead(const std::vector<Sky>& skies) {
    const std::string scene = SceneAhead();
    if (scene != BuiltLevel && scene != EditorLevel)
        return SkyOfLevel(skies, scene);
    const auto map = MapAhead();
    return map ? FindIn(skies, &Sky::biome, map->environment.biome) : OnlyStars(skies);
}

const Sky* SkyBehind(const std::vector<Sky>& skies) {
    return WorldBuilder::instance
               ? FindIn(skies, &Sky::biome, WorldBuilder::instance->currentWorld.environment.biome)
               : SkyOfLevel(skies, Game::Current()->scenes.Active().Name());
}

}  // namespace

void LoadingSky::Describe(ClassOf<LoadingSky>& it) {
    it.Field("skies", &LoadingSky::skies);
}

void LoadingSky::Sky::Describe(ClassOf<Sky>& it) {
    it.Field("planet", &Sky::planet);
    it.Field("biome", &Sky::biome);
    it.Field("front", &Sky::front);
    it.Field("right", &Sky::right);
    it.Field("left", &Sky::left);
    it.Field("bottom", &Sky::bottom);
}

void LoadingSky::OnCreated() {
    constexpr float Soon = 3;
    Game::Current()->scenes.Loaded.Add(*this, [this](const Scene&, SceneMode) {
        // Each load starts the wait anew, so scenes that load in quick succession cause one read,
        // 3 seconds after the last.
        CancelDelays(&LoadingSky::ReadWayBack);
        Delay(Soon, &LoadingSky::ReadWayBack);
    });
}

void LoadingSky::ReadWayBack() {
    const Sky* behind = SkyBehind(skies);
    Panels::Current().Expect((behind ? *behind : skies.at(0)).front);
}

void LoadingSky::OnEnabled() {
    const Sky* known = SkyAhead(skies);
    if (!known)
        known = SkyBehind(skies);
    // `at` throws on an empty list, so `skies` needs at least one entry.
    const Sky& sky = known ? *known : skies.at(0);
    for (const auto& [side, picture] : Sides)
        object.FindChild(side)->Get<Picture>()->SetPicture((sky.*picture).name);
}
