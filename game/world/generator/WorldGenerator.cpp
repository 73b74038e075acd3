/*
 * Builds a world from one seed, either as open land or as a dungeon of rooms, and writes it into
 * the builder's current record. TakeSeed settles the seed for the room, then BuildWorld seeds the
 * streams and runs one of the two ways. On land the ground comes first, because deposits, drop
 * points and nests are then drawn on it, each keeping away from the places already taken.
 * WorldBuilt does the rest once the builder reports the map as created.
 */
#include "game/world/generator/WorldGenerator.h"

#include <climits>

#include "engine/content/Templates.h"
#include "engine/maths/Numbers.h"
#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/scenery/Materials.h"
#include "engine/scenery/StaticBatch.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/utilities/Dice.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/match/GameControllerBase.h"
#include "game/match/strategist/Overmind.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/world/WorldBuilder.h"
#include "game/world/generator/CliffGenerator.h"
#include "game/world/generator/DrawnMinimap.h"
#include "game/world/generator/DungeonGenerator.h"
#include "game/world/generator/DungeonRoom.h"
#include "game/world/map/MapSky.h"
#include "game/world/map/NavMeshBaker.h"
#include "game/world/terrain/TerrainGenerator.h"
#include "game/world/terrain/TextureGenerator.h"

namespace {

/// They set the streams of one seed apart.
constexpr std::uint64_t StreamOfIds = std::uint64_t{1} << 40, StreamOfDressing = std::uint64_t{2} << 40;
// Metres of open ground around each.
constexpr float RoomOfNest = 9, RoomOfDeposit = 4, RoomOfPoint = 2;
// Between middles, and only a wish: a nest that is 10 metres too near has a lack of 10, which
// better places undercut.
constexpr float BetweenNests = 38;
/// Nests lie no nearer to the gate than the first, and rather as far from it as the second.
constexpr float LeastFromGate = 70, FromGate = 95;
/// What lies around the camp, and the first nest around the place that one looks at from there.
constexpr float Nearby = 42, InSight = 20;
// The first ones drawn; those after them may lie anywhere on the map.
constexpr int DepositsNearby = 3;

// Nothing is drawn here, so the number of waves doesn't shift what comes later from the seed.
Wave GenerateRandomConquerWave(bool hasBoss) {
    Wave wave{.enemyTypes = {"BugModel2AI", "BugModel2AI", "BugBomb", "Arthromahre"},
              .enemiesToSpawn = 6,
              .secondsBetweenEnemies = 2,
              .alwaysRunOverride = true};
    if (hasBoss)
        wave.bossTypes = {{"Scorpion_Big"}};
    return wave;
}

/// What other difficulties than Normal change in its waves.
struct Harshness {
    const char* difficulty;
    // Replaces the wave's own 2 seconds.
    float secondsBetweenEnemies;
    // Shares that are added.
    float health, damage;
};
// What falls pays for more guns, so aliens that only come faster don't make a hive harder.
constexpr Harshness Harshnesses[] = {
    {"Easy", 3, -0.5f, -0.5f}, {"Hard", 1, 0.4f, 0.5f}, {"Insane", 1, 0.7f, 0.8f}};

// Takes the waves as a copy, so the Normal ones they come from stay as they are.
WaveManagerConfig FitTo(const Harshness& harshness, std::vector<Wave> waves) {
    for (Wave& wave : waves) {
        wave.secondsBetweenEnemies = harshness.secondsBetweenEnemies;
        wave.hpBonus = harshness.health;
        wave.damageBonus = harshness.damage;
    }
    return {std::move(waves), harshness.difficulty};
}

}  // namespace

void WorldGenerator::Describe(ClassOf<WorldGenerator>& it) {
    it.Field("dungen", &WorldGenerator::dungen);
    it.Field("cliffs", &WorldGenerator::cliffs);
    it.Field("shadowCaster", &WorldGenerator::shadowCaster);
    it.Field("RandomizeSeed", &WorldGenerator::RandomizeSeed);
    it.Field("Seed", &WorldGenerator::Seed);
}

// Tells whether the room has a seed yet. Peers other than the master can only wait for it, so a
// false answer means to ask again later.
bool WorldGenerator::TakeSeed() {
    // Zero stands for no seed, which is why the draw starts at 1. A seed that the room already has
    // is never replaced here, so all peers build from the same one.
    if (RoomKeys::Seed.Read().value_or(0) == 0 && network->Room().IsMaster())
        network->Client().SetRoomProperties(
            {RoomKeys::Seed.Is(RandomizeSeed || Seed == 0 ? dice->Int(1, INT_MAX) : Seed)});
    const int ofRoom = RoomKeys::Seed.Read().value_or(0);
    if (ofRoom != 0)
        Seed = ofRoom;
    return ofRoom != 0;
}

