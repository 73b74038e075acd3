/*
 * Builds a pyramid of light in every late frame from the places of five other objects, so it
 * follows them as they move. While a source is set, the four panel corners must be set as well.
 */
#include "game/effects/glows/ProceduralProjector.h"

#include "engine/models/Mesh.h"
#include "engine/scenery/BuiltMesh.h"

void ProceduralProjector::Describe(ClassOf<ProceduralProjector>& it) {
    it.Field("topLeft", &ProceduralProjector::topLeft);
    it.Field("topRight", &ProceduralProjector::topRight);
    it.Field("bottomLeft", &ProceduralProjector::bottomLeft);
    it.Field("bottomRight", &ProceduralProjector::bottomRight);
    it.Field("source", &ProceduralProjector::source);
}

void ProceduralProjector::OnLateFrame() {
    BuiltMesh& beam = *object.Get<BuiltMesh>();
    // When the source goes, the old beam is emptied once below, and later frames end here.
    if (!source && beam.Get().corners.empty())
        return;
    Mesh& mesh = beam.Edit() = {};
    if (!source)
        return;
    // The source becomes corner 0 and the rest go round the panel as 1 to 4, the order the
    // triangles rely on.
    for (const Ref<SceneObject>& point : {source, bottomLeft, bottomRight, topRight, topLeft}) {
        mesh.positions.push_back(transform.PointToLocal(point->transform.Position()));
        mesh.colours.push_back({1, 1, 1, point == source ? 1 : 0.05f});
    }
    // Four sides that meet in corner 0; the panel's own face stays open.
    mesh.corners = {0, 1, 2, 0, 2, 3, 0, 3, 4, 0, 4, 1};
}
