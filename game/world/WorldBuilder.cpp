#include "game/world/WorldBuilder.h"

#include "engine/Game.h"
#include "engine/content/Content.h"
#include "engine/network/Network.h"
#include "engine/physics/Physics.h"
#include "engine/scenery/StaticBatch.h"
#include "engine/time/Routine.h"
#include "game/editor/EditorTravel.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/StageConfig.h"
#include "game/multiplayer/replication/NetUtils.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/sessions/SessionProperties.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/world/generator/WorldGenerator.h"
#include "game/world/map/MapFolder.h"
#include "game/world/map/NavMeshBaker.h"

namespace {

/// The first one below a point so high above the place, and no farther below that.
std::optional<Vector3> FloorOfMap(Vector3 place, float above, float below) {
    const std::optional<Hit> floor = physics->Ray(place + Vector3::Up * above, -Vector3::Up, above + below,
                                                  LayersNamed({"Ground", "Default"}), Triggers::Skip);
    return floor ? std::optional(floor->point) : std::nullopt;
}

/// The floor just above or below a place.
std::optional<Vector3> FloorNear(Vector3 place) {
    return FloorOfMap(place, 1.5f, 3);
}

/// The same place; or for one that lies in the ground, the ground above it.
Vector3 OutOfGround(Vector3 place) {
    constexpr float Step = 0.3f, Highest = 300;
    // Whatever else stands around it.
    if (FloorOfMap(place, Step, 3))
        return place;
    const std::optional<Vector3> floor = FloorNear(place);
    return floor ? *floor : FloorOfMap(place, Highest, 0).value_or(place);
}

/// Who started under the ground could never come up.
void LiftStarts(MapRecords::World& map) {
    map.startPoint.Position = OutOfGround(map.startPoint.Position);
    for (MapRecords::WorldStage& stage : map.stages)
        for (MapRecords::WorldSpawnPoint& start : stage.PlayerSpawns)
            start.Position = OutOfGround(start.Position);
}

}  // namespace

void WorldBuilder::Describe(ClassOf<WorldBuilder>& it) {
    it.Inherits<MapObjects>();
    it.Field("loadOnStart", &WorldBuilder::loadOnStart);
    it.Field("UID", &WorldBuilder::UID);
    it.Field("currentWorldJsonFileOverride", &WorldBuilder::currentWorldJsonFileOverride);
    it.Field("gameUI", &WorldBuilder::gameUI);
    it.Field("startBtn", &WorldBuilder::startBtn);
    it.Field("defaultStartPoint", &WorldBuilder::defaultStartPoint);
    it.Field("defaultStages", &WorldBuilder::defaultStages);
    it.Event("OnMapCreatedEvent", &WorldBuilder::OnMapCreatedEvent);
    it.Remote("MapPopulated", &WorldBuilder::MapPopulated, From::Master);
    it.RunsAfter<WaveManager>();
}

void WorldBuilder::OnCreated() {
    if (instance)
        return object.Destroy();
    instance = *this;
    if (!loadOnStart)
        return;
    stages.HoldModes();
    if (startBtn)
        startBtn->SetActive(false);
    try {
        ReadRecord();
    } catch (const MapRefused& error) {
        refusal = error.what();
    }
    network->PropertiesChanged.Add(*this, &WorldBuilder::KeepMapOfRoom);
}

void WorldBuilder::ReadRecord() {
    if (!localLevel)
        mapOfRoom = MapOfRoom();
    // From here on `KeepMapOfRoom` sees to the room.
    CoreSceneLoader::MapOfNextLevel->clear();
    if (const std::string uid = RoomKeys::MapUID.In(mapOfRoom).value_or(""); !uid.empty())
        UID = uid;
    const Ref<WorldGenerator> generator = object.Get<WorldGenerator>();
    // Others in the room would not know of that wish, and build the map.
    if (generator && std::exchange(*CoreSceneLoader::ProceduralLevel, false) && !network->Client().IsOnline())
        currentWorld.isProcedural = true;
    else if (!currentWorldJsonFileOverride.IsNone())
        currentWorld = World::LoadFromJSON(Game::Current()->content.ReadText(currentWorldJsonFileOverride));
    else
        ReadMapOfRoom();
    // The game was started in this map, so no menu has chosen its mode.
    if (AppSettings& settings = *AppSettings::instance;
        !settings.currentLevel && *CoreSceneLoader::LoadSceneName == CoreSceneLoader::FirstStart)
        settings.SetGameConfig(currentWorld.mainGameMode);
    if (generator) {
        generator->ProceduralWorld = currentWorld.isProcedural;
        generator->dungenProcedural = currentWorld.dungeonProcedural;
    }
}

void WorldBuilder::ReadMapOfRoom() {
    currentWorld = ReadMap(UID, VersionOfMap(mapOfRoom));
    isDraft = IsDraft(UID);
}

// Whoever comes later builds what it says there.
void WorldBuilder::KeepMapOfRoom() {
    // On the way to the next one the master itself has written it.
    const bool isKept = localLevel || network->IsLoadingScene() || MapOfRoom() == mapOfRoom;
    if (!isKept && network->Client().IsOnline() && network->Room().IsMaster())
        network->Client().SetRoomProperties(mapOfRoom);
}