void WorldGenerator::BuildWorld() {
    // A second call would draw everything again, so it leaves at once.
    if (std::exchange(worldBuilt, true))
        return;
    chance = Random(std::uint32_t(Seed));
    // Ids have a stream of their own, so making one more or less moves no place on the map. The
    // seed fits in 32 bits and the streams differ above those, so their starting numbers can't
    // meet.
    ids = Random(std::uint32_t(Seed) + StreamOfIds);
    WorldBuilder& builder = *WorldBuilder::instance;
    if (dungenProcedural)
        BuildDungeon(builder.currentWorld);
    else
        BuildLand(builder.currentWorld);
    AppSettings::instance->SetGameConfig(builder.currentWorld.mainGameMode);
    builder.OnMapCreatedEvent.Add(*this, &WorldGenerator::WorldBuilt);
}

Routine WorldGenerator::DrawMap() {
    constexpr int Side = 512;
    constexpr float InRooms = 3, OverLand = 200;
    constexpr Colour Steel{0.5f, 0.55f, 0.6f};
    WorldBuilder& builder = *WorldBuilder::instance;
    const auto picture = std::make_shared<Image>(Side, Side);
    const Vector3 middle = FindByName("WorldOrigin")->transform.Position();
    co_await DrawMinimap(picture, middle + Vector3::Up * (dungenProcedural ? InRooms : OverLand),
                         builder.minimapReach,
                         dungenProcedural ? Steel : materials->Get(builder.Ground()).layers.at(0).colour);
    // Handed over only when the drawing is done, so nobody gets a picture that is half empty.
    builder.minimapOverride = picture;
}

void WorldGenerator::WorldBuilt() {
    if (dungenProcedural) {
        dungen->object.Add<StaticBatch>();
        // Only at the start is the difficulty settled.
        GameControllerBase::instance->GameStarted.Add(*this, &WorldGenerator::SetAmbushes);
        // A game that already runs won't announce its start again.
        if (GameControllerBase::IsRunning())
            SetAmbushes();
    } else {
        constexpr float SecondsBetweenProbes = 16;
        Overmind::instance->probePeriod = SecondsBetweenProbes;
        cliffs->object.Add<StaticBatch>();
        shadowCaster->BakeLights();
        Repeat(1, 1, &WorldGenerator::SendCratesToTheFront);
    }
}

void WorldGenerator::SetAmbushes() {
    // BuildDungeon leaves exactly one stage, so there is a first one to take the waves from.
    const MapRecords::World& world = WorldBuilder::instance->currentWorld;
    dungen->SetWaves(
        PlayableWaves(world.WavesOf(world.stages.front(), AppSettings::instance->difficulty).waves,
                      GameControllerBase::instance->waveManager->enemyKinds));
}

void WorldGenerator::SendCratesToTheFront() {
    GameControllerBase& hub = *GameControllerBase::instance;
    // Filled anew each time, so spawn points that are gone drop out. Those within 18 metres of the
    // camp's middle don't count, and with no others the list stays empty.
    hub.DropshipPoints.clear();
    for (const Ref<SceneObject>& start : hub.playerSpawnLocationsA)
        if (start && Distance(start->transform.Position(), land->Camp()) > LandForm::CampRadius)
            hub.DropshipPoints.push_back(start);
}

// ---- Land

