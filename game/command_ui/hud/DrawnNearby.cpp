/*
 * Finds how far rays from a place get before they meet the drawn shape of nearby models, not their
 * simpler colliders. Gather picks the models around a place and must run first, and again when the
 * place changes; Meet then tests rays against them as often as needed. Shapes are read in side
 * tasks and kept by model name, so models of the same name share one and it is read once.
 */
#include "game/command_ui/hud/DrawnNearby.h"

#include <algorithm>
#include <exception>
#include <filesystem>
#include <set>

#include "engine/animation/Skeleton.h"
#include "engine/content/Content.h"
#include "engine/models/ModelFile.h"
#include "engine/objects/Find.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/scenery/StaticBatch.h"

namespace {

/// Without what is seen through.
TriangleTree Read(const std::filesystem::path& file) {
    try {
        const Mesh mesh = ReadModelShape(file);
        std::vector<std::uint32_t> corners;
        // A part without a paint has a negative index, which must be tested before it is used to
        // look one up.
        for (const Mesh::Part& part : mesh.parts)
            if (part.paint < 0 || mesh.paints[std::size_t(part.paint)].cover != Paint::Cover::SeenThrough)
                corners.insert(corners.end(), mesh.corners.begin() + part.first,
                               mesh.corners.begin() + part.first + part.count);
        return {mesh.positions, corners};
    } catch (const std::exception&) {
        // Whoever draws it reports that. It is not seen, so it hides nothing.
        return {{}, {}};
    }
}

/// Its collider is what is drawn.
bool IsSolidAsDrawn(const Model& model) {
    // A ray against such a collider already meets the drawn surface, so testing the model again
    // would add nothing.
    const std::vector<Ref<Collider>> colliders = model.object.GetAll<Collider>();
    return std::ranges::any_of(colliders, [](const Ref<Collider>& one) { return one->Surface(); });
}

}  // namespace

void DrawnNearby::Gather(Vector3 place, LayerMask solid, std::span<const Ref<SceneObject>> without) {
    // As far as legs stand from the middle of a tower, and some steps more.
    constexpr float Around = 5;
    models.clear();
    std::set<const Model*> known;
    // Several colliders may lead to the same model, and the set lets it in once. Models without a
    // name have no file to read, and those with a skeleton do not keep the shape in their file.
    const auto add = [&](const Ref<Model>& model) {
        if (known.insert(model.Get()).second && !model->name.name.empty() && !model->object.Get<Skeleton>() &&
            !IsSolidAsDrawn(*model))
            models.push_back(model);
    };
    for (const Ref<Collider>& collider : physics->InSphere(place, Around, solid, Triggers::Skip)) {
        // Compares the root of the collider's object, so the list must hold roots; a part further
        // down would not match.
        if (std::ranges::find(without, collider->object.Root()) != without.end())
            continue;
        // It may stand below what is drawn.
        const Ref<SceneObject> above = collider->object.Parent();
        const SceneObject& thing = above && above->Get<Model>() ? *above : collider->object;
        std::ranges::for_each(thing.GetAllBelow<Model>(), add);
    }
    // Reeds and the like stop nobody.
    for (const Ref<Model>& model : FindAll<Model>())
        if (Distance(model->transform.Position(), place) < Around && model->object.GetAbove<StaticBatch>())
            add(model);
}

float DrawnNearby::Meet(Vector3 from, std::span<const Vector3> ways) {
    float least = 1;
    for (const Ref<Model>& model : models) {
        // A model may have gone or been switched off since it was gathered. One whose shape is
        // still being read is passed over and counts in a later call.
        const TriangleTree* const tree = model && model->IsOn() ? TreeOf(*model) : nullptr;
        if (!tree)
            continue;
        // Rays are brought into the model's space rather than its triangles into the world. The
        // share of a way stays the same under this change, even with scaling, so results of
        // different models can be compared directly.
        const Matrix toModel = model->transform.World().Inverse();
        // The least share so far goes in as the limit, and what comes back replaces it unchecked,
        // so this relies on the tree reporting nothing farther. A way of 10 units that is blocked
        // after 4 gives 0.4.
        for (const Vector3 way : ways)
            if (const auto met = tree->Meet(toModel.Point(from), toModel.Vector(way), least))
                least = met->share;
    }
    return least;
}

const TriangleTree* DrawnNearby::TreeOf(const Model& model) {
    auto known = surfaces.find(model.name.name);
    if (known == surfaces.end()) {
        const std::filesystem::path file = Game::Current()->content.PathOf(model.name.File());
        // The path is copied into the task, which outlives this call. A file that cannot be read
        // gives an empty tree, which is kept too, so it is not tried again.
        SideTask<TriangleTree> reading([file] { return Read(file); });
        known = surfaces.emplace(model.name.name, Surface{std::move(reading), std::nullopt}).first;
    }
    Surface& surface = known->second;
    // The result is taken out of the task once, and later calls use the kept tree. Entries of a
    // map do not move when others are added, so the returned pointer stays good.
    if (!surface.tree && surface.reading.IsDone())
        surface.tree = surface.reading.Take();
    return surface.tree ? &*surface.tree : nullptr;
}
