/*
 * Five times a second shows or hides the prompt, by whether the right hand's arc finds a perch
 * that nobody is on. The simple questions about the player come first, so the arc is followed only
 * for one who is free to board. Without a teleporter on that hand the prompt stays hidden.
 */
#include "game/player/flat/BoardingHint.h"

#include "game/interaction/VRInteractor.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/flat/FPSController.h"
#include "game/player/movement/ArcTeleporter.h"
#include "game/player/movement/TeleportSnapPoint.h"

void BoardingHint::Describe(ClassOf<BoardingHint>& it) {
    it.Field("prompt", &BoardingHint::prompt);
}

void BoardingHint::OnFirstFrame() {
    // An arc is a hundred short rays.
    constexpr float SecondsBetweenLooks = 0.2f;
    Repeat(SecondsBetweenLooks, SecondsBetweenLooks, &BoardingHint::Look);
}

bool BoardingHint::IsBoardableAhead() const {
    const ZelvorPlayerController& rig = *object.GetAbove<ZelvorPlayerController>();
    if (rig.isOnVehicle || rig.IsDead() || rig.IsPlacing() || object.Get<FPSController>()->IsMouseFree())
        return false;
    const Ref<ArcTeleporter> arc = rig.RightHand->object.Get<ArcTeleporter>();
    const Ref<TeleportSnapPoint> point = arc ? arc->SnapPointAhead() : nullptr;
    return point && point->IsPerch() && !point->HasPlayerInside();
}
