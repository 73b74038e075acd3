/*
 * Builds a small copy of a level in a game of its own and flattens it into a list of pieces that
 * can outlive that game. CutOut reads the level's scene, copies its ground, cuts the top and the
 * sides from that, and has the models placed on it. Take then walks the finished tree and notes
 * each object with its place, its look and the number of its parent. The tree has to be taken
 * while that game still exists, and the ground has to be built before it can be cut.
 */
#include "game/menu/campaign/Miniature.h"

#include <algorithm>
#include <map>

#include "engine/Game.h"
#include "engine/content/Scenes.h"
#include "engine/data/TemporaryFolder.h"
#include "engine/objects/Create.h"
#include "engine/scenery/BuiltMesh.h"
#include "game/Classes.h"
#include "game/menu/campaign/LandCut.h"
#include "game/menu/campaign/ModelsOnLand.h"
#include "game/world/terrain/TerrainGenerator.h"

namespace {

/// How wide the picture of rock lies on the sides.
constexpr float RockSize = 0.3f;

/// What is far away, too small to be seen, or no part of the place.
bool IsLeftOutOfMiniatures(const SceneObject& group) {
    return std::ranges::count(std::initializer_list<std::string_view>{"Match", "Horizon", "Litter"},
                              group.Name());
}

/// A copy of all of it, already built, since `LandCut` reads its heights.
TerrainGenerator& CopyGround(const SceneObject& ground, const Ref<SceneObject>& parent) {
    const TerrainGenerator& original = *ground.Get<TerrainGenerator>();
    SceneObject& copy = *CreateEmpty("Ground", {.parent = parent});
    // The land above it hasn't been moved, turned or shrunk yet, so the level's position can be
    // used as the local one, and the copy keeps the level's coordinates.
    copy.transform.SetLocalPlace(ground.transform.Position(), {}, Vector3::One);
    copy.Add<BuiltMesh>()->material = ground.Get<BuiltMesh>()->material;
    TerrainGenerator& terrain = *copy.Add<TerrainGenerator>();
    terrain.xSize = original.xSize;
    terrain.zSize = original.zSize;
    terrain.size = original.size;
    terrain.amplitude = original.amplitude;
    terrain.hasFineHeights = original.hasFineHeights;
    terrain.noiseTex = original.noiseTex;
    terrain.splatTex = original.splatTex;
    terrain.shadowTex = original.shadowTex;
    // Builds from the fields set above, so it has to come after them.
    terrain.InitTerrain();
    return terrain;
}

/// None for a level without a ground of its own.
Ref<SceneObject> CutOut(const Miniature::Wish& wish) {
    const std::vector<std::unique_ptr<SceneObject>> level = Game::Current()->scenes.Check(wish.sceneName);
    const auto ground =
        std::ranges::find_if(level, [](const auto& each) { return each->Name() == "Ground"; });
    // The end of the list must be ruled out before it is looked into. The empty result leaves the
    // miniature without pieces.
    if (ground == level.end() || !(*ground)->Get<TerrainGenerator>())
        return {};

    const Ref<SceneObject> land = CreateEmpty("Land");
    const TerrainGenerator& terrain = CopyGround(**ground, land);
    const LandCut cut(terrain);
    // The braces make minmax return copies; with two plain arguments it would return references.
    const auto [half, longest] = std::minmax({cut.Half().x, cut.Half().y});
    // The cut tells half its extents, hence the division by 2. With halves of 100 and 50, a length
    // of 1.08 and a width of 0.8, the smaller of 0.0108 and 0.016 is halved to 0.0054: the 200
    // metres become 1.08, and the 100 become 0.54.
    const float scale = std::min(wish.length / longest, wish.width / half) / 2;
    // With its long side to the player.
    const Quaternion turn = Quaternion::Euler(0, cut.Half().y > cut.Half().x ? 90 : 0, 0);
    const Vector3 low = (*ground)->transform.Position();
    // The ground's position is its corner, so half of its size leads to the middle: 100 cells of 2
    // metres put that 100 metres further along.
    const Vector3 middle = low + Vector3{float(terrain.xSize), 0, float(terrain.zSize)} * (terrain.size / 2);
    // A point of the level ends at its distance from the middle, turned and shrunk, so the middle
    // lies at the object's origin. What is added below the land later can keep its place in the
    // level.
    land->transform.SetLocalPlace(turn * middle * -scale, turn, Vector3::One * scale);

    // Up in the room, as seen from the unturned land: both turns are undone, so that a tilted
    // object still stands upright on the glass.
    const Vector3 up = (wish.turn * turn).Inverse() * Vector3::Up;
    BuiltMesh& top = *terrain.object.Get<BuiltMesh>();
    top.Edit() = cut.Top(wish.sawnAt);
    top.SetFloat("tileSize", RockSize);
    BuiltMesh& sides = *CreateEmpty("Sides", {.parent = terrain.object})->Add<BuiltMesh>();
    // The glass is given in the ground's own coordinates and in the level's metres, so the height
    // is divided by the scale: 0.2 at a scale of 0.0054 is about 37 metres below the middle.
    sides.Edit() = cut.Sides(middle - low - up * (wish.aboveTable / scale), up);
    sides.material = top.material;
    sides.SetFloat("tileSize", RockSize);
    const ModelsOnLand models(cut, middle, &terrain.object, wish.water);
    // The ground's own group goes through this too, so models that hang below it are copied as
    // well.
    for (const std::unique_ptr<SceneObject>& group : level)
        if (!IsLeftOutOfMiniatures(*group))
            models.Copy(*group);
    return land;
}

/// Those of a smooth surface.
std::vector<Vector3> NormalsOf(const Mesh& mesh) {
    std::vector<Vector3> normals(mesh.positions.size());
    for (std::size_t i = 0; i + 2 < mesh.corners.size(); i += 3) {
        const Vector3 first = mesh.positions[mesh.corners[i]];
        // Left at its full length, which grows with the triangle's area, so large triangles weigh
        // more in the sum than slivers.
        const Vector3 out =
            Cross(mesh.positions[mesh.corners[i + 1]] - first, mesh.positions[mesh.corners[i + 2]] - first);
        for (std::size_t corner = i; corner < i + 3; ++corner)
            normals[mesh.corners[corner]] += out;
    }
    for (Vector3& normal : normals)
        normal = normal.Normalized();
    return normals;
}

/// To bring a large mesh to the card takes longer than a frame may, so it goes there in parts.
std::vector<Mesh> InParts(Mesh whole) {
    // It must be a multiple of 3, or a triangle would be torn between two parts. A mesh of 60,000
    // corners gives parts of 27,000, 27,000 and 6,000.
    constexpr std::size_t MostCorners = 27'000;
    // This is done before the split: a part knows just its own triangles, and the light would
    // break along the seams.
    if (whole.normals.empty())
        whole.normals = NormalsOf(whole);
    std::vector<Mesh> parts;
    for (std::size_t start = 0; start < whole.corners.size(); start += MostCorners) {
        Mesh& part = parts.emplace_back();
        std::map<std::uint32_t, std::uint32_t> numbers;
        for (std::size_t i = start; i < std::min(start + MostCorners, whole.corners.size()); ++i) {
            const std::uint32_t from = whole.corners[i];
            // The next free number is taken only for a point that this part doesn't have yet, so
            // corners 7, 9, 7 become 0, 1, 0. A point that two parts use is copied into both.
            const auto [number, isNew] = numbers.try_emplace(from, std::uint32_t(part.positions.size()));
            part.corners.push_back(number->second);
            if (!isNew)
                continue;
            part.positions.push_back(whole.positions[from]);
            part.normals.push_back(whole.normals[from]);
            if (!whole.texturePlaces.empty())
                part.texturePlaces.push_back(whole.texturePlaces[from]);
            if (!whole.colours.empty())
                part.colours.push_back(whole.colours[from]);
        }
    }
    return parts;
}

}  // namespace

