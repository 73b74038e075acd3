/*
 * Turns the actors recorded in currentWorld into objects, along two paths. PlaceProps runs on each
 * peer and copies local props below standardRoot, taken from a scenery bundle or from the standard
 * actors. CreateRoomObjects makes the shared things through the network: bases, path hints,
 * minerals and network actors. Before the first prop is created, PlaceProps adds up the cost of
 * both kinds, so a map that is too large is refused while nothing of it stands yet. Names without
 * a usable template are skipped along the way.
 */
#include "game/world/map/MapObjects.h"

#include <map>
#include <nlohmann/json.hpp>

#include "engine/Game.h"
#include "engine/content/Content.h"
#include "engine/content/Templates.h"
#include "engine/data/ParseJson.h"
#include "engine/network/Network.h"
#include "engine/network/NetworkView.h"
#include "engine/objects/Create.h"
#include "engine/physics/MeshCollider.h"
#include "engine/scenery/Model.h"
#include "game/actors/placed/StandarActorInitializer.h"
#include "game/effects/culling/OcclusionActorManager.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/utilities/Dice.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/player/movement/TeleportSnapPoint.h"
#include "game/world/map/MapFolder.h"
#include "game/world/map/SceneryCost.h"

namespace {

using WorldActor = MapRecords::WorldActor;

// The name is looked up before the network is asked for it. An unknown one is logged and gives an
// empty reference, so the rest of the map is still created.
Ref<SceneObject> CreateForRoom(const std::string& name, Vector3 position, Quaternion rotation,
                               const ValueList& data) {
    if (Game::Current()->content.Templates().contains(name))
        return network->Create(name, position, rotation, OwnedBy::Room, data);
    LogWarning("The map has an object that the game does not know");
    return {};
}

// Recorded rotations are Euler angles; the scale travels in the instantiation data.
Ref<SceneObject> CreateForRoom(const std::string& name, const WorldActor& actor) {
    return CreateForRoom(name, actor.Position, Quaternion::Euler(actor.Rotation),
                         MapObjects::CreateInstantiationData(actor));
}

/// Of an object of a scene file, only its template, its place and its children count.
void CollectScenery(const Json& objects, const Matrix& parent, Quaternion turn, Vector3 scale,
                    std::vector<WorldActor>& props) {
    // This also catches a bundle that could not be parsed, as SceneryIn then passes a null value.
    if (!objects.is_array())
        throw MapRefused(MapRefused::Damaged);
    for (const Json& object : objects) {
        // These defaults stay where the object lacks a key. Being addressable sends the prop
        // through PropOfMaps instead of the builder's own templates.
        WorldActor prop{.isAddressable = true, .Scale = Vector3::One};
        Reader reader(Reader::Unknown::Ignore);
        const auto read = [&]<class T>(const char* key, T& value) {
            if (object.contains(key))
                TypeOf<T>().Read(&value, object[key], reader);
        };
        float evenScale = 1;
        read("template", prop.AddressableId);
        read("position", prop.Position);
        read("rotation", prop.Rotation);
        // The same key is read as a vector and as a single number, and the results are multiplied
        // below. This relies on a reading that doesn't fit leaving its value at one.
        read("scale", prop.Scale);
        read("scale", evenScale);

        // From here on the prop is in the space of the whole scene, not of its parent. Positions
        // go through the parent's matrix, turns are combined with the parent's first, and scales
        // multiply by axis: a parent at (2, 2, 2) and a child at (1, 1, 3) give (2, 2, 6).
        const Quaternion rotation = turn * Quaternion::Euler(prop.Rotation);
        prop.Position = parent.Point(prop.Position);
        prop.Rotation = rotation.ToEuler();
        prop.Scale =
            Vector3{prop.Scale.x * scale.x, prop.Scale.y * scale.y, prop.Scale.z * scale.z} * evenScale;
        TameActor(prop);
        // An object without a template serves as a mere group: it is not listed, but its children
        // are still placed relative to it.
        if (!prop.AddressableId.empty())
            props.push_back(prop);
        // The list is shared by all levels of the recursion, so the limit holds for the whole
        // tree. Exactly MapLimits::Props is still allowed.
        if (props.size() > MapLimits::Props)
            throw MapRefused(MapRefused::TooLarge);
        // Children build on the position and scale as TameActor left them, so what it changes in a
        // parent carries over to them.
        if (object.contains("children"))
            CollectScenery(object["children"], Matrix::Place(prop.Position, rotation, prop.Scale), rotation,
                           prop.Scale, props);
    }
}

// A parse error or a missing "objects" key is only logged here. The value then stays null, and
// CollectScenery turns that into MapRefused::Damaged.
std::vector<WorldActor> SceneryIn(const std::string& bundle) {
    Json objects;
    try {
        objects = ParseJson(bundle, "The scenery of a map").at("objects");
    } catch (const std::exception& error) {
        LogWarning(error.what());
    }
    std::vector<WorldActor> props;
    CollectScenery(objects, Matrix(), Quaternion(), Vector3::One, props);
    return props;
}

/// Or else it is one of the builder's own.
bool IsListed(const WorldActor& actor) {
    // A tower counts as the builder's own even when it is marked addressable, because OwnTemplate
    // finds it by type and not by id.
    return actor.isAddressable && actor.Type != "Tower";
}

}  // namespace

