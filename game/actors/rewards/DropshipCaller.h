#pragma once

#include <optional>
#include <vector>

#include "engine/objects/SceneObject.h"

/// Sends the ships that the director of the waves on its object calls for. A level that names no points gets
/// none.
class DropshipCaller : public Component {
public:
    static void Describe(ClassOf<DropshipCaller>& it);

    /// Templates.
    Ref<SceneObject> dropShip, eagle;
    /// Where they appear; they stay at that height. Bombers without a place of their own share the first.
    Ref<SceneObject> dropShipSpawnPoint, eagleSpawnPoint;
    /// Crates come to the stage's own points, if it has any. Where the players fight together, it is one near
    /// who needs it most, or else open ground beside them. Bombs fall where aliens crowd around a point and
    /// nobody else stands.
    std::vector<Ref<SceneObject>> dropshipDropPoints, eagleDropPoints;

    /// What is farther away comes too late for who is badly hurt.
    static constexpr float CrateReach = 40;
    /// The next crate may come within that reach.
    bool BringsCratesNear(Vector3 place) const;

    // As the master.
    void CallDropShip();
    /// Also where the level names no points, if there is open ground beside that player.
    void CallDropShipTo(Vector3 feet);
    /// It waits for a crowd.
    void CallEagle();
    void CallEagleTo(Vector3 target);

private:
    void OnCreated() override;
    /// Crates can come down in this level.
    bool BringsCrates() const;
    const std::vector<Ref<SceneObject>>& CratePoints() const;
    std::vector<Ref<SceneObject>> CratePointsNear(Vector3 place) const;
    /// For a ship to pass over.
    Vector3 ChooseCratePoint() const;
    /// Beside who is far from all points; none where there is no room, and where players fight each other.
    std::optional<Vector3> OpenPlaceFor(Vector3 feet) const;
    /// Over which a ship passes so that its crate lands there.
    Vector3 PointBefore(Vector3 place) const;
};
