/*
 * Hands an operator's orders to the dolly of the spectator camera: what to look at and which
 * waypoint to take. Each order looks up the camera anew, so nothing here outlives a level.
 */
#include "game/effects/cinematics/OperatorsDolly.h"

#include "engine/input/Input.h"
#include "engine/objects/SceneObject.h"
#include "game/effects/cameras/DollyCamera.h"
#include "game/effects/cameras/SpectatorCameraActor.h"

void OperatorsDolly::LookAt(const Ref<SceneObject>& target) {
    if (SpectatorCameraActor::instance)
        SpectatorCameraActor::instance->cam->lookAt = target;
}

void OperatorsDolly::MoveTo(int waypoint) {
    if (SpectatorCameraActor::instance)
        SpectatorCameraActor::instance->MoveDollyCamToPosition(waypoint);
}

// Waypoints count from 0, so key 1 asks for index 0 and key 2 for index 1.
void OperatorsDolly::ReadKeys() {
    if (input->Get(Key::Keypad1).wentDown)
        MoveTo(0);
    if (input->Get(Key::Keypad2).wentDown)
        MoveTo(1);
}
