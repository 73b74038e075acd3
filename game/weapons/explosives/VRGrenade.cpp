#include "game/weapons/explosives/VRGrenade.h"

#include "engine/maths/Numbers.h"
#include "engine/network/Streamed.h"
#include "engine/objects/Create.h"
#include "engine/panels/Bar.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/effects/Blast.h"
#include "game/foundation/platform/PlayerGear.h"
#include "game/weapons/AskPlayer.h"
#include "game/weapons/carrying/WeaponNetManager.h"
#include "game/weapons/effects/Casing.h"
#include "game/weapons/effects/DamageableComponent.h"

namespace {

constexpr float SecondsToArm = 1.5f;
/// The ring comes off when the hand that has it is so far from it.
constexpr float RingPull = 0.12f;
constexpr float SecondsOfLooseParts = 5;
/// A throw at a flat screen rises by this share, so that it carries to what is aimed at.
constexpr float GrenadeLoft = 0.2f;

bool HoldsGrips() {
    return playerGear->Uses(&AppSettings::gripType) == AppSettings::GripType::Hold;
}

}  // namespace

void VRGrenade::Describe(ClassOf<VRGrenade>& it) {
    it.Inherits<VRInteractableItem>();
    it.Inherits<Charge>();
    it.Field("ring", &VRGrenade::ring);
    it.Field("lever", &VRGrenade::lever);
    it.Field("fuseIndicator", &VRGrenade::fuseIndicator);
    it.Field("liveLook", &VRGrenade::liveLook);
    it.Field("radialBar", &VRGrenade::radialBar);
    it.Field("armingSound", &VRGrenade::armingSound);
    it.Field("screenThrowSpeed", &VRGrenade::screenThrowSpeed);
    it.Remote("RingOffNetworked", &VRGrenade::RingOffNetworked, From::Owner);
    it.Remote("ExplodeNetworked", &VRGrenade::ExplodeNetworked, From::Owner);
}

bool VRGrenade::IsHeldOnScreen() const {
    return AskPlayer::PlaysOnScreen() && AskPlayer::Owns(heldBy);
}

// ---- In the hand

bool VRGrenade::Pickup(Ref<VRInteractor> hand) {
    if (!VRInteractableItem::Pickup(hand))
        return false;
    launchedBy = ZelvorCharacter::Local();
    pickedUpAt = Game::Current()->clock.Now();
    // Whoever steers the whole body by keys can't keep it clear of walls.
    if (IsHeldOnScreen())
        DisableObjectColliders(object, true);
    return true;
}

void VRGrenade::Drop(bool addControllerVelocity, Ref<VRInteractor> hand) {
    StopArming();
    if (ring && ring->heldBy)
        ring->heldBy->Drop();
    if (ringDetached && isArmed && !object.IsDying())
        ArmGrenade();
    VRInteractableItem::Drop(addControllerVelocity, hand);
}

void VRGrenade::PICKUP_DROPReleased(Ref<VRInteractor> hand) {
    constexpr double Tap = 0.35;
    if (HoldsGrips() || Game::Current()->clock.Now() > pickedUpAt + Tap)
        VRInteractableItem::PICKUP_DROPReleased(hand);
}

void VRGrenade::ACTION(Ref<VRInteractor> hand) {
    if (ringDetached && heldBy == hand)
        ArmGrenade();
    else
        VRInteractableItem::ACTION(hand);
}

void VRGrenade::ACTIONReleased(Ref<VRInteractor> hand) {
    if (!IsHeldOnScreen()) {
        // Who has taken it with a tap lets go of nothing else, and throws it once it is live.
        if (ringDetached || HoldsGrips())
            VRInteractableItem::ACTIONReleased(hand);
        return;
    }
    // Who clicks as if it were a ball expects it to fly, too.
    isLetGo = secondsArming > 0;
    if (ringDetached)
        ThrowAhead(*hand);
}

void VRGrenade::ThrowAhead(VRInteractor& hand) {
    const Transform& eyes = AskPlayer::Eyes()->transform;
    hand.Drop();
    selfBody()->SetVelocity((eyes.Forward() + Vector3::Up * GrenadeLoft) * screenThrowSpeed);
    selfBody()->SetTurnVelocity(eyes.Right() * 6);
}

