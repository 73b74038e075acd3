#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/scenery/Drawn.h"
#include "engine/time/Routine.h"

/// Now and then shows all models below its object as black shapes.
class Silhouettes : public Component {
public:
    static void Describe(ClassOf<Silhouettes>& it);

    float secondsInColour = 9, secondsInBlack = 4;
    MaterialAsset black;

private:
    void OnFirstFrame() override { Start(Alternate()); }
    Routine Alternate();
};
