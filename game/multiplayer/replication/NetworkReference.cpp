/*
 * Turns an object into a handle id and a path, and back again. FromObject picks one handle and
 * derives both halves from it, so they belong together; FindObject looks the handle up by its id
 * and walks the path down from there. The sign of the id decides whether views or attachments are
 * searched.
 */
#include "game/multiplayer/replication/NetworkReference.h"

#include <limits>

#include "engine/network/NetworkView.h"
#include "game/multiplayer/replication/NetworkAttachment.h"
#include "game/multiplayer/replication/PhotonViewLink.h"

NetworkReference NetworkReference::FromObject(Ref<SceneObject> object) {
    if (!object)
        return INVALID;
    const Ref<Component> handle = GetNetworkHandle(*object);
    return {GetNetworkHandleId(handle), GetNetworkHandlePath(*object, handle)};
}

NetworkReference NetworkReference::FromTransform(const Transform* transform) {
    return transform ? FromObject(transform->object) : INVALID;
}

NetworkReference NetworkReference::FromIdAndPath(int parentHandleId, NetUtils::Path pathFromParent) {
    return {parentHandleId, std::move(pathFromParent)};
}

Ref<SceneObject> NetworkReference::FindObject() const {
    // Only id 0 leads to a search from the top of the scene; an unknown handle gives none, even if
    // its path would exist there.
    if (parentHandleId == 0)
        return NetUtils::Find(nullptr, pathFromParent);
    const Ref<Component> handle = FindNetworkReferenceParent(parentHandleId);
    return handle ? NetUtils::Find(handle->object, pathFromParent) : nullptr;
}

Ref<NetworkView> NetworkReference::GetPhotonView() const {
    return IsPhotonView() ? NetworkView::Find(parentHandleId) : nullptr;
}

Ref<NetworkAttachment> NetworkReference::GetNetworkAttachment() const {
    // The lowest int, which a peer may send, has no positive counterpart.
    if (!IsNetworkAttachment() || parentHandleId == std::numeric_limits<int>::min())
        return {};
    return NetworkAttachment::Find(-parentHandleId);
}

std::string NetworkReference::ToString() const {
    if (parentHandleId == 0)
        return pathFromParent.value_or("INVALID");
    const Ref<Component> handle = FindNetworkReferenceParent(parentHandleId);
    return pathFromParent.value_or("") + "@" + std::to_string(parentHandleId) + "[" +
           (handle ? handle->Path() : "") + "]";
}

Ref<Component> NetworkReference::FindNetworkReferenceParent(int parentHandleId) {
    // Made without a path, since only the sign of the id matters for the choice.
    const NetworkReference reference{parentHandleId};
    if (reference.IsPhotonView())
        return reference.GetPhotonView();
    return reference.GetNetworkAttachment();
}

Ref<Component> NetworkReference::GetNetworkHandle(const SceneObject& object) {
    // An attachment wins even over a nearer view: a box with its own view on a rack with
    // attachment 7 becomes -7 and "Box". Inactive ones count, so hiding an object does not change
    // its reference.
    if (const auto attachment = object.GetAbove<NetworkAttachment>(Inactive::Include))
        return attachment;
    if (const auto view = object.GetAbove<NetworkView>(Inactive::Include))
        return view;
    return object.GetAbove<PhotonViewLink>(Inactive::Include);
}

int NetworkReference::GetNetworkHandleId(Ref<Component> handle) {
    if (!handle)
        return 0;
    if (const auto attachment = Cast<NetworkAttachment>(*handle))
        return -attachment->id;
    const auto link = Cast<PhotonViewLink>(*handle);
    // A link lends the id of its view. Without one the id is 0, which together with the missing
    // path equals INVALID.
    const Ref<NetworkView> view = link ? link->linkedView : Cast<NetworkView>(*handle);
    return view ? view->id : 0;
}

NetUtils::Path NetworkReference::GetNetworkHandlePath(SceneObject& object, Ref<Component> handle) {
    if (!handle)
        return NetUtils::GetPath(object);
    // Whatever lies below a link stands for the linked view's own object, so the way down from the
    // link is dropped.
    if (Cast<PhotonViewLink>(*handle))
        return std::nullopt;
    return NetUtils::RelPath(object, handle->object);
}
