/*
 * Looks up the names in currentWorld among the biomes, skies, landscapes and tracks that the scene
 * has set, and shows what it finds, mostly with a default for unknown names. ShowTerrain handles
 * the playable ground and ShowSurroundings the sky, landscape, weather and light; both read
 * currentWorld, so it must be filled first. The current sky and landscape are remembered, so that
 * setting another one replaces them.
 */
#include "game/world/map/MapPresentation.h"

#include <algorithm>

#include "engine/content/Templates.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/scenery/Drawn.h"
#include "engine/scenery/Materials.h"
#include "engine/scenery/Surroundings.h"
#include "engine/text/Strings.h"
#include "game/effects/lighting/SceneLightingController.h"
#include "game/foundation/sound/LevelMusicManager.h"
#include "game/foundation/utilities/Dice.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/world/map/MapGround.h"
#include "game/world/map/MapSky.h"
#include "game/world/terrain/MapEdge.h"
#include "game/world/terrain/TerrainGenerator.h"

void MapPresentation::Biome::Strewn::Describe(ClassOf<Strewn>& it) {
    it.Field("prop", &Strewn::prop);
    it.Field("density", &Strewn::density);
    it.Field("scale", &Strewn::scale);
    it.Field("company", &Strewn::company);
}

void MapPresentation::Biome::Land::Describe(ClassOf<Land>& it) {
    it.Field("name", &Land::name);
    it.Field("ground", &Land::ground);
    it.Field("weather", &Land::weather);
    it.Field("camp", &Land::camp);
    it.Field("monument", &Land::monument);
    it.Field("strewn", &Land::strewn);
    it.Field("terraceHeight", &Land::terraceHeight);
    it.Field("cliffWidth", &Land::cliffWidth);
    it.Field("terraces", &Land::terraces);
    it.Field("valleyWidth", &Land::valleyWidth);
    it.Field("terraceLayer", &Land::terraceLayer);
    it.Field("valleyLayer", &Land::valleyLayer);
    it.Field("footLayer", &Land::footLayer);
    it.Field("roadLayer", &Land::roadLayer);
    it.Field("patchLayer", &Land::patchLayer);
    it.Field("cliffs", &Land::cliffs);
    it.Field("cliffRockHeight", &Land::cliffRockHeight);
    it.Field("cliffSpacing", &Land::cliffSpacing);
    it.Field("landmarks", &Land::landmarks);
    it.Field("horizon", &Land::horizon);
}

void MapPresentation::Biome::Describe(ClassOf<Biome>& it) {
    it.Field("name", &Biome::name);
    it.Field("ground", &Biome::ground);
    it.Field("weather", &Biome::weather);
    it.Field("rock", &Biome::rock);
    it.Field("otherRock", &Biome::otherRock);
    it.Field("strewn", &Biome::strewn);
    it.Field("lands", &Biome::lands);
}

void MapPresentation::Music::Describe(ClassOf<Music>& it) {
    it.Field("name", &Music::name);
    it.Field("track", &Music::track);
}

// Leaves out currentWorld, sky and lastTerrain, which come with the map and not from the scene.
void MapPresentation::Describe(ClassOf<MapPresentation>& it) {
    it.Field("localLevel", &MapPresentation::localLevel);
    it.Field("terrainL", &MapPresentation::terrainL);
    it.Field("terrainR", &MapPresentation::terrainR);
    it.Field("terrainBackground", &MapPresentation::terrainBackground);
    it.Field("parentLandscape", &MapPresentation::parentLandscape);
    it.Field("biomes", &MapPresentation::biomes);
    it.Field("skies", &MapPresentation::skies);
    it.Field("landscapes", &MapPresentation::landscapes);
    it.Field("music", &MapPresentation::music);
    it.Field("defaultCalmMusic", &MapPresentation::defaultCalmMusic);
    it.Field("defaultCombatMusic", &MapPresentation::defaultCombatMusic);
}

// ---- The ground

int MapPresentation::GetBiomeIndex() const {
    // An unknown biome falls back to index 0. GetBiome reads the list with at(), so an empty list
    // throws there.
    const auto found = std::ranges::find(biomes, currentWorld.environment.biome, &Biome::name);
    return found == biomes.end() ? 0 : int(found - biomes.begin());
}

