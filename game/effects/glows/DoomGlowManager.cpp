#include "game/effects/glows/DoomGlowManager.h"

#include "engine/maths/Matrix.h"
#include "engine/maths/Vector.h"
#include "engine/models/Mesh.h"
#include "engine/objects/Find.h"
#include "engine/scenery/BuiltMesh.h"
#include "engine/scenery/Camera.h"
#include "game/effects/glows/DoomGlow.h"

void DoomGlowManager::Describe(ClassOf<DoomGlowManager>& it) {
    it.Field("takesStrays", &DoomGlowManager::takesStrays);
}

void DoomGlowManager::OnFirstFrame() {
    glows =
        takesStrays ? FindAll<DoomGlow>(Inactive::Include) : object.GetAllBelow<DoomGlow>(Inactive::Include);
    if (takesStrays)
        std::erase_if(
            glows, [](const Ref<DoomGlow>& glow) { return bool(glow->object.GetAbove<DoomGlowManager>()); });
}

void DoomGlowManager::OnLateFrame() {
    const Ref<Camera> eyes = Camera::Main();
    if (!eyes || glows.empty())
        return;
    Mesh& mesh = object.Get<BuiltMesh>()->Edit();
    mesh.positions.clear();
    mesh.colours.clear();
    mesh.corners.clear();
    const Matrix toMesh = transform.World().Inverse();
    for (const Ref<DoomGlow>& glow : glows)
        if (glow && glow->IsOn())
            glow->UpdateMeshVR(mesh, toMesh, eyes->transform.Position());
    // Nothing lights a glow, so no normals need be worked out.
    mesh.normals.resize(mesh.positions.size(), Vector3::Up);
}
