/*
 * Adds a second leaf to the door that VertDoorManager handles, and opens it on the same contacts.
 */
#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/physics/Contact.h"
#include "game/effects/props/SlidingDoor.h"
#include "game/effects/props/VertDoorManager.h"

/// The same as `VertDoorManager`, for a door of two leaves.
class HoriDoorManager : public VertDoorManager {
public:
    static void Describe(ClassOf<HoriDoorManager>& it) {
        // Brings in the base's fields, so only the second leaf is named here.
        it.Inherits<VertDoorManager>();
        it.Field("door2", &HoriDoorManager::door2);
    }

    Ref<SlidingDoor> door2;

    void OnStay(const Contact& contact) override {
        // The base acts first; the second leaf may be none.
        VertDoorManager::OnStay(contact);
        if (door2)
            door2->OpenDoor();
    }
};
