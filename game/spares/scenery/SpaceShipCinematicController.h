#pragma once

#include "engine/objects/SceneObject.h"

class LandedDropship;

/// Stages the leaving of a ship. An operator's keys: I looks into it; O looks at the hangar, and sends it
/// off. Kept for filming.
class SpaceShipCinematicController : public Component {
public:
    static void Describe(ClassOf<SpaceShipCinematicController>& it);

    Ref<LandedDropship> dropship;
    Ref<SceneObject> dropInteriorTarget, hangarTarget;

private:
    void OnFrame() override;
};
