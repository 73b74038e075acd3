/*
 * Adds up what the things of a map cost before they are built. `Add` measures a template the first
 * time it meets it and keeps the result for the game; for each thing it then adds the counts and
 * lays the template's solid boxes at the thing's place to see how much land they cover.
 * `IsTooMuch` and `IsBusy` compare the sums with fixed limits.
 */
#include "game/world/map/SceneryCost.h"

#include <algorithm>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "engine/PerGame.h"
#include "engine/effects/Particles.h"
#include "engine/maths/Matrix.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/MeshCollider.h"
#include "engine/scenery/Model.h"

namespace {

/// Of one template.
struct Make {
    std::size_t parts = 0, corners = 0, works = 0;
    /// Around what is solid in it.
    std::vector<Bounds> solids;
};

// Takes all eight corners, since a turned box no longer has its extremes at low and high. A box of
// 2 by 2, turned by 45 degrees, needs about 2.83 by 2.83. It starts from a real corner, so the
// origin isn't drawn in.
Bounds Around(const Matrix& place, const Bounds& box) {
    const Vector3 first = place.Point(box.low);
    Bounds all{first, first};
    for (const float x : {box.low.x, box.high.x})
        for (const float y : {box.low.y, box.high.y})
            for (const float z : {box.low.z, box.high.z}) {
                const Vector3 corner = place.Point({x, y, z});
                all = all.Joined({corner, corner});
            }
    return all;
}

// The object itself and whatever is below it, at any depth.
std::size_t CountOf(const SceneObject& object) {
    std::size_t count = 1;
    for (const Ref<SceneObject>& child : object.Children())
        count += CountOf(*child);
    return count;
}

std::size_t WorksOf(const SceneObject& original) {
    // As long as three others.
    constexpr std::size_t OfParticles = 3;
    std::size_t works = 0;
    // A component counts once, however many of the three hooks its class has; those without any
    // cost nothing here.
    for (const Ref<Component>& component : original.GetAllBelow<Component>())
        if (component->Class().Hooks() & (PhysicsStepHook | FrameHook | LateFrameHook))
            works += dynamic_cast<const Particles*>(&*component) ? OfParticles : 1;
    return works;
}

/// Around its own place.
Bounds BoundsOf(const TriangleMesh& mesh, Vector3 place) {
    // Place itself is always inside, even if the mesh lies apart from it; a mesh without corners
    // gives just that point.
    Bounds bounds{place, place};
    for (const Vector3 corner : mesh.Positions())
        bounds = bounds.Joined({place + corner, place + corner});
    return bounds;
}

Make MakeOf(const SceneObject& original, bool isSolid) {
    constexpr std::size_t CornersOfBox = 8;
    Make make{.parts = CountOf(original), .works = WorksOf(original)};
    if (isSolid)
        for (const Ref<Model>& model : original.GetAllBelow<Model>()) {
            const TriangleMesh& surface = *SurfaceOf(model->name);
            // Such a surface is a shape of its own, besides the object that has the model.
            // `SurfaceOf` must know the model's name.
            ++make.parts;
            make.corners += surface.Positions().size();
            make.solids.push_back(Around(model->transform.World(), BoundsOf(surface, {})));
        }
    for (const Ref<Collider>& solid : original.GetAllBelow<Collider>()) {
        ++make.parts;
        const auto* mesh = dynamic_cast<const MeshCollider*>(&*solid);
        const auto* box = dynamic_cast<const BoxCollider*>(&*solid);
        // Shapes without a mesh, and mesh colliders that have none yet, count as a box.
        make.corners += mesh && mesh->Mesh() ? mesh->Mesh()->Positions().size() : CornersOfBox;
        // A trigger stops nobody, so it counts as a part and with its corners but covers no land.
        if (solid->IsTrigger())
            continue;
        // Shapes that are neither mesh nor box stay a single point, which covers nothing.
        Bounds own{solid->Centre(), solid->Centre()};
        if (mesh && mesh->Mesh())
            own = BoundsOf(*mesh->Mesh(), solid->Centre());
        else if (box)
            own = {solid->Centre() - box->Size() / 2, solid->Centre() + box->Size() / 2};
        make.solids.push_back(Around(solid->transform.World(), own));
    }
    return make;
}

}  // namespace

void SceneryCost::Add(const SceneObject& original, const MapRecords::WorldActor& thing, bool isSolid) {
    // A land has hundreds of things of a few kinds.
    static PerGame<std::map<std::pair<std::string, bool>, Make>> known;
    // Solid and not solid are kept apart, since the same template then has different parts.
    // Templates are told apart by name alone, so two different ones must not share one.
    const auto [found, isNew] = known->try_emplace({original.Name(), isSolid});
    if (isNew)
        found->second = MakeOf(original, isSolid);
    const Make& make = found->second;
    parts += make.parts;
    corners += make.corners;
    works += make.works;
    const Matrix place = Matrix::Place(thing.Position, Quaternion::Euler(thing.Rotation), thing.Scale);
    for (const Bounds& solid : make.solids) {
        // A box around a turned box, so it can be larger than the thing, but not smaller.
        const Bounds taken = Around(place, solid);
        // The part of a stretch that lies on the land. With a limit of 45, a stretch from 40 to 60
        // gives 5, and one from 50 to 60 would give -5 and so counts as 0.
        const auto length = [](float low, float high, float limit) {
            return double(std::max(std::min(high, limit) - std::max(low, -limit), 0.0f));
        };
        covered += length(taken.low.x, taken.high.x, land.x) * length(taken.low.z, taken.high.z, land.y);
    }
}

bool SceneryCost::IsTooMuch() const {
    // Ten times and more what the maps of the game take. Ways are laid on each layer of what covers a land.
    // The editor took 900 manned turrets, and nothing that asks for more.
    constexpr std::size_t MostParts = 38'000, MostCorners = 5'000'000, MostWorks = 16'000;
    constexpr double MostLayers = 25, MostCovered = 500'000;
    // `land` has half widths, hence the 4. Land of 45 by 90 has 16,200 square metres, and 25
    // layers make 405,000; from 20,000 square metres on, the fixed 500,000 is the lower limit.
    const double whole = 4.0 * land.x * land.y;
    return parts > MostParts || corners > MostCorners || works > MostWorks ||
           covered > std::min(MostLayers * whole, MostCovered);
}

// Reached at a quarter of the works that `IsTooMuch` allows, so a map can be busy and still be
// played.
bool SceneryCost::IsBusy() const {
    constexpr std::size_t ManyWorks = 4'000;
    return works > ManyWorks;
}
