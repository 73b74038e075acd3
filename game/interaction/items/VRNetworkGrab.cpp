/*
 * Ties the pick-up and drop events of the local item to the grab state that the players share. A
 * pick-up grabs the `Grabbable`; a drop releases it and then looks for a snap zone for a short
 * while. The other way round, when the `Grabbable` reports that it was ungrabbed, the hand that
 * still holds the item is told to drop it.
 */
#include "game/interaction/items/VRNetworkGrab.h"

#include "engine/network/NetworkView.h"
#include "engine/physics/Physics.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/utilities/CoreUtils.h"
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
    // Has to come before `Fall`, which ends as soon as it finds the thing grabbed.
    grabbable->Ungrab();
    if (AppSettings::instance && AppSettings::instance->FPSMode)
        PutInSight();
    Start(Fall());
}

// The hand of a flat screen reaches nowhere, so the thing goes where its player looks.
void VRNetworkGrab::PutInSight() {
    constexpr float Reach = 2;
    const Ref<SceneObject> eyes = CoreUtils::GetMainCameraGO();
    const std::optional<Hit> seen =
        eyes ? physics->Ray(eyes->transform.Position(), eyes->transform.Forward(), Reach) : std::nullopt;
    // If the ray hits nothing, the thing stays where it is, and `Fall` looks for a zone from
    // there.
    if (seen)
        SnapDropZone::Catch(*grabbable, seen->point);
}

Routine VRNetworkGrab::Fall() {
    constexpr float SecondsToFall = 1.5f;
    // Looks once a frame until the time is used up: with frames of 0.5 seconds that is at 1.5, 1
    // and 0.5 left, so three times. A new grab or a zone that has caught it ends the search before
    // the next try.
    for (float left = SecondsToFall; left > 0; left -= FrameTime()) {
        if (grabbable->IsGrabbed() || grabbable->IsInDropZone())
            co_return;
        SnapDropZone::Catch(*grabbable, transform.Position());
        co_await NextFrame();
    }
}

void VRNetworkGrab::LoseToOther() {
    if (io && io->heldBy)
        io->heldBy->Drop();
}