// Searches only the lands of the map's biome. The pointer leads into biomes, so it must not be
// kept while that list changes.
const MapPresentation::Biome::Land* MapPresentation::FindLand() const {
    const std::vector<Biome::Land>& lands = GetBiome().lands;
    const auto found = std::ranges::find(lands, currentWorld.environment.land, &Biome::Land::name);
    return found == lands.end() ? nullptr : &*found;
}

// A land without a ground of its own uses the biome's.
const MaterialAsset& MapPresentation::Ground() const {
    const Biome::Land* land = FindLand();
    return land && !land->ground.IsNone() ? land->ground : GetBiome().ground;
}

void MapPresentation::ActivateTerrain() {
    // The layout comes first because it switches the right half on or off by the map's shape. Done
    // after the lines below, it would show that half again on a long map without terrain.
    LayOutGround(currentWorld.terrain, *terrainL, *terrainR);
    if (HasTerrain())
        return;
    terrainL->object.SetActive(false);
    terrainR->object.SetActive(false);
}

void MapPresentation::ShowTerrain(bool isGenerated) {
    ActivateTerrain();
    if (!HasTerrain())
        return;
    // Generated ground just needs its material here; loading pictures would replace the heights it
    // already has.
    if (isGenerated) {
        terrainL->InitTerrainWithMaterial(Ground());
        terrainR->InitTerrainWithMaterial(Ground());
    } else {
        LoadGround(currentWorld, Ground(), *terrainL, *terrainR);
    }
    if (const Ref<MapEdge> edge = object.GetBelow<MapEdge>())
        edge->Surround({terrainL, terrainR}, currentWorld.terrain.Limits(),
                       currentWorld.environment.LandscapeName != "Empty");
}

// ---- What is around it

void MapPresentation::ShowSurroundings() {
    const WorldEnvironment& environment = currentWorld.environment;
    SetSkybox(environment.skyBoxName);
    // Maps in space and procedural dungeons get no landscape, whatever their record names.
    SetLandscape(HasTerrain() ? environment.LandscapeName : "Empty");
    if (HasTerrain()) {
        // The land's weather is added to the biome's, not put in its place. The copies are not
        // remembered, so a second call would add them once more.
        for (const Ref<SceneObject>& weather : GetBiome().weather)
            Create(*weather);
        if (const Biome::Land* land = FindLand())
            for (const Ref<SceneObject>& weather : land->weather)
                Create(*weather);
    }
    if (SceneLightingController::instance)
        SceneLightingController::instance->SetMapLightning(
            {environment.sunShadows, environment.sunNoShadows, environment.sunLightIntensity,
             environment.ambientIntensity, environment.ambientOcclusion});
}

// Does nothing in a scene with its own sky. Otherwise it settles the name, replaces the old sky,
// and then sets fog and sunlight from the new one.
void MapPresentation::SetSkybox(const std::string& skyboxAddress) {
    if (localLevel)
        return;
    std::string name = skyboxAddress;
    if (name == "Random" || name.find(',') != std::string::npos)
        name = GetRandomSkyboxName(currentWorld.environment.biome, name, *dice);
    const bool isKnown = Contains(skies, name);
    // Has to be read before the old sky is destroyed. An unknown name shows the second sky but
    // keeps this fog, if there was some.
    const float fogBefore = sky ? sky->Get<Surroundings>()->fog : 0;
    if (sky)
        sky->Destroy();
    sky = Create(*Template(isKnown ? name : skies.at(1)), {.parent = object});

    // Each sky template needs a MapSky and Surroundings, as both are used without a check.
    const MapSky& row = *sky->Get<MapSky>();
    ShowFog(row.fogDensity);
    if (!isKnown && fogBefore > 0)
        sky->Get<Surroundings>()->fog = fogBefore;
    if (isKnown && SceneLightingController::instance)
        SceneLightingController::instance->SetDirectionalLightColor(row.sunColour);
    // Comes last, so that the map's own density wins over the sky's and over the fog kept from
    // before. Zero means that the map sets none.
    if (currentWorld.environment.fogDensity != 0)
        SetFogDensity();
}

