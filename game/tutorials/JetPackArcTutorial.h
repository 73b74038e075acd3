#pragma once

#include "engine/objects/SceneObject.h"

class Animator;

/// Draws the flight that carries a player from where they stand to a place: whoever aims the jet pack along
/// its beginning gets there. It is shown while the place can be reached, and a figure flies along it again
/// and again.
class JetPackArcTutorial : public Component {
public:
    static void Describe(ClassOf<JetPackArcTutorial>& it);

    /// Set by the template; may be none. It listens to "Gait", as avatars do.
    Ref<Animator> figure;

    /// Set by whoever brings it.
    Ref<SceneObject> teleportDestination;

    /// The way to set off, as long as the share of the jet pack's force that it takes; zero when the place is
    /// out of reach.
    static Vector3 LaunchTo(Vector3 feet, Vector3 goal);

private:
    void OnDisabled() override;
    void OnLateFrame() override;
    /// Beside the player's own way.
    void Demonstrate(Vector3 feet, Vector3 velocity, float flightSeconds);

    float secondsShown = 0;
};