// Judges a name by the path of its template: it must lie below templates/world/, but not below the
// builder's folder there.
Ref<SceneObject> PropOfMaps(const std::string& name) {
    const Content& content = Game::Current()->content;
    const auto found = content.Templates().find(name);
    if (found == content.Templates().end() ||
        !found->second.starts_with(content.PathOf("templates/world/")) ||
        found->second.starts_with(content.PathOf("templates/world/builder/")))
        return {};
    // Props are copied by each peer for itself, so a template with a network view anywhere in it,
    // even on an inactive child, is turned down.
    const Ref<SceneObject> prop = Template(name);
    return prop && !prop->GetBelow<NetworkView>(Inactive::Include) ? prop : nullptr;
}

// Makes the members that the scene sets known by name; Inherits brings in those of
// MapPresentation.
void MapObjects::Describe(ClassOf<MapObjects>& it) {
    it.Inherits<MapPresentation>();
    it.Field("standardRoot", &MapObjects::standardRoot);
    it.Field("warpGatePrefab", &MapObjects::warpGatePrefab);
    it.Field("mineralsPrefab", &MapObjects::mineralsPrefab);
    it.Field("cliff1Prefab", &MapObjects::cliff1Prefab);
    it.Field("cliff2Prefab", &MapObjects::cliff2Prefab);
    it.Field("gatePrefab", &MapObjects::gatePrefab);
    it.Field("wallPrefab", &MapObjects::wallPrefab);
    it.Field("solidOnMaps", &MapObjects::solidOnMaps);
    it.Field("towerPrefab", &MapObjects::towerPrefab);
    it.Field("navVolumePrefab", &MapObjects::navVolumePrefab);
    it.Field("spawnBlockedPrefab", &MapObjects::spawnBlockedPrefab);
    it.Field("invisibleWallPrefab", &MapObjects::invisibleWallPrefab);
    it.Field("killVolumePrefab", &MapObjects::killVolumePrefab);
    it.Field("teleportPadPrefab", &MapObjects::teleportPadPrefab);
    it.Field("pathIndicatorPrefab", &MapObjects::pathIndicatorPrefab);
    it.Field("pathInvisibleNavmesh", &MapObjects::pathInvisibleNavmesh);
    it.Field("pathOcclusionVolume", &MapObjects::pathOcclusionVolume);
    it.Field("pathOcclusionTrigger", &MapObjects::pathOcclusionTrigger);
    it.Field("roomTemplates", &MapObjects::roomTemplates);
}

// ---- What each peer has for itself

void MapObjects::PlaceProps() {
    // Without a bundle name, or when ReadMapFile gives nothing, the standard actors are used. A
    // bundle that was read replaces them altogether.
    const auto bundle =
        currentWorld.sceneAssetBundle.empty()
            ? std::nullopt
            : ReadMapFile(currentWorld.UID, currentWorld.SceneAssetBundleFile(), MapLimits::RecordBytes);
    const std::vector<WorldActor> props = bundle ? SceneryIn(*bundle) : currentWorld.standardActors;
    // Runs parallel to props. Empty entries are kept too, so that the same index finds an actor
    // and its template in the last loop.
    std::vector<Ref<SceneObject>> originals;
    SceneryCost cost(currentWorld.terrain.Limits());
    for (const WorldActor& actor : props)
        if (originals.push_back(OriginalOf(actor)); originals.back())
            cost.Add(*originals.back(), actor, IsSolid(actor));
    // Room objects draw on the same budget as the props, though they are created elsewhere.
    AddRoomObjects(cost);
    if (cost.IsTooMuch())
        throw MapRefused(MapRefused::TooLarge);
    for (std::size_t i = 0; i < props.size(); ++i)
        if (originals[i])
            PlaceProp(props[i], *originals[i]);
}

Ref<SceneObject> MapObjects::OriginalOf(const WorldActor& actor) const {
    return IsListed(actor) ? PropOfMaps(actor.AddressableId) : OwnTemplate(actor);
}

