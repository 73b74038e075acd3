#pragma once

#include "engine/objects/SceneObject.h"

class ZelvorActor;

/// Gathers speed and turns after its target. It bursts on the first thing that it meets, or when its fuel is
/// gone.
class HomingMissile : public Component {
public:
    static void Describe(ClassOf<HomingMissile>& it);

    // Set by the template.
    float speed = 10, topSpeed = 45, acceleration = 45;
    /// Degrees a second.
    float turnRate = 320;
    float fuelSeconds = 4;
    /// So near its target counts as a hit.
    float fuseRadius = 0.8f;
    /// Above 0 it hurts all within, and not just what it meets.
    float blastRadius = 0;
    /// What vanishes when it bursts; its smoke stays a little longer.
    Ref<SceneObject> body;
    /// A template.
    Ref<SceneObject> explosion;

    // Set by its launcher.
    Ref<ZelvorActor> target, launcher;
    Ref<SceneObject> shooter;
    /// 0 for one that is only seen.
    int damage = 0;

private:
    void OnFrame() override;
    void Burst(Ref<ZelvorActor> victim);
};
