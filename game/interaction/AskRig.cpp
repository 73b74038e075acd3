/*
 * Answers questions about the player's rig and passes requests on to it. Some functions start from
 * `ZelvorPlayerController::instance`, others climb to the rig from the object they are given. Each
 * of these checks what it found before using it, so without a rig it returns false, null, an empty
 * list or a default value, or does nothing. No state is kept here, so an answer holds only for the
 * moment of the call.
 */
#include "game/interaction/AskRig.h"

#include <algorithm>

#include "engine/physics/Collider.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/command_ui/pointer/VRPointer.h"
#include "game/interaction/HoverSearch.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/player/PersonalInventoryController.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/avatar/AvatarModel.h"
#include "game/weapons/carrying/WeaponNetManager.h"

namespace AskRig {

bool IsClimbing() {
    return ZelvorPlayerController::instance && ZelvorPlayerController::instance->climbingEnabled;
}

bool IsJumping() {
    return ZelvorPlayerController::instance && ZelvorPlayerController::instance->isJumping;
}

bool GrabsFromAfar() {
    return ZelvorPlayerController::instance && ZelvorPlayerController::instance->distanceGrabEnabled;
}

// Counts inactive objects too, so a part that is switched off still finds its rig.
Ref<SceneObject> Above(const SceneObject& part) {
    const Ref<ZelvorPlayerController> rig = part.GetAbove<ZelvorPlayerController>(Inactive::Include);
    return rig ? Ref<SceneObject>(rig->object) : nullptr;
}

std::vector<Vector3> HandPlaces() {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    // A missing character doesn't empty the list; only climbing mode, a dead character or a
    // missing rig does.
    if (!rig || rig->climbingEnabled || (rig->myCharacter && rig->myCharacter->IsDead))
        return {};
    return {rig->leftHandAnchor->transform.Position(), rig->rightHandAnchor->transform.Position()};
}

std::vector<Ref<Collider>> BodyColliders() {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    if (!rig)
        return {};
    std::vector<Ref<Collider>> colliders = rig->object.GetAll<Collider>();
    if (rig->myCharacter)
        for (const Ref<Collider>& part : rig->myCharacter->object.GetAllBelow<Collider>(Inactive::Include))
            colliders.push_back(part);
    // Runs after both lists are joined, so it removes the triggers of the rig and of the character
    // alike.
    std::erase_if(colliders, [](const Ref<Collider>& collider) { return collider->IsTrigger(); });
    return colliders;
}

HandDelta DeltaOf(const std::string& itemId, bool leftHand) {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    const Ref<AvatarModel> model =
        rig && rig->LocalAvatar ? rig->LocalAvatar->GetBelow<AvatarModel>() : nullptr;
    // Also reached when there is a rig but no avatar, or an avatar without a model below it.
    if (!model)
        return {};
    const auto& delta = leftHand ? model->GetLeftHandDelta(itemId) : model->GetRightHandDelta(itemId);
    return {delta.deltaLocalPosition, delta.deltaLocalRotation};
}

void OpenWeaponSelector(const SceneObject& part) {
    if (const Ref<ZelvorPlayerController> rig = part.GetAbove<ZelvorPlayerController>())
        rig->LeftThumbClicked();
}

void TellRightPointer(const std::string& action) {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    if (const Ref<VRPointer> pointer = rig ? rig->rightHandAnchor->Get<VRPointer>() : nullptr)
        pointer->InputReceived(action);
}

bool IsWeapon(const VRInteractableItem& item) {
    return item.item && item.item->Get<WeaponNetManager>();
}

void DrawInstead(VRInteractor& hand) {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    const HoverCandidate found = FindHoverCandidate(hand);
    // Only an item that is in near reach and already in the inventory is exchanged. One found by
    // the distance grab is left alone.
    if (!rig || !rig->inventoryController || !found.item || found.isDistanceGrab ||
        std::ranges::count(rig->inventoryController->GetInventoryItems(), found.item) == 0)
        return;
    // For the main hand the controller does the whole exchange, so nothing below runs.
    if (rig->MainHand().Get() == &hand) {
        // Who draws a weapon wants to aim it.
        if (rig->contextualUIOpen)
            rig->CloseContextualUI(false);
        return rig->SelectInventoryItem(found.item);
    }
    // Remembered before the hand drops it, because it is stored only at the end, when the hand has
    // already taken the new weapon.
    const Ref<VRInteractableItem> old = hand.heldItem;
    // The other hand gives up a second grip first, while this hand still has hold of its own item.
    if (const Ref<VRInteractor> other = hand.GetOtherController();
        other && other->heldItem && other->heldItem->IsSecondGrip())
        other->Drop();
    hand.Drop();
    hand.Hover(found.item);
    hand.TryPickup();
    rig->inventoryController->TryStoreItem(old);
}

// Finds the rig from the hand and not from the instance, and stays silent when the item is no
// weapon or the rig has no character.
void TellWeaponTaken(VRInteractableItem& item, VRInteractor& hand) {
    const Ref<WeaponNetManager> weapon = item.item ? item.item->Get<WeaponNetManager>() : nullptr;
    const Ref<ZelvorPlayerController> rig = hand.object.GetAbove<ZelvorPlayerController>();
    if (weapon && rig && rig->myCharacter)
        weapon->SetWeaponStored(false, hand);
}

}  // namespace AskRig