// The recorded position is local to standardRoot and is converted to the world, while the rotation
// is passed on as recorded. The scale multiplies the template's own: 2 in the template and 1.5 in
// the map give 3.
void MapObjects::PlaceProp(const WorldActor& actor, SceneObject& original) {
    const Vector3 own = original.transform.LocalScale();
    const Ref<SceneObject> prop =
        Create(original, {standardRoot, standardRoot->transform.PointToWorld(actor.Position),
                          Quaternion::Euler(actor.Rotation), [&](SceneObject& copy) {
                              copy.transform.SetLocalScale(
                                  {own.x * actor.Scale.x, own.y * actor.Scale.y, own.z * actor.Scale.z});
                          }});
    // The builder's own pieces, such as cliffs and walls, go without this.
    if (IsListed(actor))
        prop->Add<OcclusionActorManager>();
    // Each model gets a collider from its own surface, so a prop of several parts is solid in all
    // of them.
    if (IsSolid(actor))
        for (const Ref<Model>& model : prop->GetAllBelow<Model>())
            model->object.Add<MeshCollider>()->SetMesh(SurfaceOf(model->name));
    if (const auto initializer = prop->Get<StandarActorInitializer>();
        initializer && !actor.SpawnParams.empty())
        initializer->Init(actor.SpawnParams);
    // Props of other types keep the team and neutrality that their template has.
    if (const auto point = prop->GetBelow<TeleportSnapPoint>();
        point && (actor.Type == "Tower" || actor.Type == "TeleportPad")) {
        point->NeutralStructure = actor.isNeutral;
        point->Team = actor.Team;
    }
}

// Towers are found by type, whatever their id; the rest go by id. An id that isn't in the table
// gives null, and PlaceProps then skips the actor.
Ref<SceneObject> MapObjects::OwnTemplate(const WorldActor& actor) const {
    using Self = MapObjects;
    // Holds pointers to members rather than templates, so the one static table serves whichever
    // object asks, with the templates set on it at that time.
    static const std::map<std::string, Ref<SceneObject> Self::*> byId{
        {"CliffA", &Self::cliff1Prefab},
        {"CliffB", &Self::cliff2Prefab},
        {"Gate", &Self::gatePrefab},
        {"Wall", &Self::wallPrefab},
        {"NavVolume", &Self::navVolumePrefab},
        {"SpawnBlocked", &Self::spawnBlockedPrefab},
        {"InvisibleWall", &Self::invisibleWallPrefab},
        {"KillVolume", &Self::killVolumePrefab},
        {"TeleportPad", &Self::teleportPadPrefab},
        {"PathHint", &Self::pathIndicatorPrefab},
        {"InvisibleNavmesh", &Self::pathInvisibleNavmesh},
        {"OcclusionVolume_Runtime", &Self::pathOcclusionVolume},
        {"OcclusionTrigger_Runtime", &Self::pathOcclusionTrigger}};
    if (actor.Type == "Tower")
        return towerPrefab;
    const auto found = byId.find(actor.AddressableId);
    return found == byId.end() ? nullptr : this->*found->second;
}

// ---- What the room shares

void MapObjects::AddRoomObjects(SceneryCost& cost) const {
    // An empty name means that each actor's template is worked out by RoomTemplateOf. Names
    // without a template cost nothing, as CreateForRoom won't create them either.
    const auto add = [&](const std::string& name, const std::vector<WorldActor>& actors) {
        for (const WorldActor& actor : actors)
            if (const std::string own = name.empty() ? RoomTemplateOf(actor) : name;
                Game::Current()->content.Templates().contains(own))
                cost.Add(*Template(own), actor);
    };
    // All targets are counted, even in modes where CreateObjectsOf later picks one of them at
    // random.
    for (const WorldStage& stage : currentWorld.stages) {
        add(BaseTemplate(), stage.Targets);
        add(pathIndicatorPrefab->Name(), stage.PathIndicators);
        add(mineralsPrefab->Name(), stage.MineralSpots);
    }
    add("", currentWorld.networkActors);
}

// Chooses by type first. An empty name means that the room doesn't make the thing, and OriginalOf
// then looks for a local prop. For example, a "CliffA" that isn't addressable is cut to "C" by
// RoomTemplateOf; if that is not in roomTemplates, the result is cliff1Prefab.
Ref<SceneObject> MapObjects::MadeOf(const WorldActor& thing) const {
    const std::string shared = thing.Type == "WarpGate"        ? BaseTemplate()
                               : thing.Type == "Minerals"      ? mineralsPrefab->Name()
                               : thing.Type == "PathIndicator" ? pathIndicatorPrefab->Name()
                                                               : RoomTemplateOf(thing);
    return shared.empty() ? OriginalOf(thing) : Template(shared);
}

