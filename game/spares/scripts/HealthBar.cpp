/*
 * Points the bar's forward axis along the line of sight, away from the main camera; without a
 * camera it keeps its rotation.
 */
#include "game/spares/scripts/HealthBar.h"

#include "engine/scenery/Camera.h"
#include "game/foundation/utilities/CoreUtils.h"

void HealthBar::Describe(ClassOf<HealthBar>& it) {
    it.Method("AlignCamera", &HealthBar::AlignCamera);
}

void HealthBar::AlignCamera() {
    const Ref<SceneObject> camera = CoreUtils::GetMainCameraGO();
    if (!camera)
        return;
    const Vector3 view = transform.Position() - camera->transform.Position();
    // The up axis comes from the camera's right, not from the world, so the bar tilts along with
    // the viewer's head.
    transform.SetRotation(Quaternion::Look(view, Cross(view, camera->transform.Right())));
}
