#pragma once

#include "engine/objects/SceneObject.h"

class Button;
class Text;

/// Lets riders mend what they sit in, at the usual price. Its button is shown while there is something to
/// mend, and blinks once half of the hull is gone.
class CabinRepair : public Component {
public:
    static void Describe(ClassOf<CabinRepair>& it);

    /// Below this object.
    Ref<Button> button;

private:
    void OnCreated() override;
    void OnLateFrame() override;

    void Repair();
};
