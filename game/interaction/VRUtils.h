#pragma once

#include <string>
#include <vector>

#include "engine/maths/Quaternion.h"
#include "engine/physics/Layers.h"

/// Geometry that hands, items and weapons share.
namespace VRUtils {

/// Never beyond its ends.
Vector3 ClosestPointOnLine(Vector3 start, Vector3 end, Vector3 point);
/// From 0 at the start to 1 at the end. It goes by the straight distance, so a point beside the line counts
/// as further along than its foot.
float TPositionBetweenPoints(Vector3 start, Vector3 end, Vector3 point);

/// A random direction at most so many degrees off the given one, of length 1.
Vector3 GetConeDirection(Vector3 direction, float coneSize);
/// The cone opens by `coneSize` degrees to each side, and is `distance` long.
bool PositionWithinCone(Vector3 start, Vector3 direction, Vector3 target, float coneSize, float distance);

// As an object would that stood there.
Vector3 TransformPoint(Vector3 position, Quaternion rotation, Vector3 scale, Vector3 local);
Vector3 InverseTransformPoint(Vector3 position, Quaternion rotation, Vector3 scale, Vector3 world);

/// The shortest turn to that rotation, as its axis times its degrees.
Vector3 TurnOf(Quaternion rotation);

inline LayerMask StringArrayToLayerMask(const std::vector<std::string>& layers, bool inverted) {
    return LayersNamed(layers, inverted);
}

}  // namespace VRUtils
