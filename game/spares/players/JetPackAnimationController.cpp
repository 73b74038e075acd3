/*
 * Gives the figure's hands their targets once, on the first frame, and then fits the arrow to the
 * way from the left target to the right one late in each frame. The arrow's position is left
 * alone.
 */
#include "game/spares/players/JetPackAnimationController.h"

#include "engine/animation/TrackedBody.h"

void JetPackAnimationController::Describe(ClassOf<JetPackAnimationController>& it) {
    it.Field("Ik", &JetPackAnimationController::Ik);
    it.Field("followLeftTarget", &JetPackAnimationController::followLeftTarget);
    it.Field("followRightTarget", &JetPackAnimationController::followRightTarget);
    it.Field("arrow", &JetPackAnimationController::arrow);
}

void JetPackAnimationController::OnFirstFrame() {
    Ik->leftHand = followLeftTarget;
    Ik->rightHand = followRightTarget;
}

void JetPackAnimationController::OnLateFrame() {
    const Vector3 span = followRightTarget->transform.Position() - followLeftTarget->transform.Position();
    arrow->transform.SetRotation(Quaternion::Look(span));
    // The arrow is a metre long at scale 1, so targets 0.6 apart give a scale of 0.6. It grows
    // thicker as it grows longer.
    arrow->transform.SetLocalScale(Vector3::One * span.Length());
}
