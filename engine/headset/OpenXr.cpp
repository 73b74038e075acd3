#include "engine/headset/OpenXr.h"

#include <stdexcept>

#include "engine/maths/Numbers.h"

void Check(XrResult result, const char* call) {
    if (XR_FAILED(result))
        throw std::runtime_error(std::string(call) + " failed with error " + std::to_string(result));
}

Vector3 ToVector(const XrVector3f& vector) {
    return {vector.x, vector.y, -vector.z};
}

Quaternion ToQuaternion(const XrQuaternionf& rotation) {
    return {-rotation.x, -rotation.y, rotation.z, rotation.w};
}

XrPosef ToPose(Vector3 position, Quaternion rotation) {
    return {.orientation = {-rotation.x, -rotation.y, rotation.z, rotation.w},
            .position = {position.x, position.y, -position.z}};
}

TrackedPose LocatePose(XrSpace part, XrSpace room, XrTime time, const TrackedPose& before) {
    XrSpaceVelocity velocity{.type = XR_TYPE_SPACE_VELOCITY};
    XrSpaceLocation location{.type = XR_TYPE_SPACE_LOCATION, .next = &velocity};
    Check(xrLocateSpace(part, room, time, &location), "xrLocateSpace");
    constexpr XrSpaceLocationFlags known =
        XR_SPACE_LOCATION_POSITION_VALID_BIT | XR_SPACE_LOCATION_ORIENTATION_VALID_BIT;
    TrackedPose pose = before;
    pose.isTracked = (location.locationFlags & known) == known;
    if (!pose.isTracked)
        return pose;
    pose.position = ToVector(location.pose.position);
    pose.rotation = ToQuaternion(location.pose.orientation);
    if (velocity.velocityFlags & XR_SPACE_VELOCITY_LINEAR_VALID_BIT)
        pose.velocity = ToVector(velocity.linearVelocity);
    if (velocity.velocityFlags & XR_SPACE_VELOCITY_ANGULAR_VALID_BIT)
        // The axis of a turn is mirrored the other way round.
        pose.spin = -ToVector(velocity.angularVelocity) / ToRadians;
    return pose;
}
