#pragma once

#include <optional>

#include "engine/objects/SceneObject.h"
#include "engine/sound/Sound.h"
#include "engine/time/Routine.h"

class AxeCollisionsController;
class SoundSource;
class Trail;
class VRGunHandler;
class VRInteractor;

/// Lets the weapon beside it be thrown, and called back by holding a grip. At a flat screen the left button
/// swings it, and the middle one throws and, held, recalls it. Its holder's peer flies it, and the others
/// follow its place.
class ThrowableAxe : public Component {
public:
    static void Describe(ClassOf<ThrowableAxe>& it);

    int damage = 150;
    /// Times the hand's speed; and the speed of a throw at a flat screen.
    float throwForce = 2.5f, screenThrowSpeed = 24;
    /// Degrees a second, out and home.
    float rotationSpeed = 900, returningSpeed = 2000;
    /// Seconds for which a grip is held.
    float returnTimer = 0.7f;
    Ref<Trail> trail;
    Ref<SoundSource> audioSource;
    Sound throwSound, flyingSound, catchSound;

    Ref<VRGunHandler> item;
    /// From the throw until it is recalled, also while it sticks.
    bool flying = false;
    bool isReturning = false;

    bool IsAway() const { return flying || isReturning; }
    void ReturnAxe();

    void ACTION(Ref<VRInteractor> hand);

private:
    void OnCreated() override;
    void OnFrame() override;

    void ActivateAxe();
    void ThrowAxe();
    Routine ThrowAtScreen();
    void Fly();
    void WatchRecall();
    void ComeHome();
    void ResetAxe();
    void ShowFlight();

    Ref<AxeCollisionsController> collisionsController;
    /// The hand that it returns to.
    Ref<VRInteractor> target;
    Vector3 velocity, old_pos;
    /// What the next drop is to throw it with, in the place of the hand's speed.
    std::optional<Vector3> plannedThrow;
    float returnCount = 0, returningTime = 0, distanceMultiplier = 1.5f;
    Vector3 lastPlace;
    float secondsStill = 1;
};
