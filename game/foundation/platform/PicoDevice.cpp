/*
 * Copies one tracked pose per frame into its public fields and its object's transform.
 */
#include "game/foundation/platform/PicoDevice.h"

#include "engine/input/Input.h"

void PicoDevice::Describe(ClassOf<PicoDevice>& it) {
    it.Field("deviceType", &PicoDevice::deviceType);
}

void PicoDevice::OnFrame() {
    const TrackedPose& pose =
        deviceType == DeviceType::HMD
            ? input->Pose(BodyPart::Head)
            : input->Hand(deviceType == DeviceType::LeftController ? Side::Left : Side::Right);
    // The pose is set as a local one, so it counts from the parent object.
    transform.SetLocalPosition(devicePos = pose.position);
    transform.SetLocalRotation(deviceRot = pose.rotation);
}
