#pragma once

#include "engine/objects/SceneObject.h"

class SandEffectController;

/// Raises sand around the landing pad that it is on, while a ship comes down there.
class DropshipLandFXController : public Component {
public:
    static void Describe(ClassOf<DropshipLandFXController>& it);

    /// Set by the template or by whoever brings the ship; forgotten once that is down.
    Ref<SceneObject> actualDropship;
    std::vector<Ref<SandEffectController>> sandEffects;
    /// The sand rises when the ship is nearer than the first, and settles when it is nearer than the second.
    float activationDist = 30, deactivationDist = 1;

private:
    void OnFrame() override;

    bool landing = false;
};
