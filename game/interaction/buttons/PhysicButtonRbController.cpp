/*
 * Remembers who touched the object last: the owner of the `NetworkView` above the touching object
 * or, without one, the local player if it has a `PuncherDamager`. Other contacts change nothing.
 */
#include "game/interaction/buttons/PhysicButtonRbController.h"

#include "engine/network/Network.h"
#include "engine/network/NetworkView.h"
#include "engine/physics/Collider.h"
#include "game/weapons/melee/PuncherDamager.h"

void PhysicButtonRbController::Describe(ClassOf<PhysicButtonRbController>&) {}

void PhysicButtonRbController::OnEnter(const Contact& contact) {
    const SceneObject& touching = contact.other.object;
    if (const Ref<NetworkView> view = touching.GetAbove<NetworkView>())
        lastPlayer = view->Owner();
    else if (touching.Get<PuncherDamager>())
        lastPlayer = network->Room().Me().number;
}