// Things that MadeOf finds no template for add nothing.
void MapObjects::AddTo(SceneryCost& cost, const WorldActor& thing) const {
    if (const Ref<SceneObject> made = MadeOf(thing))
        cost.Add(*made, thing, IsSolid(thing));
}

// Compares the whole id, with its ending, unlike roomTemplates.
bool MapObjects::IsSolid(const WorldActor& actor) const {
    return Contains(solidOnMaps, actor.AddressableId);
}

// A mode may bring its own base; otherwise it is the warp gate.
std::string MapObjects::BaseTemplate() const {
    return ModeNow().base.empty() ? warpGatePrefab->Name() : ModeNow().base;
}

// The values have no names, just their places in the list, so their order must match what the
// created objects read.
ValueList MapObjects::CreateInstantiationData(const WorldActor& actor) {
    return {actor.UID, actor.isNeutral, actor.Team, actor.SpawnParams, actor.Scale};
}

Ref<SceneObject> MapObjects::CreateRoomObjects() const {
    std::vector<Ref<SceneObject>> bases;
    // The size before each push is the stage's number, so the first stage gets 0, the second 1.
    for (const WorldStage& stage : currentWorld.stages)
        bases.push_back(CreateObjectsOf(stage, int(bases.size())));
    CreateNetworkActors();
    // A base for the first stage exists only if that stage has a target, which is what lets
    // Targets.front() be read below.
    if (!ModeNow().hasCharge || bases.empty() || !bases.front())
        return {};
    const Vector3 base = currentWorld.stages.front().Targets.front().Position;
    if (currentWorld.gameplayParameters.protectMode == "Payload")
        return CreateForRoom("PayloadBaseObject", base + Vector3{1, 1, 0}, {}, {});
    return CreateForRoom("Collector", base + Vector3{1, 0, 0}, {}, {});
}

// Creates the stage's bases, hints and minerals. The result is the base of the last target in the
// loop, or empty when there are no targets or its template is unknown.
Ref<SceneObject> MapObjects::CreateObjectsOf(const WorldStage& stage, int number) const {
    const ModeTraits& mode = ModeNow();
    std::vector<WorldActor> targets = stage.Targets;
    // Against the hive one target is drawn at random; with one or none there is nothing to choose.
    if (mode.isAgainstHive && targets.size() > 1)
        targets = {WorldActor(dice->Pick(stage.Targets))};
    Ref<SceneObject> base;
    for (const WorldActor& target : targets)
        base = CreateForRoom(BaseTemplate(), target);
    // Taken by copy, because the parameters are overwritten with the stage's number: hints of the
    // second stage carry "1". The record in currentWorld stays as it was.
    for (WorldActor hint : stage.PathIndicators) {
        hint.SpawnParams = std::to_string(number);
        CreateForRoom(pathIndicatorPrefab->Name(), hint);
    }
    for (const WorldActor& spot : stage.MineralSpots)
        CreateForRoom(mineralsPrefab->Name(), spot);
    return base;
}

// Artifacts are possible places rather than things to create: they are gathered first, and at most
// one is made, if the map enables them. All other network actors are created as they come.
void MapObjects::CreateNetworkActors() const {
    std::vector<WorldActor> artifacts;
    for (const WorldActor& actor : currentWorld.networkActors)
        if (actor.Type == "AlienArtifact")
            artifacts.push_back(actor);
        else
            CreateForRoom(RoomTemplateOf(actor), actor);
    if (currentWorld.gameplayParameters.artifactsEnabled && !artifacts.empty())
        CreateForRoom("AlienArtifact", dice->Pick(artifacts));
}

// Known types have a fixed template, whatever their id. The rest are found by id, and an empty
// result means that the room has no template for the actor.
std::string MapObjects::RoomTemplateOf(const WorldActor& actor) const {
    constexpr std::size_t Ending = std::string_view("_Addr").size();
    if (actor.Type == "LootBox")
        return "LootBox";
    if (actor.Type == "Spawner")
        return "SK_ScaramarSpawner";
    if (actor.Type == "Turret")
        return "RideableTurretEditor_Networked";
    // Only this one gate has a networked twin of its own; all other animated doors become the
    // spaceship door.
    if (actor.Type == "AnimatedDoor")
        return actor.AddressableId == "P_E_Gate_Full_01" ? "P_E_Gate_Full_01Network"
                                                         : "Spaceship_Wall_Int_Door_AnimatedNetwork";
    // Cuts five characters by count, without comparing them: "Crate_Addr" becomes "Crate". The
    // maximum keeps the unsigned subtraction from wrapping, so an id of three characters gives 5 -
    // 5 = 0 and an empty name.
    const std::string name =
        actor.AddressableId.substr(0, std::max(actor.AddressableId.size(), Ending) - Ending);
    return Contains(roomTemplates, name) ? name : "";
}
