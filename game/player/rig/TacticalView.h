#pragma once

#include "engine/objects/SceneObject.h"

/// For players who have chosen `ironManMode`: holding up the hand on its object, the palm to the face, swaps
/// the weapon for the multitool, and back.
class TacticalView : public Component {
public:
    static void Describe(ClassOf<TacticalView>&) {}

private:
    void OnFrame() override;

    /// The gesture is being held.
    bool toogle = false;
};
