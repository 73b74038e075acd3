/*
 * Finds the one item or button nearest to the crosshair and lets the grip key take, press, drop or
 * throw accordingly. Each frame first sorts out what the right hand has, then looks for a target,
 * and then lets a single chain of cases choose both the prompt and the action, so that the two
 * agree. Taking goes through the same hover and pickup calls as a tracked hand. A weapon that had
 * to make room waits in `displaced` until the hand is empty again.
 */
#include "game/player/flat/FlatGrip.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/objects/Find.h"
#include "engine/panels/Text.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/command_ui/pointer/VRPointer.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorSelection.h"
#include "game/editor/things/TableMouse.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/interaction/AskRig.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/interaction/buttons/PhysicalControl.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/flat/FPSController.h"
#include "game/player/flat/FlatGunner.h"
#include "game/player/flat/FlatHands.h"
#include "game/vehicles/guns/GunHandles.h"
#include "game/weapons/explosives/VRGrenade.h"
#include "game/weapons/parts/VRAttachment.h"

namespace {

/// So far beside the crosshair, in metres, small things are still met. Large ones are from farther.
constexpr float GripLeeway = 0.2f;
/// No button can be pressed from farther, in metres.
constexpr float FarthestReach = 5;

/// On the editor's table things stand so close that only the one that is pointed at is meant.
bool IsBesideCrosshair(const VRInteractableItem& item) {
    const Ref<EditorActor> thing = item.object.Get<EditorActor>();
    // Without an `EditorActor` on the item, or without a `TableMouse`, nothing is held back.
    return thing && TableMouse::instance && EditorSelection::instance->PointedAt() != thing;
}

}  // namespace

void FlatGrip::Describe(ClassOf<FlatGrip>& it) {
    it.RunsAfter<FlatHands>();
    it.Field("prompt", &FlatGrip::prompt);
    it.Field("promptText", &FlatGrip::promptText);
    it.Field("reach", &FlatGrip::reach);
    it.Field("throwSpeed", &FlatGrip::throwSpeed);
}

void FlatGrip::OnCreated() {
    rig = object.GetAbove<ZelvorPlayerController>();
}

// An empty hand gets the displaced weapon back, and the exchange forgets it in the same step.
// Drawing another weapon cancels the return; the multitool or a carried thing only delays it.
void FlatGrip::OnFrame() {
    VRInteractor& hand = *rig->RightHand;
    // Also what a menu has put aside and given back.
    carried = hand.heldItem && !AskRig::IsWeapon(*hand.heldItem) ? hand.heldItem : nullptr;
    // Also when it was taken from the hand: delivered, or broken.
    if (!hand.heldItem)
        rig->SelectInventoryItem(std::exchange(displaced, nullptr));
    else if (!carried && !rig->HoldsMultitool())
        displaced = nullptr;

    const bool mayGrip = !object.Get<FPSController>()->IsMouseFree() && !rig->IsDead() && !rig->IsPlacing();
    const FlatGunner& gunner = *object.Get<FlatGunner>();
    const bool isAtGun = gunner.HasGripKey();
    // Stays empty at a gun or while the mouse is free, so that the hover below is cleared too.
    const Target seen = mayGrip && !isAtGun ? InSight() : Target();
    hand.Hover(seen.item);
    const bool grips = input->Get("Grip").wentDown;
    if (mayGrip && isAtGun) {
        Prompt(gunner.Prompt());
    } else if (const bool throws = input->Get("Second hand").wentDown;
               mayGrip && carried && (throws || !seen.button)) {
        // With a button in sight the grip key is left to that button, and only the throwing key
        // lets go.
        Prompt("GripLetGo");
        // If both keys go down in the same frame, the thing is put down, not thrown.
        if (grips || throws)
            LetGo(!grips);
    } else if (seen.item) {
        Prompt("GripTake");
        if (grips)
            Take(*seen.item);
    } else if (seen.button) {
        Prompt("GripPress");
        if (grips)
            seen.button->Click();
    } else {
        Prompt("");
    }
}

