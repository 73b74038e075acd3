/*
 * Goes through a level's objects and gives the miniature a copy of each model that fits on the cut
 * land, whole or sawn off at the edge. Copy chooses between the two, and both ways end in
 * CopyDress for the material. Places are measured from the land's middle before the cut is asked
 * about them.
 */
#include "game/menu/campaign/ModelsOnLand.h"

#include <algorithm>

#include "engine/Game.h"
#include "engine/content/Content.h"
#include "engine/models/ModelFile.h"
#include "engine/objects/Create.h"
#include "engine/physics/TriangleMesh.h"
#include "engine/scenery/BuiltMesh.h"
#include "game/menu/campaign/LandCut.h"

void ModelsOnLand::Copy(const SceneObject& from) const {
    /// So far from the edge stands what may span the land.
    constexpr float Inside = 25;
    // This leaves out all that is below the object as well.
    if (!from.IsActiveSelf())
        return;
    const Vector3 place = from.transform.Position() - middle;
    const Ref<Model> model = from.Get<Model>();
    // A cliff that reaches over the edge is sawn off if its own place is 30 metres inside, and
    // left out if it is 10. The children are asked either way.
    if (model && cut.Has({place.x, place.z})) {
        if (IsOnLand(*model))
            CopyWhole(*model);
        else if (cut.Has({place.x, place.z}, Inside) && !model->material.IsNone())
            CopySawnOff(*model);
    }
    for (const Ref<SceneObject>& child : from.Children())
        Copy(*child);
}

bool ModelsOnLand::IsOnLand(const Model& model) const {
    // Passed as a negative margin, it widens the land: a corner may hang over the edge by up to 3
    // metres. Heights don't matter.
    constexpr float Tolerable = 3;
    const Matrix& world = model.transform.World();
    return std::ranges::all_of(SurfaceOf(model.name)->Positions(), [&](Vector3 corner) {
        const Vector3 point = world.Point(corner) - middle;
        return cut.Has({point.x, point.z}, -Tolerable);
    });
}

void ModelsOnLand::CopyWhole(const Model& model) const {
    SceneObject& copy = *CreateEmpty(model.object.Name(), {.parent = ground->Parent()});
    const Transform& place = model.transform;
    // Its place in the world becomes the local one below the land, which then shrinks and turns it
    // with everything else.
    copy.transform.SetLocalPlace(place.Position(), place.Rotation(), place.WorldScale());
    Model& small = *copy.Add<Model>();
    static_cast<ModelLook&>(small) = model;
    CopyDress(model, small);
}

void ModelsOnLand::CopySawnOff(const Model& model) const {
    const Mesh whole = ReadModelShape(Game::Current()->content.PathOf(model.name.File()));
    // The ground as it lies in the level, moved but neither turned nor shrunk. Its own world
    // matrix would already contain the miniature's scale.
    const Matrix land = Matrix::Place(ground->transform.LocalPosition(), {}, Vector3::One);
    BuiltMesh& rest = *CreateEmpty(model.object.Name(), {.parent = ground})->Add<BuiltMesh>();
    // Takes the shape from the model's coordinates through the world into those of the ground,
    // where the cut is made.
    rest.Edit() = cut.SawnOff(whole, land.Inverse() * model.transform.World());
    CopyDress(model, rest);
}

void ModelsOnLand::CopyDress(const Model& from, Drawn& to) const {
    static_cast<Dress&>(to) = from;
    to.castsShadows = false;
    // Asked of the original, since the copy's material is about to be replaced.
    const Material worn = from.Wears();
    if (worn.look != Material::Look::Water)
        return;
    to.material = water;
    to.SetColour("colour", {worn.colour.r, worn.colour.g, worn.colour.b});
}