void WorldBuilder::OnFirstFrame() {
    KeepMapOfRoom();
    if (const Ref<CoreSceneLoader> loader = CoreSceneLoader::instance) {
        loader->ChosenToRestart.Add(*this, [this] { *CoreSceneLoader::MapOfNextLevel = mapOfRoom; });
        // Before anybody can take it for that of the next match.
        loader->LeavingWithRoom.Add(*this,
                                    [] { network->Client().SetRoomProperties({RoomKeys::Seed.Is(0)}); });
    }
    if (loadOnStart)
        Start(Open());
}

Routine WorldBuilder::Open() {
    const Ref<WorldGenerator> generator = object.Get<WorldGenerator>();
    // A newcomer waits for neither, so that the ground is there before what has happened on it arrives.
    while (!network->Client().IsInRoom() || (generator && generator->IsWanted() && !generator->TakeSeed()))
        co_await NextFrame();
    if (!BuildWorld()) {
        // Other first frames of this scene are still to come.
        co_await NextFrame();
        TurnBack();
        co_return;
    }
    if (generator && generator->IsWanted())
        co_await generator->DrawMap();
    if (!localLevel)
        co_await object.Get<NavMeshBaker>()->Bake();
    // Whoever is master by now, unless an earlier one has. The objects get their first frames before the
    // news.
    do {
        co_await NextFrame();
        if (!isPopulated && network->Room().IsMaster())
            Call(To::AllBuffered, &WorldBuilder::MapPopulated, CreateRoomObjects(), mapOfRoom);
    } while (!isPopulated);
    if (!refusal.empty()) {
        TurnBack();
        co_return;
    }
    co_await NextFrame();
    NotifyWorldReady();
}

void WorldBuilder::TurnBack() const {
    if (!ReturnToEditor(refusal))
        CoreSceneLoader::FallBackToMenu(refusal);
}

bool WorldBuilder::BuildWorld() {
    if (!refusal.empty())
        return false;
    GameControllerBase& hub = *GameControllerBase::instance;
    try {
        const Ref<WorldGenerator> generator = object.Get<WorldGenerator>();
        const bool isGenerated = generator && generator->IsWanted();
        if (isGenerated)
            generator->BuildWorld();
        if (!localLevel) {
            RequirePlayable(currentWorld, ModeNow(), hub.waveManager->enemyKinds);
            if (!isGenerated)
                minimapReach = currentWorld.terrain.Limits().y;
            ShowTerrain(isGenerated);
            ShowSurroundings();
            PlaceProps();
            LiftStarts(currentWorld);
        }
    } catch (const MapRefused& error) {
        refusal = error.what();
        return false;
    }
    SetCalmMusic(currentWorld.calmMusic);
    SetCombatMusic(currentWorld.combatMusic);
    if (!currentWorld.allowedWeapons.empty())
        hub.allowedWeapons = currentWorld.allowedWeapons;
    // A map names no board but its own, or an easy one would top that of a mission.
    hub.leaderBoardId = currentWorldJsonFileOverride.IsNone() ? currentWorld.UID : currentWorld.leaderBoardId;
    hub.leaderBoardKey = currentWorld.leaderBoardKey;
    stages.Build(currentWorld, defaultStages);
    PlaceMenu();
    isBuilt = true;
    if (isPopulated)
        UpdateGOReferences();
    return true;
}

void WorldBuilder::PlaceMenu() {
    constexpr float BeforeMenu = 3;
    WorldSpawnPoint& start = currentWorld.startPoint;
    if (defaultStartPoint) {
        start.Position = defaultStartPoint->transform.Position();
        start.Rotation = defaultStartPoint->transform.Rotation().ToEuler();
    }
    gameUI->transform.SetPlace(FloorNear(start.Position).value_or(start.Position),
                               Quaternion::Euler(start.Rotation));
    // Until the map is announced it would stand below the ground, and fall.
    if (const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance) {
        rig->transform.SetRotation(Quaternion::Euler(0, start.Rotation.y + 180, 0));
        const Vector3 before = gameUI->transform.Position() + gameUI->transform.Forward().Flat() * BeforeMenu;
        rig->MovePlayerToPosition(FloorNear(before).value_or(before));
    }
}

void WorldBuilder::MapPopulated(Ref<SceneObject> toProtect, const ValueTable& map) {
    if (std::exchange(isPopulated, true))
        return;
    // The room's properties were forged just when this player read them.
    if (map != mapOfRoom)
        refusal = MapRefused::OtherVersion;
    protectedActor = toProtect;
    if (isBuilt)
        UpdateGOReferences();
}

void WorldBuilder::UpdateGOReferences() {
    stages.Wire(currentWorld, protectedActor);
}

void WorldBuilder::NotifyWorldReady() {
    if (currentWorld.environment.staticBatching && standardRoot)
        standardRoot->Add<StaticBatch>();
    if (startBtn)
        startBtn->SetActive(true);
    OnMapCreatedEvent.Raise();
    worldLoaded = true;
    if (CoreSceneLoader::instance)
        CoreSceneLoader::instance->HideLoadingScreen();
}

std::shared_ptr<const Image> WorldBuilder::Minimap() const {
    try {
        return minimapOverride ? minimapOverride
                               : ReadMapPicture(currentWorld.UID, currentWorld.terrain.miniMapFileName);
    } catch (const MapRefused&) {
        return nullptr;
    }
}
