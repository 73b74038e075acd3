/*
 * Shows a map's land as a small model and finds where a line through the room meets it. Show lays
 * the ground over both halves and dresses them, and the sides, in the look of the biome. The
 * searches cast their rays in the room and turn the point they hit back into a place of the played
 * world. SurfaceBelow and TopAt build on SurfaceAlong, and fall back on GroundAt where that finds
 * nothing.
 */
#include "game/editor/MapTable.h"

#include <algorithm>
#include <cmath>

#include "engine/physics/Physics.h"
#include "engine/scenery/BuiltMesh.h"
#include "engine/scenery/Materials.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/things/EditorActor.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/world/map/MapGround.h"
#include "game/world/terrain/TerrainGenerator.h"

namespace {

/// How far one sees over the table, in metres.
constexpr float FarthestLand = 10;
/// Above all that lies in a land, in metres of the played world.
constexpr float AboveAllThings = 200;

}  // namespace

void MapTable::Biome::Describe(ClassOf<Biome>& it) {
    it.Field("name", &Biome::name);
    it.Field("ground", &Biome::ground);
}

void MapTable::Describe(ClassOf<MapTable>& it) {
    it.Field("left", &MapTable::left);
    it.Field("right", &MapTable::right);
    it.Field("sides", &MapTable::sides);
    it.Field("biomes", &MapTable::biomes);
    it.Field("reliefScale", &MapTable::reliefScale);
}

// Reliefs lie in the world, where this land is small.
void MapTable::Wear(BuiltMesh& look, const MaterialAsset& ground) const {
    // At a world scale of 0.01 and a reliefScale of 4 this is 0.04, so a layer 0.5 deep becomes
    // 0.02 deep.
    const float scale = transform.WorldScale().x * reliefScale;
    const Material& own = materials->Get(ground);
    // A copy, so that the asset's own layers keep their depth and a second call doesn't scale them
    // again.
    std::vector<GroundLayer> layers = own.layers;
    for (GroundLayer& layer : layers)
        layer.depth *= scale;
    look.material = ground;
    look.values.Set("layers", layers);
    look.values.Set("layerSize", own.layerSize * scale);
    look.values.Set("tileSize", own.tileSize * scale);
}

void MapTable::Show(const MapRecords::WorldTerrain& land, const std::string& biome) {
    LayOutGround(land, *left, *right);
    for (const Ref<TerrainGenerator>& half : {left, right})
        Wear(*half->object.Get<BuiltMesh>(), BiomeOf(biome).ground);
    if (!sides)
        return;
    Wear(*sides, BiomeOf(biome).ground);
    // In space a pane stands for the height at which matches take place.
    sides->object.SetActive(biome != "Space");
}

bool MapTable::IsOnLand(Vector3 place) const {
    // Limits count from the middle to either side: with (100, 50), x runs from -100 to 100 and z
    // from -50 to 50, edges included.
    const Vector2 limits = MapDraft::instance->Map().terrain.Limits();
    return std::abs(place.x) <= limits.x && std::abs(place.z) <= limits.y;
}

std::optional<Vector3> MapTable::GroundAt(Vector3 place) const {
    // The height of the place is ignored. At a scale of 0.01 the ray starts 2 m above the table's
    // zero height, well within the 10 m that it reaches.
    return GroundAlong(transform.PointToWorld({place.x, AboveAllThings, place.z}), -Vector3::Up);
}

std::optional<Vector3> MapTable::GroundAlong(Vector3 from, Vector3 direction) const {
    const std::optional<Hit> hit =
        physics->Ray(from, direction, FarthestLand, LayersNamed({"EditedTerrain"}), Triggers::Skip);
    return hit ? std::optional(transform.PointToLocal(hit->point)) : std::nullopt;
}

std::optional<Vector3> MapTable::SurfaceAlong(Vector3 from, Vector3 direction,
                                              const std::vector<Ref<EditorActor>>& only) const {
    for (const Hit& hit : physics->RayAll(from, direction, FarthestLand,
                                          LayersNamed({"EditedTerrain", "EditedThings"}), Triggers::Skip)) {
        const Ref<EditorActor> thing = hit.object->GetAbove<EditorActor>();
        // A hit without an EditorActor above it counts as land, and is taken only when no things
        // were asked for. The first hit that fits ends the search, so it matters in which order
        // RayAll lists them.
        if (thing ? !thing->IsCarried() && (only.empty() || Contains(only, thing)) : only.empty())
            return transform.PointToLocal(hit.point);
    }
    return {};
}

std::optional<Vector3> MapTable::SurfaceBelow(Vector3 place) const {
    // So deep hands put things into what they should stand on.
    constexpr float Loose = 2;
    // The 2 m are of the played world: from a hand at height 5 the search starts at 7, so a top at
    // 6.5 is still found.
    const std::optional<Vector3> surface =
        SurfaceAlong(transform.PointToWorld(place + Vector3::Up * Loose), -Vector3::Up);
    // A place deeper than that under the land finds nothing below it, while GroundAt looks from
    // high above.
    return surface ? surface : GroundAt(place);
}

std::optional<Vector3> MapTable::TopAt(Vector3 place) const {
    return SurfaceBelow({place.x, AboveAllThings, place.z});
}

const MapTable::Biome& MapTable::BiomeOf(const std::string& name) const {
    const auto found = std::ranges::find(biomes, name, &Biome::name);
    // An unknown name gets the first biome too, so the list must not be empty.
    return found == biomes.end() ? biomes.front() : *found;
}
