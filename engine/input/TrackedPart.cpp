/*
 * Copies the tracked pose of a body part to its object, unless it is off or untracked.
 */
#include "engine/input/TrackedPart.h"

#include "engine/input/Input.h"
#include "engine/objects/Transform.h"

void TrackedPart::Follow() {
    const TrackedPose& pose = input->Pose(part);
    if (!IsOn() || !pose.isTracked)
        return;
    transform.SetLocalPosition(pose.position);
    transform.SetLocalRotation(pose.rotation);
}
