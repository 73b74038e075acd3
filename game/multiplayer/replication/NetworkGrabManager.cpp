#include "game/multiplayer/replication/NetworkGrabManager.h"

#include "engine/log/Log.h"
#include "engine/network/Network.h"
#include "engine/network/NetworkView.h"
#include "game/interaction/Grabbable.h"

void NetworkGrabManager::Describe(ClassOf<NetworkGrabManager>& it) {
    it.Field("ownAdditionalPhotonviews", &NetworkGrabManager::ownAdditionalPhotonviews);
}

void NetworkGrabManager::InitState(int ownerId) {
    grabOwner = ownerId;
    io->isGrabbable = grabOwner == 0;
}

void NetworkGrabManager::SendState() {
    SetProperties({{"go", grabOwner}});
}

void NetworkGrabManager::RecvState(const ValueTable& content) {
    // A stored state still names a holder who has left; numbers are never given twice.
    if (const auto holder = NetUtils::Read<int>(content, "go"))
        InitState(network->Room().FindPlayer(*holder) ? *holder : 0);
}

void NetworkGrabManager::OnCreated() {
    NetworkBehaviour::OnCreated();
    io = object.Get<Grabbable>();
    nref = NetworkReference::FromObject(object);
    propKey = MakeKey(PROP_KEY_ID, nref);
    network->PlayerLeft.Add(*this, [this](const RoomPlayer& leaver, Ending) { FreeIfHeldBy(leaver); });
}

void NetworkGrabManager::OnEnabled() {
    io->Grabbed.Add(*this, &NetworkGrabManager::HandleGrab);
    io->Ungrabbed.Add(*this, &NetworkGrabManager::HandleUngrab);
    if (nref.IsPhotonView())
        InitState(network->Room().OwnerOf(nref.parentHandleId));
    RecvStoredState();
}

void NetworkGrabManager::OnDisabled() {
    if (!io)
        return;
    io->Grabbed.Remove(*this, &NetworkGrabManager::HandleGrab);
    io->Ungrabbed.Remove(*this, &NetworkGrabManager::HandleUngrab);
}

void NetworkGrabManager::HandleGrab() {
    if (!network->Client().IsInRoom())
        return;
    if (const Ref<NetworkView> view = nref.GetPhotonView())
        Take(*view);
    for (const Ref<NetworkView>& view : ownAdditionalPhotonviews)
        if (view)
            Take(*view);
    InitState(network->Room().Me().number);
    SendState();
}

void NetworkGrabManager::HandleUngrab() {
    if (!network->Client().IsInRoom())
        return;
    InitState(0);
    SendState();
}

void NetworkGrabManager::Take(NetworkView& view) const {
    if (!view.SetOwner(network->Room().Me().number))
        LogError(Path() + " was grabbed, but " + view.Path() + " can't be taken over; make that view free");
}

void NetworkGrabManager::FreeIfHeldBy(const RoomPlayer& leaver) {
    if (grabOwner == leaver.number)
        InitState(0);
}
