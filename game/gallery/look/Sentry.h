#pragma once

#include <string>
#include <vector>

#include "engine/effects/Between.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Routine.h"

class Raider;

/// A defender of the show: picks a raider, turns to it with the `TurretAim` on its object, and fires bursts.
class Sentry : public Component {
public:
    static void Describe(ClassOf<Sentry>& it);

    /// Bones of the skeleton below, which fire in turn.
    std::vector<std::string> muzzles{"Muzzle"};
    // Templates.
    Ref<SceneObject> flash, shot;
    float flashScale = 1;
    /// Metres within which it picks its targets.
    Between range{0, 60};
    /// Degrees to each side of where it faces.
    float arc = 40;
    float scatter = 1.5f;  // degrees
    /// Shells are aimed at the feet.
    bool aimsLow = false;

    int burst = 3;
    float shotEvery = 0.15f;
    Between rest{1, 2};

    /// A part that each shot pushes back by so many metres.
    Ref<SceneObject> kicked;
    float kick = 0;

    int ShotsFired() const { return fired; }

private:
    void OnFirstFrame() override { Start(Fight()); }
    void OnFrame() override;

    Routine Fight();
    Ref<Raider> Choose() const;
    Vector3 AimPoint() const;
    void Fire();

    Ref<Raider> target;
    float pushed = 0;
    int fired = 0;
};
