#pragma once

#include "engine/objects/SceneObject.h"

class Model;

/// The ghost of a weapon that stays in the hand while the selector is open. It fades as it nears the
/// selector, so that it hides nothing there.
class HologramWeaponController : public Component {
public:
    static void Describe(ClassOf<HologramWeaponController>& it);

    Ref<Model> hologram;
    Colour colour;
    /// The width of the band in which it fades, in metres.
    float maxDistance = 0.065f;

    /// Set by the selector.
    Ref<SceneObject> menu;

    /// From nearly 0 to 1.
    float Fade() const;

private:
    void OnLateFrame() override;
};
