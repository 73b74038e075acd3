#pragma once

#include <optional>

#include "engine/maths/Vector.h"

constexpr float LobGravity = 9.81f;

/// The velocity with which a shot that leaves at this angle above the horizon comes down on the goal. None
/// when the goal is too high for that angle, or straight above or below: then one aims straight.
std::optional<Vector3> LobVelocity(Vector3 from, Vector3 goal, float degrees = 45);
/// The same, or a fast and straight shot where there is no such arc.
Vector3 ShellVelocity(Vector3 from, Vector3 goal);
