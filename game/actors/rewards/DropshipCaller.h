#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

/// Sends the ships that the director of the waves on its object calls for. A level that names no points gets
/// none.
class DropshipCaller : public Component {
public:
    static void Describe(ClassOf<DropshipCaller>& it);

    /// Templates.
    Ref<SceneObject> dropShip, eagle;
    /// Where they appear; they stay at that height.
    Ref<SceneObject> dropShipSpawnPoint, eagleSpawnPoint;
    /// Crates come to the stage's own points, if it has any. Bombs fall where aliens crowd around a point and
    /// nobody else stands.
    std::vector<Ref<SceneObject>> dropshipDropPoints, eagleDropPoints;

    bool BringsCratesNear(Vector3 place, float reach) const;

    // As the master.
    void CallDropShip();
    /// It waits for a crowd.
    void CallEagle();
    void CallEagleTo(Vector3 target);

private:
    void OnCreated() override;
    /// Crates can come down in this level.
    bool BringsCrates() const;
    const std::vector<Ref<SceneObject>>& CratePoints() const;
};
