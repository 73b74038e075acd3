#include "game/interaction/items/VRNetworkGrab.h"

#include "engine/network/NetworkView.h"
#include "game/interaction/Grabbable.h"
#include "game/interaction/SnapDropZone.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/multiplayer/replication/NetworkGrabManager.h"

void VRNetworkGrab::Describe(ClassOf<VRNetworkGrab>& it) {
    it.Field("ownAdditionalPhotonviews", &VRNetworkGrab::ownAdditionalPhotonviews);
}

int VRNetworkGrab::currentGrabOwner() const {
    return manager->currentGrabOwner();
}

void VRNetworkGrab::OnCreated() {
    io = object.GetBelow<VRInteractableItem>();
    grabbable = object.Get<Grabbable>() ? object.Get<Grabbable>() : object.Add<Grabbable>();
    manager = object.Get<NetworkGrabManager>() ? object.Get<NetworkGrabManager>()
                                               : object.Add<NetworkGrabManager>();
    manager->ownAdditionalPhotonviews = ownAdditionalPhotonviews;
    io->pickupEvent.Add(*this, &VRNetworkGrab::HandleGrab);
    io->dropEvent.Add(*this, &VRNetworkGrab::HandleUngrab);
    grabbable->Ungrabbed.Add(*this, &VRNetworkGrab::LoseToOther);
}

void VRNetworkGrab::HandleGrab() {
    grabbable->isGrabbable = true;
    grabbable->Grab();
}

void VRNetworkGrab::HandleUngrab() {
    // Who has lost it to another player doesn't put it anywhere.
    if (!grabbable->IsGrabbed())
        return;
    grabbable->Ungrab();
    SnapDropZone::Catch(*grabbable);
}

void VRNetworkGrab::LoseToOther() {
    if (io && io->heldBy)
        io->heldBy->Drop();
}
