#pragma once

#include "engine/objects/SceneObject.h"

/// Empties the hands of a player who steps up to a mounted gun, so that they can take its handles.
class RidableTurretTriggerDetection : public Component {
public:
    static void Describe(ClassOf<RidableTurretTriggerDetection>& it);

    /// From this object to the feet.
    float radius = 0.8f;

private:
    void OnFrame() override;

    bool isPlayerInside = false;
};
