#pragma once

#include <span>
#include <vector>

#include "engine/maths/Vector.h"

/// The point of the line between start and end that is nearest to a point.
Vector3 NearestOnSegment(Vector3 start, Vector3 end, Vector3 point);
/// Whether a point lies within the corners as seen from above; heights do not count.
bool IsInPolygon(Vector3 point, std::span<const Vector3> corners);
/// The point of a curve that leaves start toward a bend and arrives at end from there; the share goes from 0
/// to 1.
Vector3 OnBezier(Vector3 start, Vector3 bend, Vector3 end, float share);
/// Evenly spaced points along the parabola through three points: the first at start, the last one step short
/// of end.
std::vector<Vector3> PointsOnParabola(Vector3 start, Vector3 middle, Vector3 end, int count);
