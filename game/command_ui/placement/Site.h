#pragma once

#include <string>

#include "engine/maths/Vector.h"

class SceneObject;
struct Hit;
struct StructureData;

/// The rules for where something may be built.
namespace Site {

enum class Verdict {
    Good,
    /// Too far.
    OutOfReach,
    /// On a wall, or where nobody can walk.
    NoGround,
    /// It would stand in the player's way.
    TooClose,
    /// In a zone that forbids building.
    InvalidPosition,
    /// On a supply crate, or at an edge: of a building, a rock or an abyss.
    NoRoom,
    /// An extractor, on a wall or away from every deposit that has something left.
    NoMinerals,
};

/// Where the ghost goes: to that point, but an extractor that is held on a deposit, or close to one, goes to
/// its foot.
Vector3 Settle(const StructureData& structure, Vector3 point);

Verdict Judge(const StructureData& structure, const SceneObject& ghost, const Hit& hit, Vector3 tool);

/// By the map, a beacon goes anywhere, an extractor nowhere, and all else where a giant could build it.
Verdict JudgeFromMap(const StructureData& structure, const Hit& hit);

/// What a player reads who is refused, in his language.
std::string Reason(Verdict verdict);

}  // namespace Site
