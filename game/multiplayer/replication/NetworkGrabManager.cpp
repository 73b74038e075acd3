/*
 * Shares who holds a thing through one property of the room; grabOwner is this peer's copy of it.
 * A grab takes over the views, then sets grabOwner and publishes it, and a release publishes 0.
 * What arrives in RecvState overrules the local copy, so a peer that has grabbed at the same time
 * lets go when the room names another. OnCreated has to come first, because it finds the Grabbable
 * and builds the key that the other steps use.
 */
#include "game/multiplayer/replication/NetworkGrabManager.h"

#include "engine/log/Log.h"
#include "engine/network/Network.h"
#include "engine/network/NetworkView.h"
#include "engine/text/NumberText.h"
#include "engine/text/Strings.h"
#include "game/interaction/Grabbable.h"

void NetworkGrabManager::Describe(ClassOf<NetworkGrabManager>& it) {
    it.Field("ownAdditionalPhotonviews", &NetworkGrabManager::ownAdditionalPhotonviews);
}

void NetworkGrabManager::InitState(int ownerId) {
    grabOwner = ownerId;
    // While somebody holds the thing this is false on the holder's own peer too.
    io->isGrabbable = grabOwner == 0;
}

void NetworkGrabManager::SendState() {
    SetProperties({{"go", grabOwner}});
}

void NetworkGrabManager::RecvState(const ValueTable& content) {
    // Every peer hears this whenever anything is taken, and one is enough.
    if (network->Room().IsMaster())
        ForgetEndedThings();
    const auto holder = NetUtils::Read<int>(content, "go");
    if (!holder)
        return;
    // A stored state still names a holder who has left; numbers are never given twice.
    InitState(network->Room().FindPlayer(*holder) ? *holder : 0);
    // Two may grab before either hears of the other. The room's state decides.
    if (!IsHeldHere())
        io->Ungrab();
    else if (!io->IsGrabbed())
        Delay(1, &NetworkGrabManager::DenyHold);
}

/// Anybody can say that this player has it, and nobody else could take it any more.
void NetworkGrabManager::DenyHold() {
    // Looked at again, since during the delay the thing may have been grabbed here or gone to
    // another player.
    if (!IsHeldHere() || io->IsGrabbed())
        return;
    InitState(0);
    SendState();
}

void NetworkGrabManager::OnCreated() {
    NetworkBehaviour::OnCreated();
    io = object.Get<Grabbable>();
    nref = NetworkReference::FromObject(object);
    propKey = MakeKey(PROP_KEY_ID, nref);
    network->PlayerLeft.Add(*this, [this](const RoomPlayer& leaver, Ending) { FreeIfHeldBy(leaver); });
    for (const Ref<NetworkView>& view : AllViews())
        view->OwnerChanged.Add(*this, &NetworkGrabManager::KeepViews);
}

void NetworkGrabManager::OnEnabled() {
    io->Grabbed.Add(*this, &NetworkGrabManager::HandleGrab);
    io->Ungrabbed.Add(*this, &NetworkGrabManager::HandleUngrab);
    // The view's owner is only a first assumption. The stored state has to be read after it, so
    // that it wins where there is one.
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
    TakeViews();
    InitState(network->Room().Me().number);
    SendState();
}

void NetworkGrabManager::HandleUngrab() {
    // When RecvState makes this peer let go, grabOwner already names the other holder. Returning
    // here keeps the loser from publishing 0 over the winner's number.
    if (!IsHeldHere())
        return;
    InitState(0);
    SendState();
}

bool NetworkGrabManager::IsHeldHere() const {
    return network->Client().IsInRoom() && grabOwner == network->Room().Me().number;
}

std::vector<Ref<NetworkView>> NetworkGrabManager::AllViews() const {
    std::vector<Ref<NetworkView>> views = ownAdditionalPhotonviews;
    views.insert(views.begin(), nref.GetPhotonView());
    // The thing may have no view itself, and a listed one may be gone; callers use what they get
    // without a check.
    std::erase_if(views, [](const Ref<NetworkView>& view) { return !view; });
    return views;
}

void NetworkGrabManager::TakeViews() const {
    const int me = network->Room().Me().number;
    // Asks only for views that aren't this player's yet, so that KeepViews, which runs at a change
    // of owner, doesn't ask again for those it has.
    for (const Ref<NetworkView>& view : AllViews())
        if (view->Owner() != me && !view->SetOwner(me))
            LogError(Path() + " was grabbed, but " + view->Path() +
                     " can't be taken over; make that view free");
}

// Who has lost the thing may still have been the last to ask for one of its views.
void NetworkGrabManager::KeepViews() {
    if (IsHeldHere() && io->IsGrabbed())
        TakeViews();
}

void NetworkGrabManager::FreeIfHeldBy(const RoomPlayer& leaver) {
    // Nothing is published: the peers hear of the leaver themselves, and RecvState reads a stored
    // number of somebody gone as 0.
    if (grabOwner == leaver.number)
        InitState(0);
}

void NetworkGrabManager::ForgetEndedThings() {
    const std::string prefix = PROP_KEY_ID;
    const ValueTable& properties = NetUtils::RoomProperties();
    ValueTable ended;
    // The keys are sorted, so those with the prefix lie together and the loop can end at the first
    // without it.
    for (auto at = properties.lower_bound(prefix); at != properties.end() && at->first.starts_with(prefix);
         ++at) {
        // For "ngm$1001$Lid$" this reads 1001. A key with no number there is left alone.
        const std::optional<int> view = ReadInt(Split(at->first, '$').at(1));
        if (view && !IsFromScene(*view) && !NetworkView::Find(*view))
            ended[at->first] = Value();
    }
    // Collected first and removed in one call, so that the loop doesn't change the table it walks
    // through.
    if (!ended.empty())
        network->Client().SetRoomProperties(ended);
}
