#pragma once

#include "engine/classes/ClassOf.h"
#include "engine/objects/Component.h"
#include "game/player/Controls.h"

/// Writes on the text beside it which control does that, on whatever the player plays with at the moment.
class ControlSign : public Component {
public:
    static void Describe(ClassOf<ControlSign>& it) { it.Field("deed", &ControlSign::deed); }

    Controls::Deed deed = Controls::Deed::Fire;

private:
    /// Another controller may be taken at any time.
    void OnLateFrame() override;
};
