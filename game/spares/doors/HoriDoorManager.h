#pragma once

#include "engine/objects/SceneObject.h"
#include "game/spares/doors/SlidingDoor.h"
#include "game/spares/doors/VertDoorManager.h"

/// The same as `VertDoorManager`, for a door of two leaves. Kept for doors that aliens open too.
class HoriDoorManager : public VertDoorManager {
public:
    static void Describe(ClassOf<HoriDoorManager>& it) {
        it.Inherits<VertDoorManager>();
        it.Field("door2", &HoriDoorManager::door2);
    }

    Ref<SlidingDoor> door2;

private:
    void Open() const override {
        for (const Ref<SlidingDoor>& door : {door1, door2})
            if (door)
                door->OpenDoor();
    }
};
