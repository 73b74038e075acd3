#include "game/editor/PropBounds.h"

#include "engine/physics/TriangleMesh.h"
#include "engine/scenery/Model.h"

std::optional<Bounds> BoundsOfProp(const SceneObject& prop) {
    std::optional<Bounds> whole;
    for (const Ref<Model>& model : prop.GetAllBelow<Model>())
        for (const Vector3 corner : SurfaceOf(model->name)->Positions()) {
            const Vector3 place = model->transform.World().Point(corner);
            whole = whole ? whole->Joined({place, place}) : Bounds{place, place};
        }
    return whole;
}

float FeetOfProp(const SceneObject& prop) {
    const std::optional<Bounds> bounds = BoundsOfProp(prop);
    return bounds && bounds->high.y < -bounds->low.y ? -bounds->low.y : 0;
}
