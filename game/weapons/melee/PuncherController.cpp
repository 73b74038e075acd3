/*
 * Keeps a fist's collider at an empty hand and switches it off when the hand is full or missing,
 * on a flat screen, or where weapons aren't allowed.
 */
#include "game/weapons/melee/PuncherController.h"

#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/foundation/PlaceRules.h"
#include "game/interaction/VRInteractor.h"
#include "game/weapons/AskPlayer.h"
#include "game/weapons/WeaponLayers.h"

void PuncherController::Describe(ClassOf<PuncherController>& it) {
    it.Field("rightHand", &PuncherController::rightHand);
    it.Field("puncherCollider", &PuncherController::puncherCollider);
}

void PuncherController::OnCreated() {
    // Or a hand would knock away the weapon that it reaches for, or has just thrown.
    physics->IgnoreLayers(puncherCollider->object.layer, WeaponLayers::Weapons);
}

void PuncherController::OnFrame() {
    const Ref<VRInteractor> hand = AskPlayer::Hand(!rightHand);
    const bool isBare =
        hand && !hand->heldItem && !AskPlayer::PlaysOnScreen() && PlaceRules::Here().allowsWeapons;
    if (isBare) {
        transform.SetPosition(hand->transform.Position());
        // An open hand makes it a trigger, which pushes nothing; a clenched one makes it solid.
        if (const bool isOpen = !hand->vrInput->GripPressed(); isOpen != puncherCollider->IsTrigger())
            puncherCollider->SetTrigger(isOpen);
    }
    // Only the collider's object is switched, so this component goes on looking for a bare hand.
    puncherCollider->object.SetActive(isBare);
}
