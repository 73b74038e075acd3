/*
 * Turns the place of a lit blade into sparks, harm and parries. Enabled damagers are on the shared
 * list, through which blades find each other in Clash and shots find them in Deflects. In a late
 * frame Clash goes first and the sweep of the edge second; a cut reaches Hurt only on the owner's
 * peer and only while the blade controller isn't resting.
 */
#include "game/weapons/melee/EnergyBladeDamager.h"

#include "engine/maths/Geometry.h"
#include "engine/maths/Numbers.h"
#include "engine/physics/Collider.h"
#include "game/actors/ZelvorActor.h"
#include "game/weapons/AskPlayer.h"
#include "game/weapons/effects/DamageableComponent.h"
#include "game/weapons/guns/VRGunHandler.h"
#include "game/weapons/melee/EnergyBlade.h"

namespace {

constexpr float ForceOnUnits = 1000, ForceOnOthers = 100;
/// Shots are fast and hands are slow, so a blade is wider to them than it looks.
constexpr float ParryLeeway = 0.25f;

}  // namespace

void EnergyBladeDamager::Describe(ClassOf<EnergyBladeDamager>& it) {
    it.Field("bladeController", &EnergyBladeDamager::bladeController);
    it.Field("length", &EnergyBladeDamager::length);
    it.Field("radius", &EnergyBladeDamager::radius);
}

void EnergyBladeDamager::OnEnabled() {
    lit->push_back(*this);
}

void EnergyBladeDamager::OnDisabled() {
    // Empty references are cleared out too, as the loops over the list follow its entries without
    // a check.
    std::erase_if(*lit, [&](const Ref<EnergyBladeDamager>& one) { return !one || one.Get() == this; });
    edge.Forget();
}

void EnergyBladeDamager::OnLateFrame() {
    const VRGunHandler& hilt = *bladeController->item;
    if (!hilt.item->Parent())
        return edge.Forget();
    // Before the cuts, so that a blade that has just met another does no harm in this same frame.
    Clash();
    for (const Edge::Cut& cut : edge.MoveTo(transform.Position(), Tip(), radius, hilt)) {
        if (!cut.collider)
            continue;
        bladeController->HitSomething(cut.point);
        if (AskPlayer::Owns(hilt.heldBy) && AskPlayer::MayFire() && bladeController->CanDamage())
            Hurt(cut);
    }
}

void EnergyBladeDamager::Hurt(const Edge::Cut& cut) {
    EnergyBlade& blade = *bladeController;
    const Ref<ITakeDamage> receiver = DamageableComponent::ReceiverOn(cut.collider->object);
    const Ref<ZelvorActor> victim = receiver ? receiver->GetDamagedActor() : nullptr;
    // Walls and the dead return before Rest, so they don't use up the blade's pause.
    if (!victim || victim->IsDead)
        return;
    // These replace the factor of 1 and aren't added to it: 200 against a structure becomes 200 *
    // 0.05 = 10. A big structure counts as a structure.
    const float factor = victim->actorType == ZelvorActor::ActorType::Structure ? blade.BonusVsStructures
                         : victim->actorSize == ZelvorActor::ActorSize::Big     ? blade.BonusVsBosses
                                                                                : 1;
    blade.Rest();
    receiver->TakeDamage(Truncate(float(blade.baseDamage) * factor), DamageType::Melee,
                         victim->talvecRef ? ForceOnUnits : ForceOnOthers, blade.item->Instigator(), object);
}

void EnergyBladeDamager::Clash() {
    std::optional<Vector3> point;
    for (const Ref<EnergyBladeDamager>& other : *lit)
        if (!point && other->bladeController != bladeController)
            point = Meets(other->transform.Position(), other->Tip(), radius + other->radius);
    // Only the first frame of a contact sparks; the blades must part before they can clash anew.
    if (std::exchange(isClashing, point.has_value()) || !point)
        return;
    bladeController->HitSomething(*point);
    bladeController->Rest();
}

bool EnergyBladeDamager::Deflects(Vector3 from, Vector3 to) {
    for (const Ref<EnergyBladeDamager>& blade : *lit) {
        if (!blade->bladeController->canDeflect)
            continue;
        if (const std::optional<Vector3> point = blade->Meets(from, to, blade->radius + ParryLeeway)) {
            blade->bladeController->HitSomething(*point);
            return true;
        }
    }
    return false;
}

// Tries 13 points from hilt to tip, about 6 cm apart at a length of 0.7, and returns the first
// that is near enough, not the nearest.
std::optional<Vector3> EnergyBladeDamager::Meets(Vector3 from, Vector3 to, float within) const {
    constexpr int Samples = 12;
    for (int i = 0; i <= Samples; ++i) {
        const Vector3 point = Blend(transform.Position(), Tip(), float(i) / Samples);
        if (Distance(point, NearestOnSegment(from, to, point)) < within)
            return point;
    }
    return std::nullopt;
}
