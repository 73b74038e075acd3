/*
 * Finds the player behind a touch, by the view above the touching object or else by a fist without
 * one, and raises Touched with the name.
 */
#include "game/spares/things/PhysicButtonRbController.h"

#include "engine/network/Network.h"
#include "engine/network/NetworkView.h"
#include "engine/physics/Collider.h"
#include "game/weapons/melee/PuncherDamager.h"

void PhysicButtonRbController::Describe(ClassOf<PhysicButtonRbController>& it) {
    it.Event("Touched", &PhysicButtonRbController::Touched);
}

void PhysicButtonRbController::OnEnter(const Contact& contact) {
    const SceneObject& touching = contact.other.object;
    if (const Ref<NetworkView> view = touching.GetAbove<NetworkView>())
        Note(view->Owner());
    else if (touching.Get<PuncherDamager>())
        Note(network->Room().Me().number);
}

void PhysicButtonRbController::Note(int player) {
    // Is set even for a number that the room doesn't know; only the event is left out then.
    lastPlayer = player;
    if (const RoomPlayer* known = network->Room().FindPlayer(player))
        Touched.Raise(known->nick);
}
