/*
 * Holds what is common to things that a hand can take: their registration, their answer to
 * actions, hover effects, the pose of the visible hand, and sounds. The actions only decide what
 * should happen; taking and dropping go through `TryPickup` and `Drop` of the hand. Creation draws
 * the UID and notes where the anchors rest, enabling enters the item in `items`, and the first
 * frame runs `Init`, before which no hover starts. Disabling takes the item out of the list and
 * out of the hands that hold it.
 */
#include "game/interaction/VRInteractableItem.h"

#include <algorithm>
#include <unordered_map>

#include "engine/log/Log.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/sound/SoundSource.h"
#include "game/foundation/platform/PlayerGear.h"
#include "game/foundation/utilities/Dice.h"
#include "game/interaction/AskRig.h"
#include "game/interaction/items/VRItemCollider.h"

namespace {

PerGame<int> nextItemId{1000};

/// Those that have been given, with their items, some of which are gone.
PerGame<std::unordered_map<std::string, Ref<VRInteractableItem>>> itemsByUID;
PerGame<std::size_t> mostBeforeTidying{1000};

std::string DrawItemUID(VRInteractableItem& item) {
    // Entries of items that are gone are cleared only when the map outgrows the limit, which then
    // rises to twice what is left if that is more: 1001 entries with 900 living make it 1800, with
    // 300 it stays 1000. So the sweep doesn't run for each new item.
    if (itemsByUID->size() > *mostBeforeTidying) {
        std::erase_if(*itemsByUID, [](const auto& entry) { return !entry.second; });
        *mostBeforeTidying = std::max(*mostBeforeTidying, 2 * itemsByUID->size());
    }
    // At least twice as many numbers as entries, so a free one turns up after few draws.
    const int numbers = std::max(10000, 2 * int(itemsByUID->size()));
    while (true) {
        const std::string id = item.itemId + "_" + std::to_string(dice->Int(0, numbers));
        // `[]` makes an empty entry for a new id, and one whose item is gone is empty as well, so
        // both can be claimed; a living owner means another draw.
        if (Ref<VRInteractableItem>& owner = (*itemsByUID)[id]; !owner) {
            owner = item;
            return id;
        }
    }
}

}  // namespace

void VRInteractableItem::Describe(ClassOf<VRInteractableItem>& it) {
    it.Inherits<HoldSettings>();
    it.Inherits<HoverLook>();
    it.Field("item", &VRInteractableItem::item);
    it.Field("itemId", &VRInteractableItem::itemId);
    it.Field("canBeHeld", &VRInteractableItem::canBeHeld);
    it.Field("interactionDisabled", &VRInteractableItem::interactionDisabled);
    it.Field("parents", &VRInteractableItem::parents);
    it.Field("triggerColliders", &VRInteractableItem::triggerColliders);
    it.Field("leftHandIKAnchor", &VRInteractableItem::leftHandIKAnchor);
    it.Field("rightHandIKAnchor", &VRInteractableItem::rightHandIKAnchor);
    it.Field("leftHandIKPoseName", &VRInteractableItem::leftHandIKPoseName);
    it.Field("rightHandIkPoseName", &VRInteractableItem::rightHandIkPoseName);
    it.Field("enterHover", &VRInteractableItem::enterHover);
    it.Field("exitHover", &VRInteractableItem::exitHover);
    it.Field("pickupSound", &VRInteractableItem::pickupSound);
    it.Field("dropSound", &VRInteractableItem::dropSound);
    it.Field("forceGrabSound", &VRInteractableItem::forceGrabSound);
    it.Field("audioSource", &VRInteractableItem::audioSource);
    it.Event("pickupEvent", &VRInteractableItem::pickupEvent);
    it.Event("dropEvent", &VRInteractableItem::dropEvent);
    it.Event("enableHoverEvent", &VRInteractableItem::enableHoverEvent);
    it.Event("disableHoverEvent", &VRInteractableItem::disableHoverEvent);
    // Actions arrive by these names, so they must match the action strings, with "Released" behind
    // for letting go.
    it.Method("PICKUP_DROP", &VRInteractableItem::PICKUP_DROP);
    it.Method("PICKUP_DROPReleased", &VRInteractableItem::PICKUP_DROPReleased);
    it.Method("PICKUP", &VRInteractableItem::PICKUP);
    it.Method("PICKUPReleased", &VRInteractableItem::PICKUPReleased);
    it.Method("DROP", &VRInteractableItem::DROP);
    it.Method("DROPReleased", &VRInteractableItem::DROPReleased);
    it.Method("ACTION", &VRInteractableItem::ACTION);
    it.Method("ACTIONReleased", &VRInteractableItem::ACTIONReleased);
    it.Method("Reset", &VRInteractableItem::Reset);
}