void WorldGenerator::BuildLand(MapRecords::World& world) {
    // The order of these draws is part of the result: one more or less would change every later
    // place for the same seed. Extra spawners below zero count as none, so a draw of 2 with 3
    // extra makes 5.
    const int numMinerals = chance.Int(1, 15),
              numSpawners = chance.Int(1, 3) + std::max(world.gameplayParameters.extraInitialSpawners, 0),
              numDropPoints = chance.Int(1, 3), numPlayerSpawns = chance.Int(2, 4);
    // What the record says of itself stays: by its id and its status a win counts.
    const MapRecords::World asked = std::exchange(world, {});
    // Whatever isn't named here is dropped, such as old stages and actors. The size, the thumbnail
    // and the environment are taken from the old record further down.
    world = {.UID = asked.UID.empty() ? NewId() : asked.UID,
             .title = asked.title,
             .description = asked.description,
             .mainGameMode = "Conquer",
             .mainDifficulty = "Normal",
             .autoDifficulties = false,
             .isProcedural = true,
             .status = asked.status,
             .createdBy = asked.createdBy.empty() ? "WorldGenerator" : asked.createdBy,
             .version = std::max(asked.version, 1),
             .editorVersion = AppSettings::instance->CurrentVersion,
             .worldScale = 50,
             .gameplayParameters = asked.gameplayParameters,
             .leaderBoardId = asked.leaderBoardId,
             .leaderBoardKey = asked.leaderBoardKey,
             .calmMusic = asked.calmMusic,
             .combatMusic = asked.combatMusic};
    InitEnvironment(world, asked.environment);
    // What the record asks for counts more than the draw.
    const int drawnSize = chance.Int(1, 4);
    world.terrain.size = asked.terrain.size > 0 ? asked.terrain.size : drawnSize;
    world.terrain.thumbnailFileName = asked.terrain.thumbnailFileName;
    // Needs the size, and makes the land and the open ground that all places below are drawn on.
    ShapeLand(world);

    MapRecords::WorldStage& stage = world.stages.emplace_back(MapRecords::WorldStage{.StageName = "Stage 0"});
    stage.Waves = {
        {GenerateRandomConquerWave(false), GenerateRandomConquerWave(true), GenerateRandomConquerWave(false)},
        "Normal"};
    for (const Harshness& other : Harshnesses)
        stage.OtherDifficulties.push_back(FitTo(other, stage.Waves.waves));
    // All but the nests begins around the camp, so that one sees at once what is one's own.
    const Vector3 camp = land->Camp();
    // Keeps later places out of the camp: a deposit, with 4 metres of room, wants to be 22 from
    // its middle.
    taken.push_back({camp, LandForm::CampRadius});
    for (int i = 0; i < numMinerals; ++i) {
        const bool isNear = i < DepositsNearby;
        stage.MineralSpots.push_back(NewActor(
            GetRandomPointInMap(RoomOfDeposit, {}, isNear ? camp : Vector3{}, isNear ? Nearby : INFINITY),
            {.AddressableId = "Minerals",
             .Name = "Editor_Minerals(Clone) ",
             .Type = "Minerals",
             .Resources = 500,
             .Tris = 736}));
    }
    // Nine metres to the left of the middle and seven ahead, turned by 30 degrees.
    const MapRecords::WorldSpawnPoint gate = InCamp(-9, 7, 30);
    stage.Targets = {NewActor(gate.Position, {.Name = "EditorWarpA ", .Type = "WarpGate"})};
    stage.Targets.front().Rotation = gate.Rotation;
    for (int i = 0; i < numPlayerSpawns; ++i)
        stage.PlayerSpawns.push_back(InCamp(float((i + 1) % 3) * 2 - 1, -11));
    world.startPoint = InCamp(1, -8, 180);
    world.startPoint.Name = "Start Point";
    // Who attacks the hive needs the crates more than who stays at home.
    const Vector3 onTheWay = camp + land->AheadOfCamp() * (FromGate / 2);
    for (int i = 0; i < numDropPoints; ++i)
        stage.DropPoints.push_back({.Position = GetRandomPointInMap(RoomOfPoint, {}, onTheWay, Nearby)});
    // Comes last, because it takes a wide circle around the gate, in which the deposits and drop
    // points near the camp would count as cramped.
    PlaceNests(world, gate.Position, numSpawners);
}

void WorldGenerator::PlaceNests(MapRecords::World& world, Vector3 gate, int count) {
    // The first nest is sought 104 metres ahead of the camp, and the others anywhere.
    const Vector3 ahead = land->Camp() + land->AheadOfCamp() * (FromGate + RoomOfNest);
    // Twice, for where something has to give way it isn't this.
    taken.insert(taken.end(), 2, {gate, LeastFromGate});
    // Unlike what is taken, these distances count by the metre: a nest 80 metres from the gate
    // lacks 15, as much as one on sloping ground.
    std::vector<Apart> others{{gate, FromGate}};
    for (int i = 0; i < count; ++i) {
        const Vector3 place = i == 0 ? GetRandomPointInMap(RoomOfNest, others, ahead, InSight)
                                     : GetRandomPointInMap(RoomOfNest, others);
        world.networkActors.push_back(NewActor(place, {.AddressableId = "Editor_EnemySpawner",
                                                       .Name = "Editor_EnemySpawner(Clone)",
                                                       .Type = "Spawner"}));
        others.push_back({place, BetweenNests});
    }
}

