/*
 * Blows a ship up once. Explode runs on the owner: it sends ExplodeVehicleNetworked, which shows
 * the blast on all peers and sets hasExploded, then deals the damage itself, to the actors around
 * first and to the ship last.
 */
#include "game/vehicles/ships/ShipExplosionDetection.h"

#include "engine/maths/Numbers.h"
#include "engine/objects/Create.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/effects/Blast.h"
#include "game/units/Targets.h"

void ShipExplosionDetection::Describe(ClassOf<ShipExplosionDetection>& it) {
    it.Field("activationRadius", &ShipExplosionDetection::activationRadius);
    it.Field("blastRadius", &ShipExplosionDetection::blastRadius);
    it.Field("damage", &ShipExplosionDetection::damage);
    it.Field("force", &ShipExplosionDetection::force);
    it.Field("explosionPrefab", &ShipExplosionDetection::explosionPrefab);
    it.Field("explosionDecalPrefab", &ShipExplosionDetection::explosionDecalPrefab);
    it.Remote("ExplodeVehicleNetworked", &ShipExplosionDetection::ExplodeVehicleNetworked, From::Owner);
}

void ShipExplosionDetection::Explode() {
    constexpr int Wrecking = 5000;
    if (hasExploded || !IsMine())
        return;
    Call(To::All, &ShipExplosionDetection::ExplodeVehicleNetworked);
    ZelvorActor& ship = *object.Get<ZelvorActor>();
    const Ref<ZelvorCharacter> creator = ship.GetZelvorCharacterOwner();
    // A copy: the list would not outlive the blast.
    for (const Ref<ZelvorActor>& actor :
         std::vector(Blast(transform.Position(), activationRadius).Reached())) {
        // The ship is left out because it takes its own, far greater damage after the loop.
        if (!actor || actor.Get() == &ship)
            continue;
        const float distance = Distance(Blast::BodyOf(*actor), transform.Position());
        // With damage 50 and blastRadius 10, a body 2.5 away takes 50 * 0.75 = 37.5, cut to 37.
        // From 10 on the clamp keeps it at 0, not below.
        const int amount = Truncate(damage * Clamp01(1 - distance / blastRadius));
        // The kill counts for the ship's owner, or for the ship itself if it has none.
        ArmourOf(*actor).TakeDamage(amount, DamageType::Explosive, force, creator ? creator->object : object,
                                    object);
    }
    ship.TakeDamage(Wrecking, DamageType::Explosive, force, object, object);
}

void ShipExplosionDetection::ExplodeVehicleNetworked() {
    constexpr float Reach = 4;
    if (std::exchange(hasExploded, true))
        return;
    Create(*explosionPrefab, {.position = transform.Position()});
    // The start is raised by 4 and the length is 8, so straight down it ends 4 below the ship.
    MarkGround(explosionDecalPrefab, transform.Position() + Vector3::Up * Reach, 2 * Reach);
}
