/*
 * Lets an axe hurt things both in the hand and in flight, and keeps it stuck where it lands. In
 * this player's hand, each late frame sweeps the edge and strikes what it cuts. In flight,
 * `FlyInto` is given one step at a time and, at a hit, fixes the axe to the part that it met. From
 * then on the late frame carries it along with that part, until the enemy dies and the axe is
 * called back, or `ComeLoose` frees it.
 */
#include "game/weapons/melee/AxeCollisionsController.h"

#include "engine/objects/Create.h"
#include "engine/physics/Collider.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/weapons/AskPlayer.h"
#include "game/weapons/WeaponLayers.h"
#include "game/weapons/effects/DamageableComponent.h"
#include "game/weapons/effects/StickingPlace.h"
#include "game/weapons/guns/VRGunHandler.h"
#include "game/weapons/melee/ThrowableAxe.h"

void AxeCollisionsController::Describe(ClassOf<AxeCollisionsController>& it) {
    it.Field("headAxe", &AxeCollisionsController::headAxe);
    it.Field("edgeLength", &AxeCollisionsController::edgeLength);
    it.Field("radius", &AxeCollisionsController::radius);
    it.Field("hitEffectPrefab", &AxeCollisionsController::hitEffectPrefab);
}

void AxeCollisionsController::OnCreated() {
    axe = object.Get<ThrowableAxe>();
}

void AxeCollisionsController::OnLateFrame() {
    if (AskPlayer::Owns(axe->item->heldBy))
        return Cut();
    edge.Forget();
    if (enemyToFollow && enemyToFollow->IsDead)
        axe->ReturnAxe();
    else if (stuckIn)
        axe->item->item->transform.SetPlace(stuckIn->transform.PointToWorld(stuckPlace),
                                            stuckIn->transform.Rotation() * stuckTurn);
}

void AxeCollisionsController::Cut() {
    const Vector3 head = headAxe->transform.Position(), half = headAxe->transform.Up() * (edgeLength / 2);
    for (const Edge::Cut& cut : edge.MoveTo(head - half, head + half, radius, *axe->item))
        if (cut.collider)
            Strike(cut.collider->object, cut.point);
}

bool AxeCollisionsController::FlyInto(Vector3 from, Vector3 step) {
    // Whirling, it sweeps far more than its edge.
    constexpr float Whirl = 0.3f;
    // Only the layers and the carrier of the gun's aim are kept; the way is that of this step.
    ShotRay ray = axe->item->Aim();
    ray.origin = from;
    ray.direction = step.Normalized();
    ray.range = step.Length();
    ray.shooter = ZelvorCharacter::Local();
    std::optional<Hit> hit = ray.Cast();
    // The wide sweep finds only what is on the `Alive` layer, and counts only when the thin ray
    // met nothing. `IsStoppedBy` keeps it from catching on the thrower.
    if (const auto grazed =
            physics->SphereCast(from, Whirl, ray.direction, ray.range, LayerBit(WeaponLayers::Alive));
        !hit && grazed && ray.IsStoppedBy(*grazed->collider))
        hit = grazed;
    if (!hit)
        return false;

    const StickingPlace place(*hit->object, hit->point);
    Transform& whole = axe->item->item->transform;
    // The haft stands out toward the thrower; on a bone itself the head would be lost in the body.
    constexpr float StuckPitch = 60, AboveBone = 0.15f;
    const Vector3 wound = place.point + Vector3::Up * (place.part == hit->object ? 0 : AboveBone);
    whole.SetRotation(Quaternion::Look(ray.direction.Flat()) * Quaternion::Euler(StuckPitch, 0, 0));
    // The turn has to come first, since it moves the head. Then the whole axe shifts by the gap
    // between head and wound: a head at height 1.2 and a wound at 1.0 lower it by 0.2.
    whole.SetPosition(whole.Position() + wound - headAxe->transform.Position());
    stuckIn = place.part;
    // Place and turn are kept relative to the part, so the axe follows when that moves.
    stuckPlace = stuckIn->transform.PointToLocal(whole.Position());
    stuckTurn = stuckIn->transform.Rotation().Inverse() * whole.Rotation();
    enemyToFollow = ZelvorActor::Of(hit->object);
    Strike(hit->collider->object, hit->point);
    return true;
}

void AxeCollisionsController::ComeLoose() {
    stuckIn = nullptr;
    enemyToFollow = nullptr;
}

// The effect appears at every strike, but damage needs a victim that is an actor, a local
// character, ownership of the axe and leave to fire.
void AxeCollisionsController::Strike(SceneObject& part, Vector3 point) const {
    constexpr float ForceOfAxeOnUnits = 1000, ForceOfAxe = 100;
    Create(*hitEffectPrefab,
           {.position = point, .rotation = Quaternion::Look(-headAxe->transform.Forward())});
    const Ref<ITakeDamage> receiver = DamageableComponent::ReceiverOn(part);
    const Ref<ZelvorActor> victim = receiver ? receiver->GetDamagedActor() : nullptr;
    const Ref<ZelvorCharacter> me = ZelvorCharacter::Local();
    if (victim && me && IsMine() && AskPlayer::MayFire())
        receiver->TakeDamage(axe->damage, DamageType::Melee,
                             victim->talvecRef ? ForceOfAxeOnUnits : ForceOfAxe, me->Avatar, object);
}
