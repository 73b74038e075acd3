/*
 * Ties the components Model, Shape and BuiltMesh to the shared MeshLikeness, through answers about
 * what has changed and which mesh, material and posing to show. What was taken over last is kept
 * in optionals that start empty, so the first TakeChange reports a change. A null from LoadMesh
 * means nothing to show or, with isAwaited set, nothing yet. Components are held by plain
 * reference and have to outlive their likeness.
 */
#include <memory>
#include <optional>
#include <utility>

#include "engine/look/MeshLikeness.h"
#include "engine/scenery/BuiltMesh.h"

namespace {

using Moved = std::vector<TransformWatch*>;

class ModelLikeness : public MeshLikeness {
public:
    ModelLikeness(Model& model, Store& store, Moved& moved)
        : MeshLikeness(model, store, moved), model(model) {
        store.Expect(model.name);
    }

private:
    bool TakeChange() override {
        // Just the ModelLook part is compared, so a change elsewhere in the component doesn't
        // count here.
        if (shown == static_cast<const ModelLook&>(model))
            return false;
        shown = model;
        detail = model;
        return true;
    }
    std::shared_ptr<const LoadedMesh> LoadMesh() override {
        std::shared_ptr<const LoadedMesh> loaded = model.name.IsNone() ? nullptr : store.MeshOf(model.name);
        // A name whose mesh isn't there yet has to wait; no name at all simply shows nothing.
        isAwaited = !loaded && !model.name.IsNone();
        return loaded;
    }
    bool HasSkeleton() const override { return bool(model.object.Get<Skeleton>()); }
    std::unique_ptr<Posing> MakePosing(const LoadedMesh& mesh) override {
        const Ref<Skeleton> skeleton = model.object.Get<Skeleton>();
        if (skeleton && mesh.bones.empty())
            throw std::runtime_error("Its mesh follows more than 256 bones. Join some of its parts.");
        return skeleton ? std::make_unique<Posing>(*skeleton, model, mesh) : nullptr;
    }
    Material MaterialOf(const LoadedMesh::Part& part) const override {
        // Works on a copy, so the mesh keeps its own colour for models with another accent.
        Material material = part.material;
        if (part.name == "Accent")
            material.colour = model.accent;
        return material;
    }

    const Model& model;
    std::optional<ModelLook> shown;
};

class ShapeLikeness : public MeshLikeness {
public:
    ShapeLikeness(Shape& shape, Store& store, Moved& moved)
        : MeshLikeness(shape, store, moved), shape(shape) {
        detail.hiddenBelow = 0;
    }

private:
    bool TakeChange() override {
        if (shown == static_cast<const ShapeLook&>(shape))
            return false;
        shown = shape;
        size = shape.size;
        return true;
    }
    std::shared_ptr<const LoadedMesh> LoadMesh() override { return store.MeshOf(shape.solid); }
    Material MaterialOf(const LoadedMesh::Part&) const override { return shape.OwnMaterial(); }

    const Shape& shape;
    std::optional<ShapeLook> shown;
};

class BuiltLikeness : public MeshLikeness {
public:
    BuiltLikeness(BuiltMesh& built, Store& store, Moved& moved)
        : MeshLikeness(built, store, moved), built(built) {
        detail.hiddenBelow = 0;
    }

private:
    struct Coming {
        int version;
        std::shared_ptr<const Mesh> mesh;
        SideTask<CardMesh> card;
    };

    bool TakeChange() override {
        // Take versions 5, 6, 6 in successive calls after 4 was seen: 5 sets changed, 6 sets
        // isRestless as well, and the second 6 clears both. The result goes by version, not by
        // seen, so it stays true until LoadMesh has caught up.
        const bool changes = std::exchange(seen, built.Version()) != built.Version();
        isRestless = std::exchange(changed, changes) && changes;
        return version != built.Version();
    }
    /// A large one is prepared beside the game, and its old shape stays until then. But who builds it anew in
    /// each frame wants to see each.
    std::shared_ptr<const LoadedMesh> LoadMesh() override {
        constexpr std::size_t Large = 1000;
        if (version == built.Version())
            return loaded;
        const bool mayWait = store.SpreadsLoading() && !isRestless && !built.Get().corners.empty();
        // While waiting is allowed, a task for an older version is kept and shown once ready;
        // version then still differs from the component's, so the newer state follows. Otherwise
        // the old task is dropped and the newest state loaded at once.
        if (coming && !mayWait && coming->version != built.Version())
            coming.reset();
        if (!coming && mayWait && built.Get().positions.size() > Large) {
            // The task works on a copy of its own, as the game may change the component meanwhile.
            const auto mesh = std::make_shared<const Mesh>(built.Get());
            coming.emplace(built.Version(), mesh, SideTask<CardMesh>([mesh, isPlain = store.isPlain] {
                               return CardMesh(*mesh, isPlain);
                           }));
        }
        if (coming && !store.CanTake(coming->card)) {
            isAwaited = true;
            return nullptr;
        }
        // The version is noted before loading, so a load that throws isn't tried again for the
        // same state, and loaded stays null.
        loaded = nullptr;
        if (std::optional<Coming> come = std::exchange(coming, std::nullopt)) {
            version = come->version;
            loaded = store.Load(*come->mesh, come->card.Take());
        } else {
            version = built.Version();
            if (!built.Get().corners.empty())
                loaded = store.Load(built.Get());
        }
        return loaded;
    }

    const BuiltMesh& built;
    /// Of what is shown, and of the last frame.
    std::optional<int> version, seen;
    /// In the last frame; and in the one before it as well.
    bool changed = false, isRestless = false;
    std::shared_ptr<const LoadedMesh> loaded;
    std::optional<Coming> coming;
};

}  // namespace

std::unique_ptr<MeshLikeness> MeshLikeness::Of(Drawn& drawn, Store& store, Moved& moved) {
    if (const Ref<Model> model = Cast<Model>(drawn))
        return std::make_unique<ModelLikeness>(*model, store, moved);
    if (const Ref<Shape> shape = Cast<Shape>(drawn))
        return std::make_unique<ShapeLikeness>(*shape, store, moved);
    if (const Ref<BuiltMesh> built = Cast<BuiltMesh>(drawn))
        return std::make_unique<BuiltLikeness>(*built, store, moved);
    return nullptr;
}