// Weighs items and buttons against each other by their distance from the line of sight, not from
// the eyes. The closest to the crosshair wins, even if it stands farther off.
FlatGrip::Target FlatGrip::InSight() const {
    const Transform& eyes = rig->centerEyeAnchor->transform;
    const float eyeHeight = object.Get<FPSController>()->eyeHeight;
    // Reach counts along the ground, but the ray starts at eye height. What lies on the floor 5 m
    // away is 5.28 m from eyes at 1.7 m.
    const float length = std::hypot(FarthestReach, eyeHeight);
    // The first hit that is neither the rig nor the carried thing ends the sight, so the order of
    // the hits matters.
    const std::vector<Hit> hits =
        physics->RayAll(eyes.Position(), eyes.Forward(), length, LayersForRays, Triggers::Skip);
    const auto met = std::ranges::find_if(hits, [&](const Hit& hit) {
        return hit.object->Root().Get() != &rig->object && !(carried && hit.object == carried->item);
    });
    // Nobody takes through a panel what lies behind it.
    const float sight =
        std::min(met == hits.end() ? length : met->distance, VRPointer::PanelUnderMouse().value_or(length));

    Target best;
    // Shared by both loops: a button replaces an item only if it is closer to the crosshair, and
    // at the same distance the item stays.
    float nearest = INFINITY;
    const auto offer = [&](SceneObject& thing, const Target& target, float leeway, float within) {
        const bool isMet = met != hits.end() && met->object.Get() == &thing;
        // A large thing counts from where the ray meets it, as its centre may lie far beside the
        // crosshair.
        const Vector3 way = (isMet ? met->point : thing.transform.Position()) - eyes.Position();
        // `ahead` runs along the view and `aside` away from it. With a leeway of 0.2, something
        // 0.15 m aside is accepted, until another at 0.1 m displaces it.
        const float ahead = Dot(way, eyes.Forward()), aside = Cross(way, eyes.Forward()).Length();
        if (ahead <= 0 || ahead > std::min(sight, std::hypot(within, eyeHeight)) + leeway ||
            aside >= std::min(leeway, nearest) || way.Flat().Length() > within)
            return;
        // What anybody wears or holds is not there for the taking.
        if (const Ref<SceneObject> top = thing.Root();
            top.Get() == &rig->object || top->Get<ZelvorCharacter>())
            return;
        best = target;
        nearest = aside;
    };
    // A full hand can still press.
    for (const Ref<VRInteractableItem>& item : *VRInteractableItem::items)
        if (!carried && item && item->item && item->CanInteract() && !item->object.GetAbove<GunHandles>() &&
            !IsBesideCrosshair(*item))
            offer(*item->item, {.item = item}, std::max(GripLeeway, item->interactionDistance), reach);
    // Offered also with a full hand, unlike the items above. Leeway and reach are the button's
    // own.
    for (const Ref<PhysicalControl>& button : FindAll<PhysicalControl>())
        if (button->IsOn())
            offer(button->object, {.button = button}, button->keyLeeway, button->keyReach);
    return best;
}

// The weapon has to be noted before it is put away, as the hand no longer shows it afterwards.
// Anything else in the hand leaves an earlier `displaced` as it is.
void FlatGrip::MakeRoom() {
    if (const Ref<VRInteractableItem> held = rig->RightHand->heldItem; held && AskRig::IsWeapon(*held))
        displaced = held;
    rig->PutAwayHeldItem();
}

void FlatGrip::Take(VRInteractableItem& item) {
    // A part that fits the gun goes straight onto it, and the right hand keeps what it has.
    if (const Ref<VRAttachment> part = item.object.Get<VRAttachment>(); part && Fit(*part))
        return;
    VRInteractor& hand = *rig->RightHand;
    if (item.object.Get<VRGrenade>())
        rig->DrawAgainAfter(item);
    MakeRoom();
    // `FPSVRInputBridge` has switched off the hand's own search, so the item must be named before
    // the pickup is sent.
    hand.Hover(item);
    hand.vrInput->SendMessageToInteractor("PICKUP_DROP");
}

bool FlatGrip::Fit(VRAttachment& part) {
    VRInteractor& hand = *rig->LeftHand;
    const Ref<VRAttachmentReceiver> receiver = part.ReceiverFor(hand);
    // Such a part is left to `Take`, which puts it into the hand like any other item.
    if (!receiver || part.slideAttachment)
        return false;
    // Plays what a left hand would do: empty itself, take the part, bring it to the receiver and
    // let go. The part has to be moved before the last drop, so that it is released in its place.
    hand.Drop();
    hand.Hover(part);
    hand.TryPickup();
    part.item->transform.SetPosition(receiver->transform.Position());
    hand.Drop();
    return true;
}

void FlatGrip::LetGo(bool throws) {
    const Ref<VRInteractableItem> item = carried;
    rig->RightHand->Drop();
    // Comes after the drop, so that this speed is the one that stays. Looking level, a throw
    // leaves at 9 m/s ahead and 1.8 m/s upwards.
    if (const Ref<RigidBody> body = item ? item->selfBody() : nullptr)
        body->SetVelocity(throws
                              ? (rig->centerEyeAnchor->transform.Forward() + Vector3::Up * 0.2f) * throwSpeed
                              : Vector3::Zero);
}

void FlatGrip::Prompt(const std::string& key) {
    // Stores the new key while comparing the old one, so that a call in every frame touches the
    // panel only on a change.
    if (std::exchange(promptKey, key) == key)
        return;
    prompt->SetActive(!key.empty());
    if (!key.empty())
        promptText->SetText(LocalizationManager::GetText(key));
}
