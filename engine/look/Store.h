#pragma once

#include <chrono>
#include <map>
#include <memory>
#include <optional>

#include "engine/look/LoadedMesh.h"
#include "engine/look/Paints.h"
#include "engine/models/ModelAsset.h"
#include "engine/scenery/Shape.h"

class Renderer;

/// What the things of a game share on the graphics card. It must outlive all that is taken from it.
class Store {
public:
    explicit Store(Renderer& renderer);

    filament::Engine& engine;
    filament::Scene& world;
    Budget& budget;
    const bool isPlain;
    /// The longest sides that pictures need: where the processor draws, larger ones only make loading slow.
    const int enoughForModels, enoughForTextures, enoughForSky;
    Textures textures;
    Paints paints;

    /// Begins a frame, in which what is new is loaded for about so long; without an end, all of it is.
    void BeginFrame(std::optional<std::chrono::milliseconds> share);
    /// False when the rest has to wait for the next frame.
    bool HasTime();
    /// Whether something that is read beside the game may be taken now: in a frame with an end, only
    /// what is done in time.
    template <class T>
    bool CanTake(const SideTask<T>& task) {
        const bool canTake = !frameEnd || task.IsDoneBy(*frameEnd);
        missing += !canTake;
        return canTake;
    }
    /// Whether nothing had to wait.
    bool IsComplete() const { return missing == 0; }
    /// How many things had to wait; of one thing's parts only the first counts.
    int Missing() const { return missing; }

    /// Begins to read the file, beside others.
    void Expect(const ModelAsset& model);
    /// Throws when the file is missing or damaged. Null when it has to wait.
    std::shared_ptr<const LoadedMesh> MeshOf(const ModelAsset& model);
    std::shared_ptr<const LoadedMesh> MeshOf(Solid solid);
    /// False when the maps of a material have to wait.
    bool HasMapsOf(const Material& material);
    /// For one thing alone.
    std::shared_ptr<LoadedMesh> Load(const Mesh& mesh) { return Load(mesh, CardMesh(mesh, isPlain)); }
    std::shared_ptr<LoadedMesh> Load(const Mesh& mesh, CardMesh card);
    /// Whether this frame leaves some of what is new to the next ones.
    bool SpreadsLoading() const { return frameEnd.has_value(); }

    /// Frees the models and pictures that nothing shows now.
    void Tidy();

private:
    struct ReadMesh {
        Mesh mesh;
        CardMesh card;
    };
    std::shared_ptr<const LoadedMesh> LoadShared(ReadMesh read);

    std::optional<std::chrono::steady_clock::time_point> frameEnd;
    int missing = 0;
    int framesWaited = 0;
    std::map<std::string, SideTask<ReadMesh>> expected;
    std::map<std::string, std::shared_ptr<const LoadedMesh>> models;
    std::map<Solid, std::shared_ptr<const LoadedMesh>> solids;
};
