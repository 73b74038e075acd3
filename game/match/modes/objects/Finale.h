#pragma once

#include <vector>

#include "engine/curves/Curve.h"
#include "game/match/modes/objects/VictorySight.h"

class ExtractionShipController;

/// Shows a victory by the clock: things come and go, the light changes, and at last the ship takes the
/// players home. Until then they may look and walk wherever they want.
class Finale : public VictorySight {
public:
    static void Describe(ClassOf<Finale>& it);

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

private:
    float SecondsToSee() const override;
    Routine Show() override;
    Routine GoHome();
};
