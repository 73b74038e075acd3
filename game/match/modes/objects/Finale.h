#pragma once

#include <vector>

#include "engine/PerGame.h"
#include "engine/curves/Curve.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Routine.h"

class ExtractionShipController;

/// How a level shows that it is won, before the end board covers it: by the clock, things come and go, and at
/// last the ship takes the players home. Until then they may look and walk wherever they want. Every peer
/// plays it for itself.
class Finale : public Component {
public:
    static void Describe(ClassOf<Finale>& it);
    static inline Instance<Finale> instance;

    struct Cue {
        float second = 0;
        std::vector<Ref<SceneObject>> comes, goes;

        static void Describe(ClassOf<Cue>& it);
    };

    // ---- Set by the scene, in seconds since the victory

    /// In their order.
    std::vector<Cue> cues;
    /// Over the `exposure` of the air, in stops.
    Curve exposure;
    /// One of those that come. From this second on it takes them along.
    Ref<ExtractionShipController> ship;
    float departure = 12;

    /// Until the end board may cover it; 0 where there is nothing to see, as after a defeat.
    static float SecondsToSee();

private:
    void OnCreated() override;

    void Begin();
    Routine Play();
    Routine GoHome();

    bool hasBegun = false;
};
