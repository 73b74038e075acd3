/*
 * Holds the blast that the explosives share. HurtAround deals damage that falls off evenly with
 * the distance from the carrier, and ShowExplosion creates what is seen of it. Neither looks at
 * isArmed, so the caller has to see to it that a charge goes off once.
 */
#include "game/weapons/explosives/Charge.h"

#include "engine/maths/Numbers.h"
#include "engine/objects/Create.h"
#include "game/actors/ZelvorActor.h"
#include "game/actors/effects/Blast.h"
#include "game/weapons/effects/DamageableComponent.h"

void Charge::Describe(ClassOf<Charge>& it) {
    it.Field("activationRadius", &Charge::activationRadius);
    it.Field("blastRadius", &Charge::blastRadius);
    it.Field("damage", &Charge::damage);
    it.Field("force", &Charge::force);
    it.Field("explosionPrefab", &Charge::explosionPrefab);
    it.Field("explosionDecalPrefab", &Charge::explosionDecalPrefab);
}

void Charge::HurtAround(ZelvorActor& carrier, Ref<SceneObject> instigator, Aim aim) const {
    const Vector3 centre = carrier.transform.Position();
    const Blast blast(centre, activationRadius);
    for (const Ref<ZelvorActor>& actor : blast.Reached()) {
        // The carrier isn't hurt by its own charge; BugBomb ends its bug separately.
        if (!actor || actor.Get() == &carrier)
            continue;
        const Vector3 place = aim == Aim::AtFeet ? actor->transform.Position() : Blast::BodyOf(*actor);
        // With the defaults, an actor at 2.5 m gets a share of 0.75 and so 150 damage. The reach
        // comes from activationRadius, so a larger blastRadius makes the damage fall off more
        // slowly but reaches nobody new. It must not be 0.
        const float share = Clamp01(1 - Distance(place, centre) / blastRadius);
        // At the feet the actor itself takes the damage, past any other receiver on its object.
        const Ref<ITakeDamage> receiver =
            aim == Aim::AtFeet ? Ref<ITakeDamage>(actor) : DamageableComponent::ReceiverOn(actor->object);
        // Fractions are cut off, and what comes to less than 1 isn't dealt at all.
        if (const int amount = Truncate(damage * share); amount > 0)
            receiver->TakeDamage(amount, DamageType::Explosive, force, instigator, carrier.object);
    }
}

void Charge::ShowExplosion(Vector3 place) const {
    if (explosionPrefab)
        Create(*explosionPrefab, {.position = place});
    // The search for the ground starts a metre higher, so that a place right on the ground isn't
    // already below it.
    MarkGround(explosionDecalPrefab, place + Vector3::Up, 2);
}
