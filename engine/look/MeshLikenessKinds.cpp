#include <optional>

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
        if (shown == static_cast<const ModelLook&>(model))
            return false;
        shown = model;
        detail = model;
        return true;
    }
    std::shared_ptr<const LoadedMesh> LoadMesh() override {
        std::shared_ptr<const LoadedMesh> loaded = model.name.IsNone() ? nullptr : store.MeshOf(model.name);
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
    bool TakeChange() override {
        if (version == built.Version())
            return false;
        version = built.Version();
        loaded = nullptr;
        return true;
    }
    std::shared_ptr<const LoadedMesh> LoadMesh() override {
        if (!loaded && !built.Get().corners.empty())
            loaded = store.Load(built.Get());
        return loaded;
    }

    const BuiltMesh& built;
    std::optional<int> version;
    std::shared_ptr<const LoadedMesh> loaded;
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
