/*
 * Slides door leaves between shut and open. Calls from outside and the player's nearness both go
 * through Slide, which only sets the goal; OnFrame then moves the leaves towards it.
 */
#include "game/match/modes/objects/Doors.h"

#include <cmath>

#include "engine/maths/Numbers.h"
#include "engine/sound/Sounds.h"
#include "game/player/ZelvorPlayerController.h"

void Doors::Describe(ClassOf<Doors>& it) {
    it.Field("leaves", &Doors::leaves);
    it.Field("travel", &Doors::travel);
    it.Field("seconds", &Doors::seconds);
    it.Field("opensWithin", &Doors::opensWithin);
    it.Field("doorSound", &Doors::doorSound);
    it.Method("OpenDoor", &Doors::OpenDoor);
    it.Method("CloseDoor", &Doors::CloseDoor);
    it.Method("DoorControl", &Doors::DoorControl);
}

void Doors::Slide(bool opens) {
    if (std::exchange(isOpen, opens) != opens && !doorSound.IsNone())
        sounds->PlayAt(doorSound, transform.Position());
}

void Doors::OnFrame() {
    if (const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance; rig && opensWithin > 0) {
        const bool isNear =
            Distance(rig->centerEyeAnchor->transform.Position(), transform.Position()) < opensWithin;
        // Only crossing the border counts, so a door told to open stays so until the player next
        // comes or goes.
        if (std::exchange(hasVisitor, isNear) != isNear)
            Slide(isNear);
    }
    const float before = std::exchange(share, Clamp01(share + (isOpen ? 1 : -1) * FrameTime() / seconds));
    if (share == before)
        return;
    for (const Ref<SceneObject>& leaf : leaves) {
        Vector3 place = leaf->transform.LocalPosition();
        // Moves by the change alone, away from the middle: with a travel of 1, leaves at 0.5 and
        // -0.5 end at 1.5 and -1.5.
        place.x += std::copysign(travel, place.x) * (share - before);
        leaf->transform.SetLocalPosition(place);
    }
}
