/*
 * Runs the weapon selector from opening to closing. OpenUI empties both hands, notes in emptied
 * what each held, and fills the places with what the inventory has. A place that is grabbed calls
 * Choose, which hands over the weapon and sets off a delayed closing. OnFrame closes on the timer
 * or once the hands are away, and RestoreWeapons then deals with the hands that are still empty.
 */
#include "game/weapons/selector/UIWeaponSelectorController.h"

#include "engine/maths/Numbers.h"
#include "engine/objects/Create.h"
#include "engine/scenery/Model.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/player/PersonalInventoryController.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/weapons/AskPlayer.h"
#include "game/weapons/carrying/ItemSlot.h"
#include "game/weapons/selector/HologramWeaponController.h"
#include "game/weapons/selector/UISlotItemSelectorController.h"

namespace {

/// Metres from its middle at which a hand has left it.
constexpr float SelectorReach = 0.15f;
/// From the eyes to its middle. All of it is in view, and it faces them.
constexpr Vector3 SelectorPlace{0, -0.25f, 0.42f};
constexpr float SelectorTilt = 30;

bool IsBow(Ref<VRInteractableItem> item) {
    return item && item->itemId == "PlasmaBow";
}

}  // namespace

void UIWeaponSelectorController::Describe(ClassOf<UIWeaponSelectorController>& it) {
    it.Field("hologram", &UIWeaponSelectorController::hologram);
    it.Field("secondsToClose", &UIWeaponSelectorController::secondsToClose);
    it.Method("OpenUI", &UIWeaponSelectorController::OpenUI);
    it.Method("CloseUI", &UIWeaponSelectorController::CloseUI);
}

void UIWeaponSelectorController::OpenUI() {
    ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    if (IsOpen() || rig.climbingEnabled || !rig.inventoryController || rig.IsDead())
        return;
    // Comes before ShowWeapons, so that the weapons stored here are already in the inventory when
    // the places are filled.
    emptied = {Empty(*rig.RightHand), Empty(*rig.LeftHand)};
    closeTimer = secondsToClose;
    closingUI = false;
    Place();
    object.SetActive(true);
    ShowWeapons();
    if (SoundManager::instance)
        SoundManager::instance->PlayOpenMenu();
}

UIWeaponSelectorController::Emptied UIWeaponSelectorController::Empty(VRInteractor& hand) const {
    const Ref<VRInteractableItem> held = hand.heldItem;
    hand.Drop();
    // A second grip is part of a gun, so it is only let go, neither stored nor noted for giving
    // back.
    if (!held || held->IsSecondGrip())
        return {hand, nullptr, nullptr};
    // The result isn't needed here: RestoreWeapons looks in the inventory to see whether the item
    // found a place.
    ZelvorPlayerController::instance->inventoryController->TryStoreItem(held);
    const Ref<Model> look = held->item->GetBelow<Model>(Inactive::Include);
    if (!look)
        return {hand, held, nullptr};
    const Ref<SceneObject> ghost = Create(*hologram, {.parent = hand.getControllerAnchorOffset()});
    // The ghost takes the pose in which this hand held the weapon, relative to the controller's
    // anchor.
    ghost->transform.SetLocalPlace(held->GetLocalHeldPosition(hand), held->GetLocalHeldRotation(hand),
                                   Vector3::One);
    ghost->Get<HologramWeaponController>()->menu = object;
    ghost->Get<HologramWeaponController>()->hologram->name = look->name;
    return {hand, held, ghost};
}

void UIWeaponSelectorController::Place() {
    const Transform& eyes = AskPlayer::Eyes()->transform;
    // Only the level part of the gaze counts, so looking up or down doesn't shift the selector:
    // its middle is 0.25 m below the eyes and 0.42 m ahead.
    const Quaternion heading = Quaternion::Look(eyes.Forward().Flat());
    transform.SetPlace(eyes.Position() + heading * SelectorPlace,
                       heading * Quaternion::Euler(SelectorTilt, 0, 0));
}

