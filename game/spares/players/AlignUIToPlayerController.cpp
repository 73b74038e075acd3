/*
 * Turns its object late in each frame towards the main camera, leaving out the difference in
 * height. Without a camera it keeps its rotation.
 */
#include "game/spares/players/AlignUIToPlayerController.h"

#include "game/foundation/utilities/CoreUtils.h"

void AlignUIToPlayerController::Describe(ClassOf<AlignUIToPlayerController>&) {}

void AlignUIToPlayerController::OnLateFrame() {
    if (const Ref<SceneObject> camera = CoreUtils::GetMainCameraGO())
        transform.SetRotation(Quaternion::Look((camera->transform.Position() - transform.Position()).Flat()));
}
