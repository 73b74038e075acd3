/*
 * Mirrors the drop zone of a Grabbable through a property of the room. A snap or unsnap on this
 * peer goes through FollowObject, which notes the zone and sends it; a state from the room goes
 * through RecvState and ApplyState to MoveTo, which moves the object here.
 */
#include "game/multiplayer/replication/NetworkSnapManager.h"

#include "engine/log/Log.h"
#include "game/interaction/Grabbable.h"
#include "game/interaction/SnapDropZone.h"

void NetworkSnapManager::SendState() {
    SetProperties(
        {{"pid", dropZoneNetRef.parentHandleId}, {"pth", NetUtils::ToValue(dropZoneNetRef.pathFromParent)}});
}

void NetworkSnapManager::ApplyState() {
    if (dropZoneNetRef == NetworkReference::INVALID)
        MoveTo(nullptr);
    else if (!dropZoneNetRef.FindObject())
        LogError("Couldn't find DropZoneNetRef: " + dropZoneNetRef.ToString());
    else if (const Ref<SnapDropZone> zone = dropZoneNetRef.FindComponent<SnapDropZone>())
        MoveTo(zone);
    else
        LogError("The referenced object has no drop zone: " + dropZoneNetRef.ToString());
}

void NetworkSnapManager::RecvState(const ValueTable& content) {
    const auto id = NetUtils::Read<int>(content, "pid");
    // Without an id the present state stays. A missing path is fine, as it means the handle's own
    // object.
    if (!id)
        return;
    InitState(NetworkReference::FromIdAndPath(*id, NetUtils::Read<std::string>(content, "pth")));
    ApplyState();
}

void NetworkSnapManager::OnCreated() {
    NetworkBehaviour::OnCreated();
    io = object.Get<Grabbable>();
    nref = NetworkReference::FromObject(object);
    // Needs nref, so the reference has to be made first.
    propKey = MakeKey(PROP_KEY_ID, nref);
}

void NetworkSnapManager::OnEnabled() {
    io->SnappedToDropZone.Add(*this, &NetworkSnapManager::HandleSnappedToDropZone);
    io->UnsnappedFromDropZone.Add(*this, &NetworkSnapManager::HandleUnsnappedFromDropZone);
    // The object may have changed zones while the handlers were off; this catches up without
    // sending.
    NoteZone();
}

void NetworkSnapManager::OnDisabled() {
    if (!io)
        return;
    io->SnappedToDropZone.Remove(*this, &NetworkSnapManager::HandleSnappedToDropZone);
    io->UnsnappedFromDropZone.Remove(*this, &NetworkSnapManager::HandleUnsnappedFromDropZone);
}

void NetworkSnapManager::FollowObject() {
    if (isApplying)
        return;
    NoteZone();
    SendState();
}

void NetworkSnapManager::NoteZone() {
    dropZone = io->StoredDropZone();
    dropZoneNetRef = dropZone ? NetworkReference::FromObject(dropZone->object) : NetworkReference::INVALID;
}

void NetworkSnapManager::MoveTo(Ref<SnapDropZone> zone) {
    // Asks the object itself, so a state that it already fulfils, such as an echo, does not snap
    // it again.
    dropZone = io->StoredDropZone();
    if (zone == dropZone)
        return;
    // The calls below raise the events that lead to FollowObject, which would send the state back.
    isApplying = true;
    if (dropZone)
        dropZone->ForceUnsnap();
    if (zone)
        zone->ForceSnap(*io);
    isApplying = false;
    dropZone = zone;
}
