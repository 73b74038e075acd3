#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/physics/Contact.h"

/// Kills this player inside the trigger on its object; bots and units it leaves alone.
class KillVolumeController : public Component, public ContactListener {
public:
    static void Describe(ClassOf<KillVolumeController>&) {}

    void OnEnter(const Contact& contact) override { OnStay(contact); }
    void OnStay(const Contact& contact) override;
};
