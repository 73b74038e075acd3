#pragma once

#include "engine/objects/SceneObject.h"

class VisualStatus;

/// Marks where a player lies, until that one is on its feet again. It is created with the view of the
/// character.
class DeadPlayerBeacon : public Component {
public:
    static void Describe(ClassOf<DeadPlayerBeacon>&) {}

    /// For all; only its owner's call counts.
    void DestroyBeacon();

private:
    void OnNetworkCreated(const ValueList& data) override;
    void OnLateFrame() override;

    Ref<VisualStatus> fallen;
};
