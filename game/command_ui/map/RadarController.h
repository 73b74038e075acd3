#pragma once

#include "engine/objects/Component.h"

class Blips;

/// The HUD's radar: enemies, other players and the objective around the player, with ahead at the top. It
/// has a canvas of its own, and shows with the HUD's numbers.
class RadarController : public Component {
public:
    static void Describe(ClassOf<RadarController>& it);

    // Set by the template.
    Ref<Blips> blipsRoot;
    Ref<SceneObject> permanentHud;
    /// In metres.
    float detectionRadius = 75;

private:
    void OnFrame() override;

    void Sweep();

    /// In real time.
    double nextSweep = 0;
};