// ---- Life

void VRInteractableItem::OnCreated() {
    // An item without `itemId` gets its number only in `Init`, so its UID doesn't contain that
    // number.
    itemUID = DrawItemUID(*this);
    originalInteractionDistance = interactionDistance;
    // Not in `Init`: an item may be handed over before its first frame.
    if (leftHandIKAnchor)
        leftAnchorRest = {leftHandIKAnchor->transform.LocalPosition(),
                          leftHandIKAnchor->transform.LocalRotation()};
    if (rightHandIKAnchor)
        rightAnchorRest = {rightHandIKAnchor->transform.LocalPosition(),
                           rightHandIKAnchor->transform.LocalRotation()};
}

void VRInteractableItem::OnEnabled() {
    items->push_back(*this);
}

void VRInteractableItem::Init() {
    // With the Steam store a `followForce` of 0.85 becomes 0.95, while 0.9 and more stay as they
    // are.
    if (AppSettings::instance && AppSettings::instance->currentStore == AppSettings::Store::Steam &&
        followForce < 0.9f)
        followForce += 0.1f;
    // Without `item` the rest is skipped and `hasInitialized` stays false, so `EnableHover` does
    // nothing.
    if (!item)
        return LogError(Path() + ": Item object not set for Interactable Item");
    if (itemId.empty())
        itemId = std::to_string((*nextItemId)++);
    CheckColliders();
    for (const Ref<Drawn>& drawn : hovers)
        if (!drawn)
            LogError(object.Name() + " has a missing renderer. Check the Hover section of the editor");
    hasInitialized = true;
}

void VRInteractableItem::CheckColliders() const {
    if (!selfBody())
        return;
    for (const Ref<Collider>& collider : GetCollidersOf(*item, false, false, true))
        if (!collider->object.Get<VRItemCollider>() && !collider->object.Get<VRInteractableItem>())
            LogWarning(
                collider->object.Path() +
                ": Non trigger collider without VRItemCollider script. if the item is going crazy when "
                "you pick it up, this is why. Remove this collider or add a VRItemCollider script and "
                "reference the interactable item or set is trigger to true.");
}

void VRInteractableItem::OnDisabled() {
    std::erase_if(*items, [&](const Ref<VRInteractableItem>& one) { return !one || one.Get() == this; });
    // It leaves the hand, but stays where it is: no throw, no sound.
    const bool couldBeHeld = std::exchange(canBeHeld, false);
    // Runs over a copy, since letting go can change `springs`.
    for (const Spring& spring : std::vector(springs))
        if (spring.hand)
            spring.hand->Drop();
    // Checked after the springs, whose hands may have let go already, and only for a hand that
    // still holds this very item.
    if (heldBy && heldBy->heldItem.Get() == this)
        heldBy->Drop();
    canBeHeld = couldBeHeld;
}

void VRInteractableItem::Reset() {
    // Cleared first, because `UnFreezeItem` leaves out the colliders of parts that can't be used.
    interactionDisabled = false;
    if (item)
        UnFreezeItem(*item);
}

Ref<RigidBody> VRInteractableItem::selfBody() const {
    const Ref<RigidBody> body = item ? item->Get<RigidBody>() : nullptr;
    return body && body->IsEnabled() ? body : nullptr;
}

bool VRInteractableItem::CanInteract() const {
    // A spring leaves room for the other hand.
    const bool isTaken = heldBy && getHoldType() != HoldType::SPRING_JOINT;
    return !isTaken && !interactionDisabled && (parents.empty() || IsParentItemHeld());
}

bool VRInteractableItem::IsParentItemHeld() const {
    // False for an empty list, which is why `CanInteract` asks for that case first. Parents that
    // are gone are passed over.
    return std::ranges::any_of(parents, [](const auto& parent) { return parent && parent->heldBy; });
}

// ---- Actions

