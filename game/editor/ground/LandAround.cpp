/*
 * Sets up the ground, horizon, light, music and scenery around the editor from the map being
 * edited, and keeps them in step with the drafts. When a map opens, it is copied into
 * currentWorld, from which the Show methods read; later changes arrive by the name of their part
 * and redo what that part touches. Changed ground is marked and rebuilt later from OnFrame.
 * Scenery goes another way: PlaceThings compares what is wanted with what stands, and queues the
 * rest for PlaceSome, which makes a few in a frame.
 */
#include "game/editor/ground/LandAround.h"

#include "engine/content/Templates.h"
#include "engine/scenery/BuiltMesh.h"
#include "game/editor/MapTable.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/ground/GroundDraft.h"
#include "game/editor/ground/GroundShadows.h"
#include "game/effects/lighting/SceneLightingController.h"
#include "game/foundation/sound/LevelMusicManager.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/world/terrain/MapEdge.h"
#include "game/world/terrain/TerrainGenerator.h"

namespace {

/// What the template of this land sets: the parts of the object.
const std::vector<std::string> OwnFields{"terrainL", "terrainR", "terrainBackground", "parentLandscape",
                                         "standardRoot"};

/// Of all by which props differ.
std::size_t HashOfProp(const MapRecords::WorldActor& prop) {
    // The hash stands for the prop itself in `placed`, so a field that is left out here could
    // change without the prop being made anew.
    std::size_t hash =
        std::hash<std::string>()(prop.AddressableId + "," + prop.Type + "," + prop.SpawnParams);
    for (const Vector3 part : {prop.Position, prop.Rotation, prop.Scale})
        for (const float number : {part.x, part.y, part.z})
            hash = hash * 1'000'003 + std::hash<float>()(number);
    // Three outcomes fit into the factor 3: neutral gives 2, team 0 gives 0, and another team
    // gives 1.
    return hash * 3 + (prop.isNeutral ? 2 : std::size_t(prop.Team != 0));
}

}  // namespace

// OnCreated reads the sun of SceneLightingController, and OnFirstFrame listens to GroundDraft, so
// both have to run before this.
void LandAround::Describe(ClassOf<LandAround>& it) {
    it.Inherits<MapObjects>();
    it.RunsAfter<SceneLightingController>();
    it.RunsAfter<GroundDraft>();
}

void LandAround::OnCreated() {
    instance = *this;
    // What maps can name is told once, where matches are built.
    const MapObjects& known = *Template("Map")->Get<MapObjects>();
    MapObjects& own = *this;
    // Copies by the table of fields, so a field that MapObjects gains later comes along by itself.
    // The names in OwnFields are skipped, or the parts of this object would be replaced by those
    // of the template.
    for (const Field& field : TableOf<MapObjects>().Fields())
        if (!Contains(OwnFields, field.name))
            field.type->Copy(field.In(&own), field.In(&known));
    // Has to be read before the first ShowLight, which hands it back as the starting point for
    // each map.
    usualSun = SceneLightingController::instance->sunShadows->strength / SceneLightingController::FullSun;
}

void LandAround::OnFirstFrame() {
    MapDraft::instance->Opened.Add(*this, &LandAround::Show);
    MapDraft::instance->Changed.Add(*this, &LandAround::Follow);
    GroundDraft::instance->Changed.Add(*this, &LandAround::NoteGround);
    GroundShadows::instance->Baked.Add(*this, &LandAround::ShowShadows);
}

void LandAround::OnFrame() {
    constexpr float Pause = 0.7f;
    // Time adds up while a change is waiting. ShowGround clears the mark, so the next frame
    // without a new change starts again from 0, and changes that come in meanwhile share one
    // rebuild.
    quiet = groundChanged ? quiet + FrameTime() : 0;
    if (quiet > Pause)
        ShowGround();
    PlaceSome();
}

void LandAround::Show() {
    // Comes first, because all the steps below read this copy and not the draft.
    currentWorld = MapDraft::instance->Map();
    ShowGround();
    SetLandscape(HasTerrain() ? currentWorld.environment.LandscapeName : "Empty");
    ShowLight();
    PlayCalmMusic();
}

