/*
 * Asks the door to open on each contact with a body or a trigger, which restarts the door's
 * countdown every time.
 */
#include "game/spares/doors/VertDoorManager.h"

#include "engine/physics/Collider.h"

void VertDoorManager::Describe(ClassOf<VertDoorManager>& it) {
    it.Field("door1", &VertDoorManager::door1);
}

void VertDoorManager::OnStay(const Contact& contact) {
    if (contact.other.Body() || contact.other.IsTrigger())
        Open();
}

void VertDoorManager::Open() const {
    if (door1)
        door1->OpenDoor();
}
