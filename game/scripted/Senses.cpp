/*
 * Answers questions about the running game from its shared state: the player's rig, the input, the
 * physics and the list of living actors. Nothing is cached, so an answer holds only for the moment
 * of the call. What concerns sight starts at the camera that View picks, and sizes and middles
 * come from the one box that BodyOf finds. Pointing and GripOf need a rig, because HandOf
 * dereferences it unchecked; the other methods that use the rig have a fallback without one.
 */
#include "game/scripted/Senses.h"

#include <algorithm>
#include <stdexcept>

#include "engine/input/Input.h"
#include "engine/objects/Find.h"
#include "engine/panels/Text.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/scenery/Camera.h"
#include "game/actors/LivingActors.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/command_ui/multitool/VRRemoteInteractor.h"
#include "game/command_ui/pointer/VRPointer.h"
#include "game/interaction/VRInteractor.h"
#include "game/match/modes/BasesMode.h"
#include "game/player/PersonalInventoryController.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/weapons/force/GravityGunController.h"
#include "game/weapons/guns/VRGunHandler.h"
#include "game/weapons/melee/ThrowableAxe.h"

namespace {

/// Some things are held like a gun, but whoever holds them can shoot nobody.
Ref<VRGunHandler> GunOf(const Ref<VRInteractableItem>& item) {
    // The multitool, a throwable axe and whatever sits at or below a GravityGunController are
    // ruled out before the gun handler is asked for, so callers get null for them as they do for
    // an empty hand.
    const bool shoots = item && !VRRemoteInteractor::Of(item) && !item->object.Get<ThrowableAxe>() &&
                        !item->object.GetAbove<GravityGunController>();
    return shoots ? item->object.Get<VRGunHandler>() : nullptr;
}

// The first collider that is on stands for the whole object, even if others are larger. Without
// one the box shrinks to the object's position, so its middle is that position and its girth is 0.
Bounds BodyOf(const SceneObject& object) {
    for (const Ref<Collider>& collider : object.GetAllBelow<Collider>())
        if (collider->IsOn())
            return collider->WorldBounds();
    return {object.transform.Position(), object.transform.Position()};
}

Ref<VRInteractor> HandOf(Side side) {
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    return side == Side::Left ? rig.LeftHand : rig.RightHand;
}

}  // namespace

// The headset's cameras count only while the headset is showing, otherwise those of the window. If
// several are on, the first in the list wins.
Ref<Camera> Senses::View() {
    const std::vector<Ref<Camera>> cameras =
        Camera::AllFor(input->headset.isShowing ? Camera::Output::Headset : Camera::Output::Window);
    if (cameras.empty())
        throw std::runtime_error("No camera is on, so the player sees nothing.");
    return cameras.front();
}

const Transform& Senses::Eyes() {
    return View()->transform;
}

// Takes the place on the ground from the head and the height from the rig: eyes at 2,1.7,5 on a
// rig at height 0.5 give 2,0.5,5. Without a rig the answer is the eye position itself, at eye
// height.
Vector3 Senses::Feet() {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    if (!rig)
        return Eyes().Position();
    return rig->centerEyeAnchor->transform.Position().Flat() + Vector3::Up * rig->transform.Position().y;
}

Quaternion Senses::Facing() {
    // The right-hand axis stays level when the player looks straight up or down, where a flattened
    // forward axis would shrink to nothing. Its cross product with up is level too, so the result
    // has no pitch or roll.
    return Quaternion::Look(Cross(Eyes().Right(), Vector3::Up));
}

const Transform& Senses::Floor() {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    return (rig ? rig->trackingSpaceRoot : View()->object.Parent())->transform;
}