void MapPresentation::ShowFog(float density) {
    // The air's fog grows with the distance, that of maps with its square. So they hide as much at half their
    // reach.
    constexpr float AirPerDensity = 0.75f;
    // A density of 0.02 becomes a fog of 0.02 * 0.75 = 0.015.
    if (sky)
        sky->Get<Surroundings>()->fog = density * AirPerDensity;
}

// A known name is created below parentLandscape; for an unknown one the level background is shown
// instead. "Empty" hides both.
void MapPresentation::SetLandscape(const std::string& landscape) {
    if (lastTerrain)
        lastTerrain->Destroy();
    const bool isKnown = Contains(landscapes, landscape);
    terrainBackground->SetActive(!isKnown && landscape != "Empty" && HasTerrain());
    if (isKnown)
        lastTerrain = Create(*Template(landscape), {.parent = parentLandscape});
    const MaterialAsset& ground = Ground();
    const Material& own = materials->Get(ground);
    // What repeats near by would be a grid of dots on far mountains.
    const float wider = isKnown ? 6 : 1;
    // Only drawn parts with a TerrainGenerator take the map's ground, so rocks or buildings in a
    // landscape keep their materials. The sizes are set on each part and not in the shared
    // material, which leaves the playable halves as they are: a tile size of 10 becomes 60 on a
    // landscape only.
    for (const Ref<Drawn>& land : (isKnown ? lastTerrain : terrainBackground)->GetAllBelow<Drawn>())
        if (land->object.Get<TerrainGenerator>()) {
            land->material = ground;
            land->values.Set("layerSize", own.layerSize * wider);
            land->values.Set("tileSize", own.tileSize * wider);
        }
    SetLandscapeScale();
}

void MapPresentation::SetLandscapeScale() {
    // Zero stands for a scale that the map doesn't give; the parent then keeps the one it has.
    if (currentWorld.environment.LandscapeScale != Vector3::Zero)
        parentLandscape->transform.SetLocalScale(currentWorld.environment.LandscapeScale);
}

// A list replaces the whole pool, and the biome then plays no part. Without one, "Space" chooses
// from 11 + 3 = 14 skies and "Desert" from 12. Names from a list aren't checked here; SetSkybox
// deals with unknown ones.
std::string MapPresentation::GetRandomSkyboxName(const std::string& biome, const std::string& randList,
                                                 Random& chance) {
    std::vector<std::string> pool{
        "Sky_Boreal", "Sky_QuantumArid",   "Sky_Nebula",      "Sky_Orbit1",
        "Sky_Orbit2", "Sky_Space_PlanetB", "Asteroid_Skybox", "Epic_Night_Turbulent",
        "Sky_Fire",   "Circus_Maximus",    "Sky_Cedar"};
    if (!randList.empty() && randList != "Random")
        pool = Split(randList, ',');
    else if (biome == "Desert")
        pool.push_back("Sky_Titan");
    else if (biome == "Space")
        pool.insert(pool.end(), {"Deep_Space_Blue", "Deep_Space_Green", "Deep_Space_Red"});
    return chance.Pick(pool);
}

std::string MapPresentation::GetRandomBiomeName(Random& chance) const {
    return chance.Pick(biomes).name;
}

std::string MapPresentation::GetRandomLandscapeName(Random& chance) const {
    return chance.Pick(landscapes);
}

// ---- Music

void MapPresentation::SetCalmMusic(const std::string& name) {
    // SetTrack returns true only if there is a music manager, so it needs no check of its own
    // here. Playback is started only when the track was really changed.
    if (SetTrack(0, name.empty() ? defaultCalmMusic : name))
        LevelMusicManager::instance->PlayClip("desert");
}

void MapPresentation::SetCombatMusic(const std::string& name) {
    // Just puts the track in place; unlike calm music, it doesn't start playing.
    SetTrack(1, name.empty() ? defaultCombatMusic : name);
}

// Index 0 is calm music and 1 is combat. An unknown name or a missing manager leaves the tracks
// untouched, and at() throws if the manager has too few of them.
bool MapPresentation::SetTrack(std::size_t index, const std::string& name) {
    const auto found = std::ranges::find(music, name, &Music::name);
    if (found == music.end() || !LevelMusicManager::instance)
        return false;
    LevelMusicManager::instance->audioTracks.at(index).track = found->track;
    return true;
}
