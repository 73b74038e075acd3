#pragma once

#include <string>

#include "engine/effects/Between.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Routine.h"

/// Now and then sends something off from where it stands: a rocket, an effect.
class Volley : public Component {
public:
    static void Describe(ClassOf<Volley>& it);

    /// The name of a template with a `NetworkView`.
    std::string sent;
    Between every{2, 3};

private:
    void OnFirstFrame() override { Start(Fire()); }
    Routine Fire();
};
