#pragma once

#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"
#include "engine/time/Routine.h"

class WorldLine;

/// Shows this player the way to the next base: a trail on the ground, points to teleport along, and a sign at
/// its end. Who strays far from it, drives away from it, comes back to life elsewhere, or has built on it, is
/// shown the way from there.
class DrawnWay : public Component {
public:
    static void Describe(ClassOf<DrawnWay>& it);

    // ---- Set by the template

    Ref<WorldLine> pathTrail;
    /// The template of a marker. Every third shows its child "TeleportPoint/Mesh".
    Ref<SceneObject> teleportStructure;
    /// Stands on the base.
    Ref<SceneObject> sign;
    /// Metres between the points of the trail.
    float pointsMaxDistance = 1;

    struct Wish {
        /// The way begins at it or, with none, at this player.
        Ref<SceneObject> walker;
        /// It begins here when there is none from there; may be none.
        Ref<SceneObject> lastBase;
        Ref<SceneObject> base;
        bool hasMarkers = false, hasSign = false;
        /// It begins before the eyes of a player who looks elsewhere, and leads round from there.
        bool isInView = false;
    };
    /// In place of any other.
    void Show(const Wish& wish);
    void Hide();

    /// The corners and, between them, points on the ground that are about `spacing` apart.
    static std::vector<Vector3> ProcessPathWayPoints(const std::vector<Vector3>& corners, float spacing);

private:
    Routine Draw(Wish wish);
    void Lay(const Wish& wish);
    void Clear();
    /// A driver has to see it: the hull hides what is near.
    bool LeadsPast(Vector3 place, bool isDriver) const;
    /// Something that was built since stands in the way of this kind.
    bool IsBarred(const std::string& kind) const;
    void PlaceMarkers(const std::vector<Vector3>& points);

    RoutineHandle drawing;
    std::vector<Ref<SceneObject>> bridgeTeleportPoints;
};