void LandAround::ShowGround() {
    // Cleared before the early return, or a map without terrain would try again in each frame.
    groundChanged = false;
    ActivateTerrain();
    if (!HasTerrain())
        return;
    for (const Ref<TerrainGenerator>& half : {terrainL, terrainR})
        half->InitTerrainWithMaterial(Ground());
    // The halves need their material and basic shape first; the draft's ground is then laid over
    // them.
    GroundDraft::instance->ShowOn(*terrainL, *terrainR);
    object.GetBelow<MapEdge>()->ShapeBank({terrainL, terrainR}, currentWorld.terrain.Limits());
    ShowShadows();
}

void LandAround::ShowShadows() {
    const MapTable& table = *GroundDraft::instance->table;
    terrainL->SetShadowMap(table.left->shadowTex);
    terrainR->SetShadowMap(table.right->shadowTex);
}

void LandAround::ShowLight() {
    const WorldEnvironment& environment = currentWorld.environment;
    SceneLightingController& light = *SceneLightingController::instance;
    light.SetLightIntensity(usualSun);
    // It brings its own fog, colour and light from all sides.
    SetSkybox(environment.skyBoxName);
    // Comes after the sky, so the map's own numbers have the last word over what the sky brought.
    light.SetMapLightning({environment.sunShadows, environment.sunNoShadows, environment.sunLightIntensity,
                           environment.ambientIntensity, environment.ambientOcclusion});
}

void LandAround::PlaceThings(const std::vector<MapThing>& things) {
    // The scenery of a bundle can't be edited.
    if (!currentWorld.sceneAssetBundle.empty())
        return standardRoot->ChildCount() == 0 ? PlaceProps() : void();
    // Known props move back from `before` into `placed`, and what stays in `before` has to go. A
    // prop that was moved has a new hash: its old object is destroyed and a new one is queued.
    std::unordered_map<std::size_t, Ref<SceneObject>> before = std::exchange(placed, {});
    // What still waited from an earlier call may be dropped: it was not in `placed` yet, so it is
    // queued again if it is still wanted.
    coming.clear();
    for (const MapThing& thing : things) {
        if (thing.list != MapThing::List::StandardActors)
            continue;
        if (const auto known = before.find(HashOfProp(thing.actor)); known != before.end())
            placed.insert(before.extract(known));
        else
            coming.push_back(thing.actor);
    }
    for (const auto& [hash, thing] : before)
        if (thing)
            thing->Destroy();
}

void LandAround::PlaceSome() {
    // Spreads the work: 100 new props take nine frames, eight of 12 and one of 4.
    constexpr std::size_t InAFrame = 12;
    for (std::size_t count = 0; count < InAFrame && !coming.empty(); ++count) {
        // PlaceProps works on the whole list of currentWorld, so the list is cut down to the one
        // prop whose turn it is.
        currentWorld.standardActors = {coming.back()};
        coming.pop_back();
        // A new child comes last, so the count from before is its index. If the count did not
        // grow, nothing was made, and nothing is remembered for this prop.
        const std::size_t children = standardRoot->ChildCount();
        PlaceProps();
        if (standardRoot->ChildCount() > children)
            placed[HashOfProp(currentWorld.standardActors.front())] = standardRoot->Child(children);
    }
    currentWorld.standardActors.clear();
}

void LandAround::Follow(const std::string& part) {
    constexpr float Preview = 25;
    // Taken anew for any part, also for those that no branch below shows, so that later steps
    // don't read old values.
    currentWorld = MapDraft::instance->Map();
    // The exact names have to be tested before the prefix "environment/", which would catch them
    // too and change the light alone.
    if (part == "environment/biome" || part == "environment")
        Show();
    else if (part == "environment/LandscapeName")
        SetLandscape(HasTerrain() ? currentWorld.environment.LandscapeName : "Empty");
    else if (part == "environment/LandscapeScale")
        SetLandscapeScale();
    else if (part.starts_with("environment/"))
        ShowLight();
    else if (part == "calmMusic")
        PlayCalmMusic();
    else if (part == "combatMusic") {
        SetCombatMusic(currentWorld.combatMusic);
        LevelMusicManager::instance->PlayClip("combat");
        // A second choice gets its full time. Chosen at 0 and again at 20 seconds, the combat
        // music ends at 45 and not at 25.
        CancelDelays(&LandAround::PlayCalmMusic);
        Delay(Preview, &LandAround::PlayCalmMusic);
    }
}

void LandAround::PlayCalmMusic() {
    // Calm music that is chosen during a preview ends the preview, and the waiting call must not
    // start it a second time.
    CancelDelays(&LandAround::PlayCalmMusic);
    SetCalmMusic(currentWorld.calmMusic);
}