void VRInteractableItem::PICKUP_DROP(Ref<VRInteractor> hand) {
    // While climbing, a pressed grip belongs to the climb and must neither take nor drop anything.
    if (AskRig::IsClimbing() && hand->vrInput->GripPressed())
        return;
    if (!hand->heldItem) {
        // Whether or not this takes something, the method ends here, so the same press can't drop
        // what it has just taken.
        hand->TryPickup();
        return;
    }
    // A weapon needs no place to be put down, but a burden does.
    const bool isPermanent = playerGear->Uses(&AppSettings::gripType) == AppSettings::GripType::Permanent &&
                             AskRig::IsWeapon(*hand->heldItem);
    if (StaysInHand() || isPermanent)
        return AskRig::DrawInstead(*hand);
    // Without the toggle a second press does nothing here, and `PICKUP_DROPReleased` lets go.
    if (getToggleToPickup())
        hand->Drop();
}

void VRInteractableItem::PICKUP_DROPReleased(Ref<VRInteractor> hand) {
    if (!hand->heldItem || getToggleToPickup() || StaysInHand())
        return;
    const VRInput& buttons = *hand->vrInput;
    // Several buttons may keep hold: with trigger on ACTION and grip on PICKUP_DROP both down,
    // letting go of one leaves the item in the hand until the other is up too. For a hand in
    // `botMode` without a forwarder `ActionPressed` is true throughout, so no release drops
    // anything.
    if (!buttons.ActionPressed("PICKUP") && !buttons.ActionPressed("ACTION") &&
        !buttons.ActionPressed("PICKUP_DROP"))
        hand->Drop();
}

void VRInteractableItem::PICKUP(Ref<VRInteractor> hand) {
    if (!hand->heldItem)
        hand->TryPickup();
}

void VRInteractableItem::ACTION(Ref<VRInteractor> hand) {
    if (!hand->heldItem && (playerGear->Uses(&AppSettings::TriggerCanGrabItems) || triggerAlwaysGrabs))
        PICKUP_DROP(hand);
}

// ---- Looks and sounds

void VRInteractableItem::EnableHover(Ref<VRInteractor>) {
    if (activeHover || interactionDisabled || !hasInitialized)
        return;
    // Set before the sound and the event, so a listener that calls back in finds the hover already
    // on.
    activeHover = true;
    PlaySound(enterHover);
    enableHoverEvent.Raise();
    ShowHover(true);
}

void VRInteractableItem::DisableHover(Ref<VRInteractor>) {
    if (!activeHover || interactionDisabled)
        return;
    activeHover = false;
    PlaySound(exitHover);
    disableHoverEvent.Raise();
    ShowHover(false);
}

void VRInteractableItem::CheckIK(bool pickingUp, Ref<VRInteractor> hand) {
    if (!hand || !hand->ikTarget)
        return;
    const bool isLeft = hand->IsLeftHand();
    const std::string& pose = isLeft ? leftHandIKPoseName : rightHandIkPoseName;
    if (!pickingUp) {
        hand->SetIKTarget(nullptr);
        if (!pose.empty())
            hand->GetVRRigRoot()->Broadcast("ClearPose", isLeft);
        return;
    }
    if (const Ref<SceneObject> anchor = isLeft ? leftHandIKAnchor : rightHandIKAnchor) {
        // Starts from the pose noted in `OnCreated`, not from the present one, or the delta would
        // add up with each pickup. Angles are added one by one: rest (0, 90, 0) and delta (10, 0,
        // 0) give (10, 90, 0).
        const Place& rest = isLeft ? leftAnchorRest : rightAnchorRest;
        const AskRig::HandDelta delta = AskRig::DeltaOf(itemId, isLeft);
        anchor->transform.SetLocalPosition(rest.position + delta.position);
        anchor->transform.SetLocalRotation(Quaternion::Euler(rest.rotation.ToEuler() + delta.rotation));
        hand->SetIKTarget(anchor);
    }
    if (!pose.empty())
        hand->GetVRRigRoot()->Broadcast(isLeft ? "ApplyPoseLeftHand" : "ApplyPoseRightHand", pose);
}

void VRInteractableItem::PlaySound(const Sound& clip) {
    if (clip.IsNone() || !object.IsActive())
        return;
    // Made once with these settings; a source that was set beforehand keeps its own.
    if (!audioSource) {
        audioSource = object.Add<SoundSource>();
        audioSource->spatial = 1;
        audioSource->fadesEvenly = true;
        audioSource->group = "Weapons";
    }
    audioSource->Play(clip);
}

void VRInteractableItem::StopCurrentSound() {
    if (audioSource)
        audioSource->Stop();
}
