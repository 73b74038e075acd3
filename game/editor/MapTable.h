#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"
#include "engine/scenery/Material.h"
#include "game/world/map/MapRecords.h"

class BuiltMesh;
class EditorActor;
class TerrainGenerator;

/// The land of a map, small enough to reach all of it. The object's own space is that of the played world:
/// `transform.PointToWorld` leads from there to the table.
class MapTable : public Component {
public:
    static void Describe(ClassOf<MapTable>& it);

    struct Biome {
        std::string name;
        MaterialAsset ground;

        static void Describe(ClassOf<Biome>& it);
    };

    // ---- Set by the scene
    Ref<TerrainGenerator> left, right;
    /// Around the land, so that one sees what it is cut from.
    Ref<BuiltMesh> sides;
    /// The first is that of maps which name none of them.
    std::vector<Biome> biomes;
    /// Sand and stones would be too fine to be seen, so they are so many times larger than the land.
    float reliefScale = 4;

    /// At its size and in its biome; heights and paint are the `GroundDraft`'s.
    void Show(const MapRecords::WorldTerrain& land, const std::string& biome);
    /// Holes are a part of it.
    bool IsOnLand(Vector3 place) const;
    /// Below or above a place of the played world; none beside the land and in its holes.
    std::optional<Vector3> GroundAt(Vector3 place) const;
    /// What a ray through the room meets of the land, as a place of the played world.
    std::optional<Vector3> GroundAlong(Vector3 from, Vector3 direction) const;
    /// The same, but also on solid things that nobody carries; or on nothing but these.
    std::optional<Vector3> SurfaceAlong(Vector3 from, Vector3 direction,
                                        const std::vector<Ref<EditorActor>>& only = {}) const;
    /// Where a thing comes to rest that is let go of there.
    std::optional<Vector3> SurfaceBelow(Vector3 place) const;
    /// The same, from high above all that lies there.
    std::optional<Vector3> TopAt(Vector3 place) const;

private:
    void Wear(BuiltMesh& look, const MaterialAsset& ground) const;
    const Biome& BiomeOf(const std::string& name) const;
};
