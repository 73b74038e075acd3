#include "game/units/shells/Lob.h"

#include "engine/maths/Numbers.h"

std::optional<Vector3> LobVelocity(Vector3 from, Vector3 goal, float degrees) {
    // With less room than this under the line of the barrel, the speed grows beyond all bounds.
    constexpr float LeastDrop = 0.1f;
    const Vector3 way = goal - from;
    const float far = way.Flat().Length(), slope = std::tan(degrees * ToRadians);
    const float drop = far * slope - way.y;
    if (far < LeastDrop || !(drop >= LeastDrop))
        return std::nullopt;
    const float ahead = far * std::sqrt(LobGravity / (2 * drop));
    return (way.Flat() / far + Vector3::Up * slope) * ahead;
}

Vector3 ShellVelocity(Vector3 from, Vector3 goal) {
    constexpr float StraightSpeed = 60;
    return LobVelocity(from, goal).value_or((goal - from).Normalized() * StraightSpeed);
}
