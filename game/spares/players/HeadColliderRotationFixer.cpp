/*
 * Takes the turn about the vertical axis out of its object's local rotation late in each frame.
 */
#include "game/spares/players/HeadColliderRotationFixer.h"

void HeadColliderRotationFixer::OnLateFrame() {
    const Vector3 angles = transform.LocalRotation().ToEuler();
    transform.SetLocalRotation(Quaternion::Euler(angles.x, 0, angles.z));
}
