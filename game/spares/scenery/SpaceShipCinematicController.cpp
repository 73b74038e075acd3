/*
 * Each frame lets the dolly read its keys, then answers two more: one turns the view to the ship's
 * inside, the other turns it to the hangar and starts the ship's departure. If both go down in one
 * frame, the hangar wins, as it is handled last.
 */
#include "game/spares/scenery/SpaceShipCinematicController.h"

#include "engine/input/Input.h"
#include "game/actors/rewards/LandedDropship.h"
#include "game/effects/cinematics/OperatorsDolly.h"

void SpaceShipCinematicController::Describe(ClassOf<SpaceShipCinematicController>& it) {
    it.Field("dropship", &SpaceShipCinematicController::dropship);
    it.Field("dropInteriorTarget", &SpaceShipCinematicController::dropInteriorTarget);
    it.Field("hangarTarget", &SpaceShipCinematicController::hangarTarget);
}

void SpaceShipCinematicController::OnFrame() {
    OperatorsDolly::ReadKeys();
    if (input->Get(Key::I).wentDown)
        OperatorsDolly::LookAt(dropInteriorTarget);
    if (!input->Get(Key::O).wentDown)
        return;
    OperatorsDolly::LookAt(hangarTarget);
    // The key turns the view even when no ship is set.
    if (dropship)
        dropship->Start(dropship->GoBackToSpace());
}