void WorldGenerator::InitEnvironment(MapRecords::World& world, const MapRecords::WorldEnvironment& asked) {
    const WorldBuilder& builder = *WorldBuilder::instance;
    MapRecords::WorldEnvironment& environment = world.environment;
    // The biome and the land are drawn in any case, and the draw is dropped when the record names
    // one that exists. A name that is unknown falls back on it.
    const std::string drawnBiome = builder.GetRandomBiomeName(chance);
    const bool isKnown = std::ranges::count(builder.biomes, asked.biome, &WorldBuilder::Biome::name) > 0;
    environment.biome = isKnown ? asked.biome : drawnBiome;
    environment.skyBoxName = builder.GetRandomSkyboxName(environment.biome, asked.skyBoxName, chance);
    environment.LandscapeName = builder.GetRandomLandscapeName(chance);
    environment.LandscapeScale = {1, chance.Float(0.5f, 0.7f), 1};
    environment.sunShadows = true;
    // Has to follow the choice of the biome, since the lands belong to it.
    const std::vector<WorldBuilder::Biome::Land>& lands = builder.GetBiome().lands;
    const std::string& drawnLand = chance.Pick(lands).name;
    const bool hasLand = std::ranges::count(lands, asked.land, &WorldBuilder::Biome::Land::name) > 0;
    environment.land = hasLand ? asked.land : drawnLand;
}

void WorldGenerator::ShapeLand(const MapRecords::World& world) {
    WorldBuilder& builder = *WorldBuilder::instance;
    limits = world.terrain.Limits();
    builder.minimapReach = limits.y;
    open.emplace(limits);

    const PerlinGenerator hills{.perlinOffset = {chance.Float(0, 9999), chance.Float(0, 9999)},
                                .noiseScale = chance.Float(0, 5),
                                .heightScale = chance.Float(0, 0.5f)};
    // The shape of the land and its rocks draw from here, so changes to them don't shift the draws
    // that choose places for deposits and nests. The cliffs use it one call after another, so the
    // order of those calls counts too.
    Random dressing(std::uint32_t(Seed) + StreamOfDressing);
    const WorldBuilder::Biome::Land& style = *builder.FindLand();
    land.emplace(limits, style, hills, dressing);
    // Both halves get their sizes before the terrain is activated, and their pictures after it,
    // since Heights and Weights read the sizes and where each half lies.
    for (const Ref<TerrainGenerator>& half : {builder.terrainL, builder.terrainR})
        land->Prepare(*half);
    builder.ActivateTerrain();
    for (const Ref<TerrainGenerator>& half : {builder.terrainL, builder.terrainR}) {
        half->SetNoiseMap(std::make_shared<LiveTexture>(land->Heights(*half)));
        half->SetSplatMap(std::make_shared<LiveTexture>(land->Weights(*half)));
    }
    // Slopes are blocked before the cliffs are handed the open ground. The largest part is kept
    // only at the end, when nothing more can cut it in two.
    open->BlockSteep(*land);
    cliffs->Settle(*land, style, *open);
    cliffs->GenerateCliffs(*land, limits, style, dressing, *open);
    cliffs->SetHorizon(limits, style, dressing);
    cliffs->Dress(*land, limits, builder.GetBiome(), style, dressing, *open);
    open->KeepLargestPart();
}

MapRecords::WorldSpawnPoint WorldGenerator::InCamp(float right, float ahead, float turn) const {
    // Both directions are level, so the height stays that of the camp's middle. When the camp
    // looks along z, right is along x and the turn starts from 0.
    const Vector3 forward = land->AheadOfCamp(), aside{forward.z, 0, -forward.x};
    return {.Position = land->Camp() + aside * right + forward * ahead,
            .Rotation = {0, std::atan2(forward.x, forward.z) * ToDegrees + turn, 0}};
}

