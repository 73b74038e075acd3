#pragma once

#include <optional>
#include <vector>

#include "engine/maths/Quaternion.h"
#include "engine/objects/SceneObject.h"
#include "engine/physics/Bounds.h"
#include "game/world/map/MapRecords.h"

/// Of all models of a piece of scenery, or else of its plain bodies, around its own place. None for what
/// can't be seen.
std::optional<Bounds> BoundsOfProp(const SceneObject& prop);
/// The same of a thing of a map, as if it had its usual size. Also of gates, walls and arches.
std::optional<Bounds> BoundsOfProp(const MapRecords::WorldActor& thing);
/// It is no scenery, but as large, and stands on the ground as that does.
bool IsGate(const MapRecords::WorldActor& thing);
/// The outermost points with which it stands on level ground, around its own place and at its usual size.
/// Those of a large rock are deep in the ground.
const std::vector<Vector3>& FootOfProp(const MapRecords::WorldActor& thing);
/// Also of the plain bodies that stand for a thing in the editor.
std::optional<Bounds> BoundsOfLook(const SceneObject& look);
/// How high a piece with these bounds stands on its feet. That is 0 for all but those that were made to span
/// a gorge, and floors, which lie no higher than a step at their own size.
float FeetOf(const Bounds& prop);
/// The same at the size that it has in the map.
float FeetOf(const MapRecords::WorldActor& thing);

/// The bounds of a thing of a map, turned with it.
struct TurnedBox {
    TurnedBox() = default;
    explicit TurnedBox(const MapRecords::WorldActor& thing);

    Vector3 place;
    Quaternion turn;
    /// Around its place, along its own sides.
    Bounds body;

    /// What is around it along the sides of another one.
    Bounds SeenFrom(const TurnedBox& viewer) const;
};

/// With no more than that gap between them along each axis; below 0 they overlap.
bool Meet(const Bounds& one, const Bounds& other, Vector3 gap);
