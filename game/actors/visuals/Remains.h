#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/time/Routine.h"

/// What is left of a destroyed thing: it smoulders for a while, burns away, and is gone.
class Remains : public Component {
public:
    static void Describe(ClassOf<Remains>& it) { it.Field("seconds", &Remains::seconds); }

    /// Until it begins to go; with 0 it stays.
    float seconds = 8;

private:
    void OnFirstFrame() override;
    Routine Smoulder();
};
