#pragma once

#include "engine/objects/SceneObject.h"

/// Takes the player who steps into its object's trigger to another place, unless that is in flight.
class TeleportLadder : public Component {
public:
    static void Describe(ClassOf<TeleportLadder>& it);

    Ref<SceneObject> teleportPoint;
    /// Shown to all in the room.
    Ref<SceneObject> teleportArrivalEffectPrefab;

private:
    void OnFrame() override;

    bool wasInside = false;
};
