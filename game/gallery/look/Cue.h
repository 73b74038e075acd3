#pragma once

#include <string>

#include "engine/effects/Between.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Routine.h"

/// Now and then pulls a trigger of the `Animator` on its object.
class Cue : public Component {
public:
    static void Describe(ClassOf<Cue>& it);

    std::string trigger = "Attack";
    Between every{4, 9};

private:
    void OnFirstFrame() override { Start(Prompt()); }
    Routine Prompt();
};
