#pragma once

#include "engine/objects/Component.h"

class Blips;

/// A radar: enemies, other players, the objective and what one could drive around the player, with ahead at
/// the top. The HUD has
/// one, and so has the intercom on the wrist. It needs a canvas of its own.
class RadarController : public Component {
public:
    static void Describe(ClassOf<RadarController>& it);

    // Set by the template.
    Ref<Blips> blipsRoot;
    /// It shows only together with this; may be none.
    Ref<SceneObject> permanentHud;
    /// In metres; within walls it is less.
    float detectionRadius = 75;

private:
    void OnFrame() override;

    void Sweep();

    /// In real time.
    double nextSweep = 0;
};
