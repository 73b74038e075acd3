#pragma once

#include "engine/objects/SceneObject.h"

/// Draws the flight that carries a player from where they stand to a place: whoever aims the jet pack along
/// its beginning gets there. It is shown while the place can be reached.
class JetPackArcTutorial : public Component {
public:
    static void Describe(ClassOf<JetPackArcTutorial>&);

    /// Set by whoever brings it.
    Ref<SceneObject> teleportDestination;

    /// The way to set off; zero when the place is out of reach.
    static Vector3 LaunchTo(Vector3 feet, Vector3 goal);

private:
    void OnLateFrame() override;
};
