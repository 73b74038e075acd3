#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/physics/Contact.h"
#include "game/effects/props/SlidingDoor.h"

/// Keeps a door open while anything is in the trigger on its object.
class VertDoorManager : public Component, public ContactListener {
public:
    static void Describe(ClassOf<VertDoorManager>& it) { it.Field("door1", &VertDoorManager::door1); }

    Ref<SlidingDoor> door1;

    void OnEnter(const Contact& contact) override { OnStay(contact); }
    void OnStay(const Contact&) override {
        if (door1)
            door1->OpenDoor();
    }
};
