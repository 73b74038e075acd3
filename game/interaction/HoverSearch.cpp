/*
 * Finds what a hand would take, in one pass over the shared list of items that keeps the nearest
 * grip so far. An item is tested against the cone for distance grabs first, and otherwise against
 * its own reach and trigger colliders.
 */
#include "game/interaction/HoverSearch.h"

#include "engine/log/Log.h"
#include "engine/network/NetworkView.h"
#include "engine/physics/Collider.h"
#include "game/interaction/AskRig.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/interaction/VRUtils.h"

namespace {

constexpr float FarthestHover = 10;
constexpr float GrabCone = 20;

bool ItemWithinColliderBounds(const VRInteractableItem& item, Vector3 point) {
    for (const Ref<Collider>& collider : item.triggerColliders) {
        if (!collider)
            LogError("Item has an empty collider in trigger colliders list: " + item.object.Name());
        else if (collider->WorldBounds().Contains(point))
            return true;
    }
    return false;
}

/// A hand can't take the second grip of what it holds.
bool IsPartOf(const VRInteractableItem& item, const Ref<VRInteractableItem>& held) {
    // Climbs from the item's parent until it meets the held object or runs out of parents. The
    // held item itself is exempt, so it can still be found.
    Ref<SceneObject> above = held && &item != held.Get() ? item.object.Parent() : nullptr;
    while (above && above != held->item)
        above = above->Parent();
    return bool(above);
}

}  // namespace

HoverCandidate FindHoverCandidate(VRInteractor& hand) {
    const Vector3 point = hand.getControllerAnchorOffset()->transform.Position();
    const Vector3 axis = hand.ForceGrabAxis();
    // At 0 no item with a reach of 0 or more passes the cone test.
    const float coneLength = AskRig::GrabsFromAfar() ? hand.forceGrabDistance : 0;

    HoverCandidate best;
    float nearest = FarthestHover;
    for (const Ref<VRInteractableItem>& item : *VRInteractableItem::items) {
        if (!item || !item->item || !item->CanInteract() || IsPartOf(*item, hand.heldItem))
            continue;
        const Vector3 grip = item->GetWorldHeldPosition(hand);
        const float distance = Distance(point, grip);
        // Equal distances go on, so with grips at 3, 2 and 2 the third item wins.
        if (distance > nearest)
            continue;
        const float reach = item->getInteractionDistance();
        if (item->distanceGrabEnable && reach < coneLength &&
            VRUtils::PositionWithinCone(point, axis, grip, GrabCone, coneLength)) {
            const Ref<NetworkView> view = item->object.GetAbove<NetworkView>();
            // Left before `nearest` changes, so another player's thing or a held one doesn't hide
            // an item farther off.
            if (view && (!view->IsMine() || item->heldBy))
                continue;
            // Without a network view the item still counts, but not as a distance grab.
            best = {item, bool(view)};
            nearest = distance;
        } else if (distance < reach || ItemWithinColliderBounds(*item, point)) {
            best = {item, false};
            nearest = distance;
        }
    }
    return best;
}
