/*
 * Rebuilds one mesh late in every frame from a list of glows. The list is either gathered once
 * from below the object or is the strays that the glows fill themselves. Each glow that is on
 * appends its corners for the main camera's position.
 */
#include "game/effects/glows/DoomGlowManager.h"

#include "engine/maths/Matrix.h"
#include "engine/maths/Vector.h"
#include "engine/models/Mesh.h"
#include "engine/scenery/BuiltMesh.h"
#include "engine/scenery/Camera.h"
#include "game/effects/glows/DoomGlow.h"

void DoomGlowManager::Describe(ClassOf<DoomGlowManager>& it) {
    it.Field("takesStrays", &DoomGlowManager::takesStrays);
}

void DoomGlowManager::OnFirstFrame() {
    // Those switched off are gathered too, because the list is not gathered again and they may
    // come on later.
    if (!takesStrays)
        glows = object.GetAllBelow<DoomGlow>(Inactive::Include);
}

void DoomGlowManager::OnLateFrame() {
    // A reference, so that erasing empty handles also shortens the shared strays.
    std::vector<Ref<DoomGlow>>& all = takesStrays ? *DoomGlow::strays : glows;
    std::erase_if(all, [](const Ref<DoomGlow>& glow) { return !glow; });
    const Ref<Camera> eyes = Camera::Main();
    const Ref<BuiltMesh> shown = object.Get<BuiltMesh>();
    // With no glows left, a mesh that still has corners is cleared once more; after that there is
    // nothing to do.
    if (!eyes || (all.empty() && shown->Get().positions.empty()))
        return;
    Mesh& mesh = shown->Edit();
    mesh.positions.clear();
    mesh.colours.clear();
    mesh.corners.clear();
    // The glows reckon in world space, while the mesh belongs to this object.
    const Matrix toMesh = transform.World().Inverse();
    for (const Ref<DoomGlow>& glow : all)
        if (glow->IsOn())
            glow->UpdateMeshVR(mesh, toMesh, eyes->transform.Position());
    // Nothing lights a glow, so no normals need be worked out.
    mesh.normals.resize(mesh.positions.size(), Vector3::Up);
}
