/*
 * Keeps the player's rig in place on a moving seat, yet free to move within it. Seat prepares the
 * player and calls Lift, which notes the rig's place relative to the holder. Each Carry first
 * takes in what the rig did by itself since the last one, then sets it by the holder's new place.
 * SetDown ends this and finds a spot for the feet.
 */
#include "game/vehicles/RigCarrier.h"

#include "game/foundation/settings/AppSettings.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/interaction/haptics/KeltarsBhapticsPlayer.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/avatar/LocomotionAvatarController.h"
#include "game/player/flat/FPSController.h"
#include "game/player/movement/RigTravel.h"

void RigCarrier::Lift(const Transform& by) {
    const Transform& rig = ZelvorPlayerController::instance->transform;
    holder = by.object;
    holderRotation = by.Rotation();
    rigRotation = rig.Rotation();
    rigPosition = rig.Position();
    offset = by.DirectionToLocal(rig.Position() - by.Position());
    turn = holderRotation.Inverse() * rigRotation;
}

void RigCarrier::Seat(const Transform& seat) {
    ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    // The rig has to stand at the seat before Lift, which records its place as it is then.
    RigTravel::StandFacing(rig, seat.Position(), seat.Rotation());
    Lift(seat);
    if (const Ref<FPSController> flat = *FPSController::active)
        flat->LookAhead();

    rig.CloseContextualUI(false);
    // Remembered before it is put away, so that SetDown can hand it back.
    weapon = rig.MainHand()->heldItem;
    rig.PutAwayHeldItem();
    rig.SecondaryHand()->Drop();
    if (const Ref<KeltarsBhapticsPlayer> vest = KeltarsBhapticsPlayer::Worn())
        vest->PlayEffect(KeltarsBhapticsPlayer::Effect::VehicleStart);
}

void RigCarrier::Carry() {
    if (!holder)
        return;
    Transform& rig = ZelvorPlayerController::instance->transform;
    // Only then, or rounding would add up over a long ride.
    if (rig.Rotation() != rigRotation)
        turn = (holderRotation.Inverse() * rig.Rotation()).Normalized();
    // The rig moved in a world where the holder still had its old rotation, so that one turns the
    // step into the holder's space. It must not be renewed before this.
    if (rig.Position() != rigPosition)
        offset += holderRotation.Inverse() * (rig.Position() - rigPosition);
    holderRotation = holder->transform.Rotation();
    rig.SetPlace(holder->transform.Position() + holderRotation * offset, holderRotation * turn);
    // Read back from the rig, so that the next comparison finds a difference only if something
    // else moved it.
    rigRotation = rig.Rotation();
    rigPosition = rig.Position();
}

void RigCarrier::SetDown(Vector3 exit, bool sentOff) {
    // Clearing the holder first makes a second call do nothing.
    const Ref<SceneObject> seat = std::exchange(holder, nullptr);
    if (!seat)
        return;
    constexpr float StillAboard = 1;
    ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    const bool isFlat = AppSettings::instance->FPSMode;
    // A player at a screen who is still within 1 of the seat is moved to the exit; one who has
    // already got farther keeps the spot, unless sent off.
    const bool staysBehind =
        isFlat && Distance(RigTravel::Feet(rig), seat->transform.Position()) < StillAboard;
    const Vector3 feet = staysBehind || sentOff ? exit : RigTravel::Feet(rig);
    rig.transform.SetRotation(Quaternion::Euler(0, rig.transform.Rotation().ToEuler().y, 0));
    // Setting the rig upright can shift the feet, so they are measured again after the turn.
    rig.transform.SetPosition(rig.transform.Position() + feet - RigTravel::Feet(rig));
    rig.LocalAvatar->Get<LocomotionAvatarController>()->TeleportCompleted();
    if (const Ref<VRInteractableItem> former = std::exchange(weapon, nullptr); isFlat && !rig.IsDead())
        rig.SelectInventoryItem(former);
}