// The start and direction come from the tip of a multitool, the barrel of a gun, a panel pointer
// or the bare hand. Only Toward::World looks at the held item. A hand without a usable panel
// pointer falls back to its own transform.
Senses::Beam Senses::Pointing(Side side, Toward toward) {
    const Ref<VRInteractor> hand = HandOf(side);
    Ref<SceneObject> tip = hand->object;
    if (toward == Toward::Panel) {
        if (const Ref<VRPointer> pointer = hand->object.Get<VRPointer>();
            pointer && pointer->pointerTransform)
            tip = pointer->pointerTransform;
    } else if (toward == Toward::Ground) {
        // From the hand itself, whatever it holds.
    } else if (const Ref<VRRemoteInteractor> multitool = VRRemoteInteractor::Of(hand->heldItem)) {
        tip = multitool->pointerTransform;
    } else if (const Ref<VRGunHandler> gun = GunOf(hand->heldItem)) {
        // A gun gives its own muzzle and barrel direction, which need not match the forward axis
        // of any transform, so it returns early.
        return {gun->Muzzle(), gun->Barrel()};
    }
    return {tip->transform.Position(), tip->transform.Forward()};
}

Side Senses::MainSide() {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    // Right is also the answer when there is no rig.
    return rig && rig->MainHand() == rig->LeftHand ? Side::Left : Side::Right;
}

Vector3 Senses::GripOf(Side side) {
    VRInteractor& hand = *HandOf(side);
    // This is an offset in world axes, not in those of the hand, so it is out of date once the
    // hand turns.
    return hand.getControllerAnchorOffset()->transform.Position() - hand.transform.Position();
}

Ref<VRGunHandler> Senses::HeldGun() {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    return rig ? GunOf(rig->MainHand()->heldItem) : nullptr;
}

// Goes by the inventory and applies the same test as HeldGun, so multitools and axes carried there
// are left out. The list is empty without a rig or an inventory.
std::vector<Ref<VRGunHandler>> Senses::OwnGuns() {
    std::vector<Ref<VRGunHandler>> guns;
    if (const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
        rig && rig->inventoryController)
        for (const Ref<VRInteractableItem>& item : rig->inventoryController->GetInventoryItems())
            if (const Ref<VRGunHandler> gun = GunOf(item))
                guns.push_back(gun);
    return guns;
}

Vector3 Senses::MiddleOf(const SceneObject& object) {
    return BodyOf(object).Centre();
}

float Senses::GirthOf(const SceneObject& object) {
    // Half the diagonal of the box seen from above: a footprint of 6 by 8 has a diagonal of 10 and
    // gives 5. Height plays no part.
    return BodyOf(object).Size().Flat().Length() / 2;
}

bool Senses::Sees(const SceneObject& object) {
    const Vector3 eyes = Eyes().Position(), way = MiddleOf(object) - eyes;
    // The ray ends at the middle of the object, so things behind it can't block. Only the two
    // named layers count, and triggers let the ray through.
    const std::optional<Hit> hit =
        physics->Ray(eyes, way, way.Length(), LayersNamed({"Default", "Ground"}), Triggers::Skip);
    // A hit on a part of the object still counts as seeing it, as long as the object is the root
    // of that part.
    return !hit || hit->object->Root().Get() == &object;
}

std::vector<Ref<SceneObject>> Senses::Enemies() {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    // Without a character the player counts as team 0, so actors of team 0 are then left out.
    const int team = rig && rig->myCharacter ? rig->myCharacter->teamId : 0;
    // Where gates change hands by a button, nobody shoots them down.
    const bool sparesGates{MatchMode::Played<BasesMode>()};
    std::vector<Ref<SceneObject>> enemies;
    // Actors without a team and rewards are no enemies, whatever team the player is on.
    for (const Ref<ZelvorActor>& actor : livingActors->All())
        if (!(sparesGates && actor->actorNameId == ZelvorActor::ActorNameId::WarpGate) &&
            actor->teamId != ZelvorActor::NoTeam && actor->teamId != team &&
            actor->actorType != ZelvorActor::ActorType::Reward)
            enemies.push_back(actor->object);
    return enemies;
}

bool Senses::IsDead(const SceneObject& object) {
    const Ref<ZelvorActor> actor = object.Get<ZelvorActor>();
    // An object without an actor is not dead, so this can be asked of anything.
    return actor && actor->IsDead;
}

bool Senses::Reads(const std::string& words) {
    return std::ranges::any_of(FindAll<Text>(), [&](const Ref<Text>& text) {
        return text->IsOn() && text->Get().find(words) != std::string::npos;
    });
}
