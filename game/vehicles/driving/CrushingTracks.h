#pragma once

#include "engine/objects/SceneObject.h"

/// Hurts small enemies that a vehicle touches while its driver moves it: who bites the hull is below the
/// windscreen and the barrels. It belongs beside the `VehicleSeats`, and takes the hull for the
/// `BoxCollider`.
class CrushingTracks : public Component {
public:
    static void Describe(ClassOf<CrushingTracks>& it) { it.Field("damage", &CrushingTracks::damage); }

    /// Of each touch; there are four a second.
    int damage = 50;

private:
    void OnFirstFrame() override;

    void Press();
    bool Touches(const SceneObject& other) const;

    Vector3 lastPosition;
};
