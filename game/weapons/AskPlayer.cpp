/*
 * Stands between the weapons and the local player's singletons: questions are answered from the
 * rig and AppSettings, orders are passed on to a hand, the inventory or the HUD. Nothing is
 * remembered here between calls; whatever needs a singleton looks it up anew and tests it first,
 * so a rig may come or go between two calls. TakeBack() and Holster() both ask the inventory for a
 * slot by itemUID, which tells the loadout from what was found.
 */
#include "game/weapons/AskPlayer.h"

#include <algorithm>

#include "engine/objects/Find.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/command_ui/hud/PlayerHUDController.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/player/PersonalInventoryController.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/VRSmooth.h"
#include "game/weapons/carrying/ItemSlot.h"

namespace AskPlayer {

bool Owns(Ref<VRInteractor> hand) {
    // Inactive parents count too, so a hand stays the player's own while its rig is switched off.
    return hand && hand->object.GetAbove<ZelvorPlayerController>(Inactive::Include);
}

Ref<VRInteractor> Hand(bool isLeft) {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    if (!rig)
        return nullptr;
    return isLeft ? rig->LeftHand : rig->RightHand;
}

Ref<VRInteractor> BeckoningHand() {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    if (!rig)
        return nullptr;
    // The && binds closer than the ?:, so a held item rules a hand out by its grip alone, never by
    // the pad.
    for (const Ref<VRInteractor>& hand : {rig->MainHand(), rig->SecondaryHand()})
        if (PlaysOnScreen() ? hand->vrInput->PadPressed() : hand->vrInput->GripPressed() && !hand->heldItem)
            return hand;
    return nullptr;
}

Ref<SceneObject> Eyes() {
    return ZelvorPlayerController::instance ? ZelvorPlayerController::instance->centerEyeAnchor : nullptr;
}

bool MayFire() {
    // A scale of 0 is a pause, and nothing fires in it.
    return ZelvorPlayerController::instance && ZelvorPlayerController::instance->fireWeaponsEnabled &&
           Game::Current()->clock.scale > 0;
}

bool IsJumping() {
    return ZelvorPlayerController::instance && ZelvorPlayerController::instance->isJumping;
}

bool PlaysOnScreen() {
    return AppSettings::instance && AppSettings::instance->FPSMode;
}

bool WearsWeapons() {
    return AppSettings::instance && AppSettings::instance->GetShowInventoryWeapons() && !PlaysOnScreen();
}

bool HasResearched(int tech) {
    return AppSettings::instance && std::ranges::count(AppSettings::instance->unlockedTech, tech) > 0;
}

bool WouldNotice(Vector3 place, float metres) {
    const Ref<SceneObject> eyes = Eyes();
    if (!eyes)
        return false;
    const Vector3 way = place - eyes->transform.Position();
    // 45 degrees to either side: 10 m ahead and 9 m aside is 42 degrees and noticed, 11 m aside is
    // 48 and not.
    return way.Length() < metres && Angle(way, eyes->transform.Forward()) < 45;
}

Ref<ZelvorCharacter> CharacterOf(int player) {
    // Bots are passed over even where their ownerId matches.
    for (const Ref<ZelvorCharacter>& character : FindAll<ZelvorCharacter>(Inactive::Include))
        if (!character->isBot && character->ownerId == player)
            return character;
    return nullptr;
}

void HandOver(VRInteractableItem& item, VRInteractor& hand) {
    // TryPickup() takes no argument, so the hand has to hover over the item first. The grab
    // permission is lent for this one call and then put back as it was.
    hand.Hover(item);
    const bool couldAlwaysGrab = std::exchange(hand.alwaysCanGrab, true);
    hand.TryPickup();
    hand.alwaysCanGrab = couldAlwaysGrab;
}

void TakeBack(VRInteractableItem& weapon) {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    if (!rig || !rig->inventoryController)
        return;
    // The old slot lets go before the weapon is stored anew.
    if (const Ref<ItemSlot> slot = rig->inventoryController->GetWeaponItemSlot(weapon.itemUID))
        slot->RemoveItemFromSlot();
    rig->inventoryController->TryStoreItem(weapon);
}

void Holster(VRInteractableItem& found, ItemSlot& slot) {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    if (rig && rig->inventoryController && !rig->inventoryController->GetWeaponItemSlot(found.itemUID))
        PersonalInventoryController::Store(found, slot);
}

void Lunge(Vector3 direction) {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    if (rig && !rig->isJumping && !rig->isOnVehicle && rig->movementEnabled)
        rig->SecondaryHand()->object.Get<VRSmooth>()->BladeMove(direction);
}

void ShowPowerUp(const std::string& text) {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    if (rig && rig->HUD)
        rig->HUD->ShowGotPowerUp(text);
}

}  // namespace AskPlayer