void UIWeaponSelectorController::ShowWeapons() const {
    const PersonalInventoryController& inventory = *ZelvorPlayerController::instance->inventoryController;
    for (const Ref<UISlotItemSelectorController>& place :
         object.GetAllBelow<UISlotItemSelectorController>()) {
        Ref<VRInteractableItem> weapon = inventory.TryGetItem(place->position);
        // One that was just taken keeps its place.
        if (!weapon && place->weapon && place->weapon->heldBy)
            weapon = place->weapon;
        // An item with the id Multi is shown as an empty place, which also keeps it from being
        // grabbed.
        place->SetWeapon(weapon && weapon->itemId != "Multi" ? weapon : nullptr);
    }
}

void UIWeaponSelectorController::Choose(VRInteractor& hand, Ref<VRInteractableItem> weapon) {
    // The hand still holds the place's own item, and has to be free for the weapon.
    hand.Drop();
    if (!weapon)
        return;
    SelectInventoryItem(hand, *weapon);
    ShowWeapons();
    // For a second the hands may be anywhere without closing it; after that OnFrame closes it as
    // soon as both are away.
    Delay(1, &UIWeaponSelectorController::CloseWhenLeft);
}

void UIWeaponSelectorController::SelectInventoryItem(VRInteractor& hand, VRInteractableItem& weapon) {
    // Only the ghost in the taking hand goes. The other hand keeps its own until the selector
    // closes.
    for (const Emptied& side : emptied)
        if (side.hologram && side.hand.Get() == &hand)
            side.hologram->Destroy();
    // The weapon may already be in a hand, as ShowWeapons keeps held ones on display; it must
    // leave that hand first.
    if (weapon.heldBy)
        weapon.heldBy->Drop();
    // A bow needs the other hand for its string.
    if (const Ref<VRInteractableItem> other = hand.GetOtherController()->heldItem; IsBow(other)) {
        other->heldBy->Drop();
        ZelvorPlayerController::instance->inventoryController->TryStoreItem(other);
    }
    AskPlayer::HandOver(weapon, hand);
}

void UIWeaponSelectorController::OnFrame() {
    closeTimer -= FrameTime();
    // Both hands have to be out: with one at 0.2 m and the other at 0.1 m it stays open until the
    // timer ends.
    const bool isLeftAlone = std::ranges::all_of(emptied, [&](const Emptied& side) {
        return Distance(side.hand->transform.Position(), transform.Position()) > SelectorReach;
    });
    // The timer closes it even with a hand still inside.
    if (closeTimer <= 0 || (closingUI && isLeftAlone))
        FinalCloseUI();
}

// With checkHand this only sets a flag, which OnFrame acts on. Without it the closing is
// immediate, and skipped if the selector isn't open, so the sound and the giving back don't run
// again.
void UIWeaponSelectorController::CloseUI(bool checkHand) {
    if (checkHand)
        CloseWhenLeft();
    else if (IsOpen())
        FinalCloseUI();
}

void UIWeaponSelectorController::FinalCloseUI() {
    // A delay left over from Choose could otherwise set closingUI after a quick reopening and
    // close the selector too early.
    CancelDelays(&UIWeaponSelectorController::CloseWhenLeft);
    object.SetActive(false);
    if (SoundManager::instance)
        SoundManager::instance->PlayCloseMenu();
    RestoreWeapons();
}

void UIWeaponSelectorController::RestoreWeapons() {
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    // The exchange clears the member before any weapon is handed over, so each entry is used once.
    for (const Emptied& side : std::exchange(emptied, {})) {
        if (side.hologram)
            side.hologram->Destroy();
        const Ref<VRInteractableItem> other = side.hand->GetOtherController()->heldItem;
        // A bow in the other hand blocks giving anything back. A bow that is to be given back is
        // blocked by any item in the other hand, but only with the Permanent grip.
        const bool isCrowded =
            IsBow(other) || (other && IsBow(side.weapon) &&
                             AppSettings::instance->gripType == AppSettings::GripType::Permanent);
        // What had no place on the body lies where it was let go.
        const bool isWorn = std::ranges::count(rig.inventoryController->GetInventoryItems(), side.weapon) > 0;
        // Death and climbing are checked again, as either may have begun since the opening. A hand
        // that has taken something keeps that, and its former weapon stays on the body.
        if (isWorn && !side.hand->heldItem && !isCrowded && !rig.IsDead() && !rig.climbingEnabled)
            AskPlayer::HandOver(*side.weapon, *side.hand);
    }
}
