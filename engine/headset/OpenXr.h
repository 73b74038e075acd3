#pragma once

#include <openxr/openxr.h>

#include <string>
#include <string_view>

#include "engine/input/TrackedPose.h"

// What the sources of this folder share around the library for headsets.

/// Throws when a call has failed. The number is explained in openxr.h, at XrResult.
void Check(XrResult result, const char* call);

/// Fills a text of fixed size, as the library has them.
template <std::size_t N>
void Write(char (&to)[N], std::string_view text) {
    to[text.copy(to, N - 1)] = 0;
}

// The library's space is right-handed: z points backward.
Vector3 ToVector(const XrVector3f& vector);
Quaternion ToQuaternion(const XrQuaternionf& rotation);
XrPosef ToPose(Vector3 position, Quaternion rotation);

/// Where a part of the body will be at that time, seen from the room. What isn't known stays as before.
TrackedPose LocatePose(XrSpace part, XrSpace room, XrTime time, const TrackedPose& before);
