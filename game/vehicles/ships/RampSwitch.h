#pragma once

#include "engine/objects/SceneObject.h"

class RideableDropshipVFXController;
class Text;

/// A switch on the hull of a ship: whoever stands there opens its ramp, and closes it.
class RampSwitch : public Component {
public:
    static void Describe(ClassOf<RampSwitch>& it);

    /// Says what the switch would do.
    Ref<Text> words;

    void Press();

private:
    void OnCreated() override;
    void OnLateFrame() override;

    Ref<RideableDropshipVFXController> ship;
};
