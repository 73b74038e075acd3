/*
 * Hands a unit back and forth between its own mind and a pilot. SetMechAsRideable opens the seats;
 * from then on each change of driver runs FollowPilot, which swaps cockpit, animators and collider
 * depth and then calls Possess or Release for mind and path agent. Separately, OnFrame holds an
 * empty unit still while its owner seems about to board, with secondsToWait as the time left and
 * isStanding as the last state told to the agent.
 */
#include "game/vehicles/RideableMechController.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/network/NetworkTransform.h"
#include "engine/paths/Agent.h"
#include "engine/physics/BoxCollider.h"
#include "game/actors/AskLessons.h"
#include "game/actors/orders/ControllableActor.h"
#include "game/actors/turrets/TurretEffectsController.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/ArcTeleporter.h"
#include "game/player/movement/RigTravel.h"
#include "game/units/TalvecAIBehaviors.h"
#include "game/units/TalvecAISystem.h"
#include "game/units/UnitGait.h"
#include "game/vehicles/VehicleSeats.h"
#include "game/vehicles/guns/WeaponStation.h"

void RideableMechController::Describe(ClassOf<RideableMechController>& it) {
    it.Field("mechCollider", &RideableMechController::mechCollider);
    it.Field("rideableMech", &RideableMechController::rideableMech);
    it.Field("anim", &RideableMechController::anim);
    it.Field("rideableScale", &RideableMechController::rideableScale);
    it.Method("SetMechAsRideable", &RideableMechController::SetMechAsRideable);
}

void RideableMechController::OnCreated() {
    thisTalvec = object.Get<TalvecAISystem>();
    seats = object.Get<VehicleSeats>();
    seats->DriverChanged.Add(*this, &RideableMechController::FollowPilot);
    // Any order ends the wait for the buyer, so the unit sets off at once.
    object.Get<ControllableActor>()->Ordered.Add(*this, [this] { secondsToWait = 0; });
    object.Get<WeaponStation>()->turretController->Fired.Add(*this, &RideableMechController::Rock);
}

void RideableMechController::SetMechAsRideable() {
    seats->SetRideable(true);
    transform.SetLocalScale(Vector3::One * rideableScale);
    thisTalvec->WalkSpeed = 5;
    thisTalvec->RunSpeed = 10;
    constexpr float AboveHead = 6, WaitsForBuyer = 20;
    // A unit that is already on the move carries on; one at rest waits up to 20 seconds for its
    // owner.
    secondsToWait = object.Get<ControllableActor>()->ismoving ? 0 : WaitsForBuyer;
    if (IsMine())
        AskLessons::NoteVehicle(object, AboveHead);
}

// Runs when a driver gets on and also when the seat falls empty, so each switch here has to be set
// both ways.
void RideableMechController::FollowPilot() {
    constexpr float PilotedDepth = 6.7f, UsualDepth = 3.24f;
    const bool isPiloted = bool(seats->Driver());
    // Units are streamed without their heading, which a pilot chooses freely.
    object.Get<NetworkTransform>()->SetEnabled(isPiloted);
    rideableMech->SetActive(isPiloted);
    // The two animators take turns: one belongs to the unit's own mind, the other to the steady
    // gait under a pilot.
    thisTalvec->AIAnimator->SetEnabled(!isPiloted);
    anim->SetEnabled(isPiloted);
    // The collider's size is multiplied by the object's scale, so the depth is divided by it
    // first. At a scale of 2, 6.7 becomes 3.35 here and is 6.7 again in the world.
    if (mechCollider)
        mechCollider->SetSize({mechCollider->Size().x, mechCollider->Size().y,
                               (isPiloted ? PilotedDepth : UsualDepth) / rideableScale});
    if (isPiloted)
        Possess();
    else
        Release();
}

void RideableMechController::Rock() {
    constexpr float ByCannon = 40, ByVulcan = 5;
    const bool isRapid = object.Get<WeaponStation>()->turretController->effectType ==
                         TurretEffectsController::EffectType::Vulcan;
    // Its pilot sees the cabin rock.
    if (!seats->IsDrivenHere())
        object.Get<UnitGait>()->Rock(-transform.Forward(), isRapid ? ByVulcan : ByCannon);
}

void RideableMechController::Possess() {
    thisTalvec->isPosessed = true;
    // The current behaviour and path are dropped first, or the unit would keep following them
    // under its pilot.
    thisTalvec->TalvecBehaviorsComponent->DefaultState();
    Agent& agent = *thisTalvec->m_NavMeshAgent;
    agent.ResetPath();
    // The agent no longer places the object, which is now the pilot's to steer. It stays on only
    // at the driver's peer, and only that peer goes on to play the voice.
    agent.movesObject = agent.turnsObject = false;
    agent.SetEnabled(seats->IsDrivenHere());
    if (!seats->IsDrivenHere())
        return;
    ControllableActor& voice = *object.Get<ControllableActor>();
    voice.PlaySound(voice.selectedAudioClips.empty()
                        ? voice.selectedAudio
                        : voice.selectedAudioClips.at(std::size_t(voice.GetNewIndexSelected())));
}

void RideableMechController::Release() {
    thisTalvec->isPosessed = false;
    // A dead unit gets neither its agent nor a new order back.
    if (thisTalvec->IsDead)
        return;
    Agent& agent = *thisTalvec->m_NavMeshAgent;
    agent.movesObject = agent.turnsObject = true;
    agent.SetEnabled(true);
    // The agent did not move the object during the ride, so it is brought to where the unit stands
    // now before it plans anything.
    agent.Warp(transform.Position());
    thisTalvec->TalvecBehaviorsComponent->DefaultState();
    // Only the owner's peer gives the order.
    if (IsMine())
        object.Get<ControllableActor>()->DefendArea(transform.Position());
}

bool RideableMechController::IsAwaitingPilot() const {
    constexpr float Near = 30, InReach = 60, AlongArc = 40;
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    if (!IsMine() || !seats->rideable || !seats->IsDeserted() || !rig || rig->IsDead() || rig->isOnVehicle)
        return false;
    const Vector3 way = transform.Position() - RigTravel::Feet(*rig);
    const Ref<ArcTeleporter> arc = RigTravel::TeleporterOf(*rig);
    // Pointing holds the unit within 60, if the arc's level direction is less than 40 degrees off.
    // At a distance of 50 that is the only way; at 25 the time left after the purchase is enough.
    const bool isPointedAt = arc && arc->teleportActive() && way.Length() < InReach &&
                             Angle(arc->ArcDirection.Flat(), way.Flat()) < AlongArc;
    return isPointedAt || (secondsToWait > 0 && way.Length() < Near);
}

// It would walk off to a fight under the feet of who wants to get on. It shoots meanwhile.
void RideableMechController::StandForPilot() {
    secondsToWait = std::max(secondsToWait - FrameTime(), 0.0f);
    const bool stands = IsAwaitingPilot();
    // The exchange stores the new state and yields the old one, so the agent is told to stop or
    // resume only when the answer changes.
    if (std::exchange(isStanding, stands) == stands)
        return;
    if (stands)
        thisTalvec->m_NavMeshAgent->Stop();
    else
        thisTalvec->m_NavMeshAgent->Resume();
}

void RideableMechController::OnFrame() {
    // Ice that melts would give it its mind back.
    if (seats->Driver())
        thisTalvec->isPosessed = true;
    StandForPilot();
}
