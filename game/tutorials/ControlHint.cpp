#include "game/tutorials/ControlHint.h"

#include "engine/panels/Text.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/travel/LoadingCompositorManager.h"
#include "game/interaction/VRInteractor.h"
#include "game/player/PersonalInventoryController.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/flat/FlatKeys.h"
#include "game/tutorials/ControllerButtonsController.h"
#include "game/tutorials/Lessons.h"
#include "game/weapons/guns/VRGunHandler.h"

namespace {

using Controls::Deed;

/// None for the multitool, though it is built like one.
Ref<VRGunHandler> AsGun(const Ref<VRInteractableItem>& item) {
    return item && item->itemId != "Multi" ? item->object.Get<VRGunHandler>() : nullptr;
}

/// The main hand, unless only the other one holds a gun.
const VRInteractor& ShootingHand() {
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    const VRInteractor &main = *rig.MainHand(), &other = *rig.SecondaryHand();
    return !main.heldItem && AsGun(other.heldItem) ? other : main;
}

bool HoldsEmptyGun() {
    const Ref<VRGunHandler> gun = AsGun(ShootingHand().heldItem);
    return gun && gun->BulletsLeft() <= 0;
}

/// It would ask for what has just been done, and a second press undoes; or for a shot of an empty gun.
bool IsPointless(Deed deed) {
    const bool isMenuOpen = ZelvorPlayerController::instance->contextualUIOpen;
    return (deed == Deed::HandMenu && isMenuOpen) || (deed == Deed::Fire && !isMenuOpen && HoldsEmptyGun());
}

/// Of the places on the body where a gun hangs: at an empty one a key does nothing.
std::string KeysOfGuns() {
    std::string keys;
    for (const auto& [key, place] : FlatKeys::weaponKeys)
        if (AsGun(ZelvorPlayerController::instance->inventoryController->TryGetItem(place)))
            keys += (keys.empty() ? "" : " ") + std::string(1, key);
    return keys;
}

/// The eye is behind it, near the line along which it shoots.
bool IsBehindSights(const Transform& eyes, const VRInteractor& hand) {
    constexpr float AlongGaze = 14, BesideSights = 0.13f;
    const Ref<VRGunHandler> gun = AsGun(hand.heldItem);
    if (!gun)
        return false;
    const Vector3 barrel = gun->Barrel(), back = eyes.Position() - gun->Muzzle();
    const float beside = (back - barrel * Dot(back, barrel)).Length();
    return Angle(eyes.Forward(), barrel) < AlongGaze && beside < BesideSights;
}

}  // namespace

bool ControlHint::IsPlayerAiming() {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    if (!rig || AppSettings::instance->FPSMode)
        return false;
    const Transform& eyes = rig->centerEyeAnchor->transform;
    return IsBehindSights(eyes, *rig->LeftHand) || IsBehindSights(eyes, *rig->RightHand);
}

void ControlHint::Describe(ClassOf<ControlHint>& it) {
    it.Field("strip", &ControlHint::strip);
    it.Field("left", &ControlHint::left);
    it.Field("right", &ControlHint::right);
    it.Field("others", &ControlHint::others);
    it.Field("boarding", &ControlHint::boarding);
    // They follow hands that have come to their places.
    it.RunsAfter<ZelvorPlayerController>();
}

void ControlHint::Show(Deed deed, const std::string& text, Deed onScreen) {
    if (instance)
        instance->usual = {deed, onScreen == Deed::None ? deed : onScreen, text};
}

void ControlHint::Hide() {
    Show(Deed::None, "");
}

void ControlHint::ShowUrgent(Deed deed, const std::string& text) {
    if (instance)
        instance->urgent = {deed, deed, text};
}

Deed ControlHint::Shown() {
    return instance ? instance->DeedNow() : Deed::None;
}

Deed ControlHint::DeedNow() const {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    const Ref<LoadingCompositorManager> loading = LoadingCompositorManager::instance;
    const Deed wanted = AppSettings::instance->FPSMode ? Now().screenDeed : Now().deed;
    const bool canLook = rig && rig->myCharacter && !rig->IsDead() && !(loading && loading->IsVisible());
    return canLook && !IsPointless(wanted) ? wanted : Deed::None;
}

void ControlHint::OnLateFrame() {
    const Deed now = DeedNow();
    Controls::Control control = now == Deed::None ? Controls::Control() : Controls::For(now);
    // Panels are pressed with the hand that has none.
    if (now == Deed::Fire && Now().text != "GripPress")
        control.hand = ShootingHand().vrInput->controllerHand;
    // Who is led through lessons needs no list of all that there is.
    for (const Ref<SceneObject>& other : others)
        if (other)
            other->SetActive(!control && !Lessons::instance);
    if (boarding && control)
        boarding->SetActive(false);
    ShowKey(control);
    // What hangs on the body is taken with either hand.
    LightButton(control, now == Deed::Grip);
}

void ControlHint::ShowKey(const Controls::Control& control) const {
    const bool isShown = control.part == Controls::Control::Part::Key;
    strip->SetActive(isShown);
    if (!isShown)
        return;
    Text& key = *strip->FindChild("Key")->Get<Text>();
    key.SetIcon(control.icon);
    const std::string guns = DeedNow() == Deed::Weapons ? KeysOfGuns() : "";
    key.SetText(guns.empty() ? control.name : guns);
    strip->FindChild("Job")->Get<Text>()->SetText(LocalizationManager::GetText(Now().text));
}

void ControlHint::LightButton(const Controls::Control& control, bool onBoth) const {
    const bool isOnController = control && control.part != Controls::Control::Part::Key && !IsPlayerAiming();
    for (const auto& [model, side] : {std::pair{left, Side::Left}, {right, Side::Right}}) {
        const bool isMeant = isOnController && (onBoth || control.hand == side);
        model->object.SetActive(isMeant);
        if (!isMeant)
            continue;
        const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
        model->Hold(side == Side::Left ? *rig.LeftHand : *rig.RightHand);
        model->HighlightButton(control.part);
        // With both lit, one label is enough.
        const bool isLabelled = control.hand == side;
        // Two buttons lie side by side, and each has its letter.
        const std::string letter = control.name.empty() ? "" : control.name + ": ";
        model->SetInfoText(isLabelled ? letter + LocalizationManager::GetText(Now().text) : "", control.icon);
    }
}
