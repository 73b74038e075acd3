// How a `VRInteractableItem` is taken out of the physics, as in a holster, and put back.

#include "engine/physics/RigidBody.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/interaction/items/RigidbodyMarker.h"
#include "game/interaction/items/VRItemCollider.h"

// An item on the object itself comes first. Otherwise a collider part leads to its item, but only
// if it is a trigger; a solid part gives none.
Ref<VRInteractableItem> VRInteractableItem::GetItem(const SceneObject& target) {
    if (const Ref<VRInteractableItem> own = target.Get<VRInteractableItem>())
        return own;
    const Ref<VRItemCollider> part = target.Get<VRItemCollider>();
    return part && part->col() && part->col()->IsTrigger() ? part->item : nullptr;
}

// The body gives way to a marker, from which UnFreezeItem makes a body again.
void VRInteractableItem::FreezeItem(SceneObject& item, bool all, bool triggers, bool nonTriggers) {
    DisableObjectColliders(item, all, triggers, nonTriggers);
    if (const Ref<RigidBody> body = item.Get<RigidBody>())
        RigidbodyMarker::ReplaceRigidbodyWithMarker(*body);
}

void VRInteractableItem::UnFreezeItem(SceneObject& item) {
    for (const Ref<Collider>& collider : item.GetAllBelow<Collider>()) {
        const Ref<VRItemCollider> part = collider->object.Get<VRItemCollider>();
        const Ref<VRInteractableItem> owner = part ? part->item : collider->object.Get<VRInteractableItem>();
        // Colliders without an owner come back on. Those of an item do so only if it has no
        // `parents`, is enabled and allows interaction; the others are left as they are, so that a
        // part attached to something doesn't wake up with it.
        if (!owner || (owner->parents.empty() && owner->IsEnabled() && !owner->interactionDisabled))
            collider->SetEnabled(true);
    }
    const Ref<RigidbodyMarker> marker = item.Get<RigidbodyMarker>();
    // An item that was never frozen has no marker, so its present body is used. With neither,
    // there is nothing to set free.
    if (const Ref<RigidBody> body = marker ? marker->ReplaceMarkerWithRigidbody() : item.Get<RigidBody>())
        body->SetKinematic(false);
}

std::vector<Ref<Collider>> VRInteractableItem::GetCollidersOf(const SceneObject& item, bool all,
                                                              bool triggers, bool nonTriggers) {
    std::vector<Ref<Collider>> colliders = item.GetAllBelow<Collider>();
    // `all` overrules the two flags. Without it, false and true give only the solid colliders, and
    // false twice gives an empty list.
    if (!all)
        std::erase_if(colliders,
                      [&](const auto& one) { return !(one->IsTrigger() ? triggers : nonTriggers); });
    return colliders;
}

void VRInteractableItem::ToggleColliders(const std::vector<Ref<Collider>>& colliders, bool on) {
    // The list may be older than the call, so colliders that are gone are skipped.
    for (const Ref<Collider>& collider : colliders)
        if (collider)
            collider->SetEnabled(on);
}

void VRInteractableItem::DisableObjectColliders(SceneObject& item, bool all, bool triggers,
                                                bool nonTriggers) {
    ToggleColliders(GetCollidersOf(item, all, triggers, nonTriggers), false);
}

// Unlike UnFreezeItem this asks no owner, and it also turns on colliders that were off before
// DisableObjectColliders.
void VRInteractableItem::EnableObjectColliders(SceneObject& item, bool all, bool triggers, bool nonTriggers) {
    ToggleColliders(GetCollidersOf(item, all, triggers, nonTriggers), true);
}