// Draws up to 2000 places and keeps the one that lacks least, stopping early at one that lacks
// nothing. So wishes may go unfulfilled on a crowded map, and the cheapest are given up first.
Vector3 WorldGenerator::GetRandomPointInMap(float room, const std::vector<Apart>& also, Vector3 middle,
                                            float reach) {
    constexpr int MostDraws = 2000;
    // Room counts more than any distance, and level ground more than most.
    constexpr float Cramped = 1000, Sloping = 15;
    Vector3 best;
    float leastLack = INFINITY;
    for (int draw = 0; draw < MostDraws && leastLack > 0; ++draw) {
        const float x =
            chance.Float(std::max(middle.x - reach, -limits.x), std::min(middle.x + reach, limits.x));
        const float z =
            chance.Float(std::max(middle.z - reach, -limits.y), std::min(middle.z + reach, limits.y));
        const std::optional<Vector3> point = OnGeneratedGround({x, 0, z});
        // These are never taken, however little else there is, as nobody could stand there or get
        // there.
        if (!point || !open->IsOpen(*point, 0))
            continue;
        float lack = open->IsOpen(*point, room) ? 0 : Cramped;
        lack += land->IsLevel(*point, room) ? 0 : Sloping;
        // Here both rooms add up, so two nests want 18 metres between them, and each place that is
        // too near costs the full amount.
        for (const Apart& other : taken)
            lack += (*point - other.from).Flat().Length() < other.metres + room ? Cramped : 0;
        for (const Apart& other : also)
            lack += std::max(other.metres - (*point - other.from).Flat().Length(), 0.0f);
        if (lack < leastLack) {
            best = *point;
            leastLack = lack;
        }
    }
    // Small lands may have no open ground there.
    if (leastLack == INFINITY && reach < INFINITY)
        return GetRandomPointInMap(room, also);
    // Remembered also when something was lacking, so that whatever comes later keeps away from it.
    taken.push_back({best, room});
    return best;
}

MapRecords::WorldActor WorldGenerator::NewActor(Vector3 place, MapRecords::WorldActor actor) {
    // These four replace whatever the caller gave; the other fields stay.
    actor.UID = NewId();
    actor.isNeutral = true;
    actor.Position = place;
    actor.Scale = Vector3::One;
    return actor;
}

// Fills 32 signs with hexadecimal digits and leaves the dashes. As only the seed decides them, all
// peers give the same actor the same id, provided they make them in the same order.
std::string WorldGenerator::NewId() {
    std::string id = "xxxxxxxx-xxxx-xxxx-xxxx-xxxxxxxxxxxx";
    for (char& sign : id)
        if (sign == 'x')
            sign = "0123456789abcdef"[ids.Int(0, 16)];
    return id;
}

// ---- Rooms

void WorldGenerator::BuildDungeon(MapRecords::World& world) {
    constexpr int Starts = 8;
    WorldBuilder& builder = *WorldBuilder::instance;
    std::string& sky = world.environment.skyBoxName;
    // One of several now, since the rooms take its light.
    if (!sky.empty())
        sky = builder.GetRandomSkyboxName(world.environment.biome, sky, chance);
    const Ref<MapSky> air = Contains(builder.skies, sky) ? Template(sky)->Get<MapSky>() : nullptr;
    // Has to be set before the rooms are generated, and their lights can be warmed only after
    // that.
    if (air && air->firstRoom)
        dungen->firstRoom = air->firstRoom;
    dungen->Generate(chance);
    if (air && air->roomLight.r > 0)
        dungen->WarmLights(air->roomLight);
    const Bounds extent = dungen->Extent();
    builder.object.Get<NavMeshBaker>()->FitTo(extent);
    // A little more than half the longer side: rooms 100 metres across give 55.
    builder.minimapReach = std::max(extent.Size().x, extent.Size().z) * 0.55f;
    FindByName("WorldOrigin")->transform.SetPosition(extent.Centre());

    const Transform& menu =
        dungen->Rooms().front()->object.GetBelow<InitialTileController>()->initialTransform->transform;
    const Vector3 facing = menu.Rotation().ToEuler();
    world.mainGameMode = "Roguelite";
    world.startPoint = {.Position = menu.Position(), .Rotation = facing};
    // Of a map that was made as land, only its waves can be played in rooms.
    world.stages.resize(1);
    MapRecords::WorldStage& stage = world.stages.front();
    // Keeps the name and the waves, and empties everything else, such as spawns and deposits made
    // for land.
    stage = {
        .StageName = stage.StageName, .Waves = stage.Waves, .OtherDifficulties = stage.OtherDifficulties};
    world.networkActors.clear();
    world.standardActors.clear();
    // Two rows of four, 1.6 metres apart and centred in front of the menu, from -2.4 to 2.4 across
    // and at 3 and 4.6 metres. The half turn makes players face it.
    for (int i = 0; i < Starts; ++i)
        stage.PlayerSpawns.push_back(
            {.Position = menu.PointToWorld({float(i % 4) * 1.6f - 2.4f, 0, 3 + float(i / 4) * 1.6f}),
             .Rotation = {0, facing.y + 180, 0}});
    for (const Ref<DungeonRoom>& room : dungen->Rooms())
        if (room->supplies)
            world.networkActors.push_back(
                NewActor(room->supplies->transform.Position(), {.Type = "LootBox"}));
}
