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

float FeetOf(const Bounds& prop) {
    return prop.high.y < -prop.low.y ? -prop.low.y : 0;
}
