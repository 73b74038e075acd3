#pragma once

#include "engine/objects/Component.h"

class Text;

/// Tells at a screen what the disc or the zone is that the mouse or the crosshair is on; rocks speak for
/// themselves. It stands below the pointer.
class NameAtMouse : public Component {
public:
    static void Describe(ClassOf<NameAtMouse>& it);

    // ---- Set by the template
    Ref<Text> name;

private:
    void OnLateFrame() override;
};
