/*
 * Loads meshes for the graphics card a little at a time, so that no frame takes too long.
 * `BeginFrame` sets the deadline, `Expect` starts reading a model beside the game, and `MeshOf`
 * uploads the result once it is ready and there is time. Each refusal is counted in `missing`,
 * which tells the next `BeginFrame` whether to allow more.
 */
#include "engine/look/Store.h"

#include <algorithm>

#include "engine/Game.h"
#include "engine/content/Content.h"
#include "engine/look/Renderer.h"
#include "engine/look/SolidMesh.h"
#include "engine/models/ModelFile.h"

// The order of the members in the header matters: the three limits build on each other (512, 1024
// and 2048 on a slow renderer), and `paints` needs `textures`.
Store::Store(Renderer& renderer)
    : engine(renderer.Library()),
      world(renderer.World()),
      budget(renderer.Handles()),
      isPlain(renderer.IsPlain()),
      enoughForModels(renderer.IsSlow() ? 512 : Image::LongestSide),
      enoughForTextures(enoughForModels * 2),
      enoughForSky(enoughForModels * 4),
      textures(engine, enoughForTextures, isPlain),
      paints(engine, budget, textures,
             renderer.HasCard()  ? Paints::Filter::Sharp
             : renderer.IsSlow() ? Paints::Filter::Quick
                                 : Paints::Filter::Even,
             isPlain) {}

void Store::BeginFrame(std::optional<std::chrono::milliseconds> share) {
    // Has to come before `missing` is reset, which is what `IsComplete` reads. The division below
    // is of whole numbers: a share of 8 ms stays so for 99 waiting frames and becomes 16 ms at the
    // 100th.
    framesWaited = IsComplete() ? 0 : framesWaited + 1;
    missing = 0;
    frameEnd.reset();
    // Ever more, so that it comes to an end on the slowest machine.
    if (share)
        frameEnd = std::chrono::steady_clock::now() + *share * (1 + framesWaited / 100);
}

bool Store::HasTime() {
    const bool hasTime = !frameEnd || std::chrono::steady_clock::now() < *frameEnd;
    missing += !hasTime;
    return hasTime;
}

void Store::Expect(const ModelAsset& model) {
    // The path is looked up now and captured by value, so the task itself does not ask for the
    // current game.
    if (!model.IsNone() && !models.contains(model.name) && !expected.contains(model.name))
        expected.emplace(model.name, [path = Game::Current()->content.PathOf(model.File()),
                                      enough = enoughForModels, isPlain = isPlain] {
            Mesh mesh = ReadModelFile(path, enough);
            CardMesh card(mesh, isPlain);
            return ReadMesh{std::move(mesh), std::move(card)};
        });
}

std::shared_ptr<const LoadedMesh> Store::MeshOf(const ModelAsset& model) {
    if (const auto found = models.find(model.name); found != models.end())
        return found->second;
    Expect(model);
    // Either test counts a refusal, but the second is skipped when the first fails, so a model
    // counts once. A model that is none must not get here: `Expect` ignores it, and `at` would
    // throw.
    if (!HasTime() || !CanTake(expected.at(model.name)))
        return nullptr;
    // The task leaves `expected` before its result is taken, so after a failure the next call
    // starts a new read.
    std::shared_ptr<const LoadedMesh> loaded = LoadShared(expected.extract(model.name).mapped().Take());
    return models[model.name] = std::move(loaded);
}

std::shared_ptr<const LoadedMesh> Store::MeshOf(Solid solid) {
    // Solids are made at once, whatever time is left, and `Tidy` keeps them.
    std::shared_ptr<const LoadedMesh>& mesh = solids[solid];
    if (!mesh) {
        const Mesh made = SolidMesh(solid);
        mesh = LoadShared({made, CardMesh(made, isPlain)});
    }
    return mesh;
}

bool Store::HasMapsOf(const Material& material) {
    // Stops at the first map that is late, so one material adds at most 1 to `missing`.
    return !frameEnd || std::ranges::all_of(paints.Expect(material),
                                            [this](const SideTask<Image>* map) { return CanTake(*map); });
}

std::shared_ptr<LoadedMesh> Store::Load(const Mesh& mesh, CardMesh card) {
    return std::make_shared<LoadedMesh>(engine, budget, textures, mesh, std::move(card));
}

void Store::Tidy() {
    // A count of 1 means that only this map still holds the mesh.
    std::erase_if(models, [](const auto& entry) { return entry.second.use_count() == 1; });
    expected.clear();
    textures.Tidy();
}

std::shared_ptr<const LoadedMesh> Store::LoadShared(ReadMesh read) {
    const std::shared_ptr<LoadedMesh> loaded = Load(read.mesh, std::move(read.card));
    loaded->KeepCoarsest(read.mesh);
    return loaded;
}