void VRGrenade::OnFrame() {
    if (!ring || ringDetached || !heldBy)
        return;
    if (AskPlayer::MayFire() && (heldBy->vrInput->TriggerPressed() || isLetGo))
        FollowTrigger();
    else
        StopArming();
    if (ring->heldBy && AskPlayer::MayFire())
        FollowRing();
}

void VRGrenade::FollowTrigger() {
    if (secondsArming == 0)
        PlaySound(armingSound);
    secondsArming += FrameTime();
    fuseIndicator->SetActive(true);
    // However the grenade is turned in the hand.
    Transform& dial = fuseIndicator->transform;
    if (const Ref<SceneObject> eyes = AskPlayer::Eyes())
        dial.SetRotation(Quaternion::Look(dial.Position() - eyes->transform.Position()));
    radialBar->SetValue(Clamp01(secondsArming / SecondsToArm));
    if (secondsArming < SecondsToArm)
        return;
    const bool isToFly = isLetGo;
    RingPulled();
    if (isToFly)
        ThrowAhead(*heldBy);
}

void VRGrenade::StopArming() {
    isLetGo = false;
    if (std::exchange(secondsArming, 0) == 0)
        return;
    fuseIndicator->SetActive(false);
    StopCurrentSound();
}

void VRGrenade::FollowRing() {
    if (Distance(ring->heldBy->getControllerAnchorOffset()->transform.Position(),
                 ring->transform.Position()) > RingPull)
        RingPulled();
}

void VRGrenade::RingPulled() {
    if (ringDetached)
        return;
    StopArming();
    if (heldBy)
        heldBy->TriggerHapticPulse(60);
    RingOffNetworked();
    if (IsMine())
        Call(To::Others, &VRGrenade::RingOffNetworked);
}

void VRGrenade::RingOffNetworked() {
    if (std::exchange(ringDetached, true) || !ring)
        return;
    object.Get<WeaponNetManager>()->shouldFloat = false;
    ThrowOff(*ring->object.Child(0), transform.Right());
    ring->object.SetActive(false);
    liveLook->SetActive(true);
    PlaySound(forceGrabSound);
}

void VRGrenade::ArmGrenade() {
    if (!std::exchange(leverEjected, true) && lever)
        ThrowOff(*lever, transform.Up() - transform.Forward());
}

void VRGrenade::ThrowOff(SceneObject& part, Vector3 push) const {
    const Ref<SceneObject> loose =
        Create(part, {.position = part.transform.Position(), .rotation = part.transform.Rotation()});
    loose->Add<Casing>()->Launch(push + (heldBy ? heldBy->Velocity() : Vector3::Zero));
    loose->DestroyAfter(SecondsOfLooseParts);
    part.SetActive(false);
}

// ---- Its end

void VRGrenade::Explode() {
    if (!isArmed || !IsMine())
        return;
    if (!launchedBy)
        launchedBy = ZelvorCharacter::Local();
    Burst(transform.Position());
    object.Destroy();
}

void VRGrenade::Burst(Vector3 place) {
    Call(To::All, &VRGrenade::ExplodeNetworked, place);
    struct Victim {
        Ref<ZelvorActor> actor;
        /// To the nearest of its parts: wings and tail may be metres from the body.
        float distance;
    };
    std::vector<Victim> victims;
    for (const Ref<Collider>& collider : physics->InSphere(place, blastRadius)) {
        const Ref<ZelvorActor> actor = ZelvorActor::Of(collider->object);
        if (!actor)
            continue;
        const bool isPart =
            actor->actorType != ZelvorActor::ActorType::Player && collider->object.Get<DamageableComponent>();
        const float distance =
            Distance(isPart ? collider->transform.Position() : Blast::BodyOf(*actor), place);
        if (const auto known = std::ranges::find(victims, actor, &Victim::actor); known != victims.end())
            known->distance = std::min(known->distance, distance);
        else
            victims.push_back({actor, distance});
    }
    for (const auto& [actor, distance] : victims)
        if (const int amount = Truncate(damage * Clamp01(1 - distance / blastRadius)); actor && amount > 0)
            actor->TakeDamage(amount, DamageType::Explosive, force,
                              launchedBy ? launchedBy->Avatar : Ref<SceneObject>(object), object);
}

bool VRGrenade::Vanish(Vector3 place) {
    if (!IsPlausible(place) || !std::exchange(isArmed, false))
        return false;
    ShowExplosion(place);
    if (heldBy)
        heldBy->Drop();
    if (!IsMine())
        object.SetActive(false);
    return true;
}
