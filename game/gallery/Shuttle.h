#pragma once

#include "engine/maths/Random.h"
#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Routine.h"

/// Flies in with goods, unloads them, leaves and comes again.
class Shuttle : public Component {
public:
    static void Describe(ClassOf<Shuttle>& it);

    Ref<SceneObject> pad;
    Ref<SceneObject> sky;
    /// A template; each flight brings some copies.
    Ref<SceneObject> goods;
    int load = 4;
    float flightSeconds = 5;
    float restSeconds = 6;
    Event<> Landed;

private:
    void OnFirstFrame() override;
    Routine Serve();
    Routine FlyTo(Vector3 goal);
    void Unload();

    Random random{7};
};