Miniature Miniature::Of(const Wish& wish) {
    // Scenes can only be built in a game, so this is one of its own, in which nothing ever runs.
    const TemporaryFolder data;
    // The folder is declared before the game, so it is removed after the game has ended.
    Game game({.classes = AllClasses(), .contentFolder = wish.contentFolder, .dataFolder = data.Path()});
    Miniature made;
    // CutOut asks for the current game, so it has to run inside this one.
    game.Do([&] {
        if (const Ref<SceneObject> land = CutOut(wish))
            made.Take(*land, {});
    });
    return made;
}

void Miniature::Take(const SceneObject& object, std::optional<std::size_t> above) {
    // Children are given this number and not a reference, because the list moves its pieces as it
    // grows. For the same reason `piece` must not be used once anything has been added below.
    const std::size_t number = pieces.size();
    const Transform& place = object.transform;
    Piece& piece = pieces.emplace_back(Piece{.name = object.Name(),
                                             .above = above,
                                             .position = place.LocalPosition(),
                                             .rotation = place.LocalRotation(),
                                             .scale = place.LocalScale()});
    if (const Ref<Model> model = object.Get<Model>()) {
        piece.dress = *model;
        piece.model = *model;
    } else if (const Ref<BuiltMesh> built = object.Get<BuiltMesh>()) {
        // The mesh is moved out, which leaves the object without it; its game ends soon after. The
        // object's own piece keeps the place, and the parts hang below it without one of their
        // own.
        for (Mesh& part : InParts(std::move(built->Edit())))
            pieces.push_back({.name = "Part",
                              .above = number,
                              .scale = Vector3::One,
                              .dress = *built,
                              .mesh = std::move(part)});
    }
    // Going down only after the object itself is noted gives each parent a lower number than its
    // children.
    for (const Ref<SceneObject>& child : object.Children())
        Take(*child, number);
}
