// What the rig does when it has been teleported, turned, launched or landed, and when it boards a vehicle.

#include <algorithm>
#include <cmath>

#include "engine/maths/Numbers.h"
#include "engine/paths/Agent.h"
#include "engine/physics/Physics.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/interaction/VRInteractor.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/avatar/LocomotionAvatarController.h"
#include "game/player/movement/JetPack.h"
#include "game/player/movement/VRSmooth.h"

namespace {

/// In flight, held weapons would catch on whatever the player brushes past.
void LetWeaponsPass(bool pass) {
    constexpr int DefaultLayer = 0, WeaponsLayer = 11;
    physics->IgnoreLayers(DefaultLayer, WeaponsLayer, pass);
}

/// From wherever it is: the editor has a height of its own.
void Lift(SceneObject& floor, float height) {
    floor.transform.SetLocalPosition(floor.transform.LocalPosition() + Vector3::Up * height);
}

}  // namespace

void ZelvorPlayerController::OnTeleportCompleted() {
    // There, nothing is left of a step that was taken before.
    FeelStep(-stepLeft);
    if (myCharacter)
        myCharacter->TeleportCompleted();
    teleportCompleted.Raise();
    if (myCharacter && isOnVehicle)
        GetOnVehicle(myCharacter->id);
    else if (myCharacter)
        GetOffVehicle(myCharacter->id);
    if (const Ref<JetPack> jetPack = object.Get<JetPack>())
        jetPack->ForceLand();
    failedLanding = false;
}

void ZelvorPlayerController::OnSnapTurnCompleted() {
    if (climbingEnabled)
        return;
    LocalAvatar->Get<LocomotionAvatarController>()->TeleportCompleted();
    if (myCharacter && !IsDead())
        myCharacter->TeleportCompleted();
}

void ZelvorPlayerController::Jump() {
    if (myCharacter && isOnVehicle)
        GetOffVehicle(myCharacter->id);
    failedLanding = false;
    if (std::exchange(isJumping, true))
        return;
    LetWeaponsPass(true);
    backupJumpPosition = transform.Position();
    if (myCharacter)
        myCharacter->Jump();
}

void ZelvorPlayerController::Land() {
    LetWeaponsPass(false);
    isJumping = false;
    if (myCharacter)
        myCharacter->Land();
    if (const Ref<Agent> agent = object.Get<Agent>())
        agent->Warp(transform.Position() - GetPlayerDeltaPosition());
}

void ZelvorPlayerController::FeelStep(float rise) {
    constexpr float HighestStep = 1, Seconds = 0.15f;
    if (rise == 0)
        return;
    const float before = std::exchange(stepLeft, std::clamp(stepLeft + rise, -HighestStep, HighestStep));
    stepSpeed = std::abs(stepLeft) / Seconds;
    Lift(*trackingSpaceRoot, before - stepLeft);
}

void ZelvorPlayerController::FollowStep() {
    if (!IsOnStep())
        return;
    // Also while the match is paused, or the view would stay too low or high for so long.
    const float seconds = Game::Current()->clock.RealFrameTime();
    const float before = std::exchange(stepLeft, MoveToward(stepLeft, 0, stepSpeed * seconds));
    Lift(*trackingSpaceRoot, before - stepLeft);
}

void ZelvorPlayerController::OnDestroyed() {
    if (isJumping)
        LetWeaponsPass(false);
}

// The vehicle is told by messages, whatever kind it is.
void ZelvorPlayerController::GetOnVehicle(int playerId) {
    LetSticksMove(false);
    LocalAvatar->Get<LocomotionAvatarController>()->ResetAvatar();
    if (!currentVehicle)
        GetOffVehicle(playerId);
    else if (myCharacter && !myCharacter->isInVehicle)
        currentVehicle->Send("RideVehicle", playerId);
}

void ZelvorPlayerController::GetOffVehicle(int playerId) {
    translationEnabled = true;
    const Ref<SceneObject> vehicle = std::exchange(currentVehicle, nullptr);
    // Also from one that is gone by now.
    if (!std::exchange(isOnVehicle, false) && !vehicle)
        return;
    LetSticksMove(true);
    if (vehicle)
        vehicle->Send("GetOffVehicle", playerId);
}

void ZelvorPlayerController::LetSticksMove(bool may) const {
    for (const Ref<VRInteractor>& hand : {LeftHand, RightHand})
        hand->object.Get<VRSmooth>()->SetEnabled(may);
}
