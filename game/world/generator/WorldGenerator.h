#pragma once

#include <vector>

#include "engine/maths/Random.h"
#include "engine/time/Routine.h"
#include "game/world/generator/LandForm.h"
#include "game/world/generator/OpenGround.h"
#include "game/world/map/MapRecords.h"

#include "engine/objects/SceneObject.h"

class CliffGenerator;
class DungeonGenerator;
class TextureGenerator;

/// Makes land for Conquer, or a dungeon for Roguelite, from the room's seed, and writes it into the record of
/// the `WorldBuilder` beside it, which then builds that like any map. Peers agree as long as they draw in the
/// same order, from dice that nothing else uses.
class WorldGenerator : public Component {
public:
    static void Describe(ClassOf<WorldGenerator>& it);

    // ---- Set by the scene

    Ref<DungeonGenerator> dungen;
    Ref<CliffGenerator> cliffs;
    Ref<TextureGenerator> shadowCaster;
    /// Otherwise a master who finds no seed in the room takes `Seed`.
    bool RandomizeSeed = true;
    int Seed = 0;

    // ---- For the builder

    /// What the record asks for; the second counts more.
    bool ProceduralWorld = false, dungenProcedural = false;
    bool IsWanted() const { return ProceduralWorld || dungenProcedural; }
    /// Whether the room has one by now; the master gives it one. 0 is none.
    bool TakeSeed();
    /// Once.
    void BuildWorld();
    /// For the map page, over some frames after that.
    Routine DrawMap();

private:
    /// What a point has to keep away from, and by how many metres.
    struct Apart {
        Vector3 from;
        float metres;
    };

    void BuildLand(MapRecords::World& world);
    /// The first lies where one looks from the camp.
    void PlaceNests(MapRecords::World& world, Vector3 gate, int count);
    /// With the biome that is asked for, and one of its skies, which have commas between them; what isn't
    /// asked for is drawn.
    void InitEnvironment(MapRecords::World& world, const MapRecords::WorldEnvironment& asked);
    void ShapeLand(const MapRecords::World& world);
    void BuildDungeon(MapRecords::World& world);
    void WorldBuilt();
    void SetAmbushes();
    /// Crates come down where a fallen player would come back, once that is no longer the camp.
    void SendCratesToTheFront();

    /// On open ground with so much room, and somewhere around that place. Where none is apart from all, the
    /// best that it has drawn.
    Vector3 GetRandomPointInMap(float room, const std::vector<Apart>& also = {}, Vector3 middle = {},
                                float reach = INFINITY);
    /// Metres from the middle of the players' camp, as seen by who looks ahead.
    MapRecords::WorldSpawnPoint InCamp(float right, float ahead, float turn = 0) const;
    MapRecords::WorldActor NewActor(Vector3 place, MapRecords::WorldActor actor);
    std::string NewId();

    Random chance{0}, ids{0};
    Vector2 limits;
    std::optional<LandForm> land;
    std::optional<OpenGround> open;
    std::vector<Apart> taken;
    bool worldBuilt = false;
};
