#pragma once

#include <string>

#include "engine/objects/SceneObject.h"

class VRInteractor;

/// Launches a shield, and then recharges, which its player hears and feels. On a hand it does so when that is
/// the secondary one, or the main one while the other is full, and is raised into view, palm forward, or at a
/// flat screen by its key. On a bot's mount it waits for `FirePulse`.
class EnergyPulse : public Component {
public:
    static void Describe(ClassOf<EnergyPulse>& it);

    float coolDownPeriod = 3;
    /// Seconds for which the gesture is held; the grip cuts them short.
    float activationPeriod = 0.2f;
    /// It fires along its forward axis, in the name of the character above it.
    bool botMount = false;

    bool isArmed = true;

    /// Nothing happens while it recharges.
    void FirePulse();

private:
    void OnCreated() override;
    void OnFrame() override;

    bool MayPulse() const;
    void TellReady() const;
    bool HoldsGesture() const;
    Vector3 Palm() const;
    Vector3 Direction() const;

    Ref<VRInteractor> interactor;
    float cooldownCounter = 0, fireCounter = 0;
};
