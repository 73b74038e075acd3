#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/physics/Contact.h"
#include "game/spares/doors/SlidingDoor.h"

/// Keeps a door open while anything but walls and floors is in the trigger on its object. Kept for doors that
/// aliens open too.
class VertDoorManager : public Component, public ContactListener {
public:
    static void Describe(ClassOf<VertDoorManager>& it);

    Ref<SlidingDoor> door1;

    void OnStay(const Contact& contact) override;

private:
    virtual void Open() const;
};
