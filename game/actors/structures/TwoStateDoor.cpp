/*
 * A toggle does not move the door: it asks the `BunkerProtection` above, whose call comes back to
 * each peer as `OpenDoor` or `CloseDoor`. Both end in `Slide`, which moves the leaf.
 */
#include "game/actors/structures/TwoStateDoor.h"

#include "engine/sound/Sounds.h"
#include "engine/time/Tween.h"
#include "game/actors/structures/BunkerProtection.h"

void TwoStateDoor::Describe(ClassOf<TwoStateDoor>& it) {
    it.Field("doorComponent1", &TwoStateDoor::doorComponent1);
    it.Field("openPosition1", &TwoStateDoor::openPosition1);
    it.Field("closedPosition1", &TwoStateDoor::closedPosition1);
    it.Field("duration", &TwoStateDoor::duration);
    it.Field("openDoorEffect", &TwoStateDoor::openDoorEffect);
    it.Field("closeDoorEffect", &TwoStateDoor::closeDoorEffect);
    it.Method("ToggleDoor", &TwoStateDoor::ToggleDoor);
}

void TwoStateDoor::ToggleDoor() {
    if (!canDoAction)
        return;
    const Ref<BunkerProtection> bunker = object.GetAbove<BunkerProtection>();
    isOpen ? bunker->CloseDoorBase() : bunker->OpenDoorBase();
}

void TwoStateDoor::Slide(bool open) {
    constexpr float LockSeconds = 0.5f;
    // Stores the new state and compares the old one, so a repeated call brings no second sound or
    // lock.
    if (std::exchange(isOpen, open) == open)
        return;
    canDoAction = false;
    Delay(LockSeconds, &TwoStateDoor::ActivateButton);
    if (const Sound& sound = open ? openDoorEffect : closeDoorEffect; !sound.IsNone())
        sounds->PlayAt(sound, doorComponent1->transform.Position(), 1, "Sound Effects");
    // Starts from where the leaf is now: the lock of 0.5 ends before the default slide of 0.8, so
    // a door can be turned back midway.
    Tween<Vector3>(*this, "Slide", doorComponent1->transform.LocalPosition(),
                   open ? openPosition1 : closedPosition1, duration, Ease::Out,
                   [this](Vector3 place, float) { doorComponent1->transform.SetLocalPosition(place); });
}
