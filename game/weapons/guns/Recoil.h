#pragma once

#include "engine/classes/ClassOf.h"
#include "engine/maths/Quaternion.h"

/// How hard a gun kicks. A gun has these for one hand, its second grip for two.
struct RecoilSettings {
    static void Describe(ClassOf<RecoilSettings>& it);

    /// Centimetres that a shot pushes it back.
    float recoilKick = 1;
    /// How far a shot lifts the muzzle; 1 is ten degrees.
    float angularRecoilKick = 0.25f;
    /// Seconds until it lies calm again. After a string of quick shots it takes a little longer.
    float recoilRecovery = 1;
    /// The share by which each quick shot climbs more than the first.
    float angularRecoilMultiStep = 0.2f;
};

/// How far its shots have thrown a gun out of its place in the hand. It goes by time alone, so it is the same
/// at every frame rate and for every model.
class Recoil {
public:
    /// `roll` turns the way that it climbs about the barrel, in degrees: 0 is up.
    void Kick(const RecoilSettings& settings, float roll);
    void Recover(float seconds);

    // As seen from the gun at rest.
    Vector3 Shift() const { return {0, 0, -back}; }
    Quaternion Turn() const { return Quaternion::Euler(-climb.y, climb.x, 0); }

private:
    float back = 0;
    /// Degrees to the right and up.
    Vector2 climb;
    float recovery = 1;
    float stringFactor = 1;
    float sinceShot = 1;
};
