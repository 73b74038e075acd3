/*
 * Finds the actors that an explosion reaches and shares out its damage by distance. The
 * constructor does the searching: it gathers the owners of the colliders in the sphere and drops
 * those that IsScreened finds behind a shield. Hurt and Reached then work on that fixed list, so
 * that one blast can serve for damage and for other effects. BodyOf and MarkGround need no Blast.
 */
#include "game/actors/effects/Blast.h"

#include <algorithm>

#include "engine/maths/Numbers.h"
#include "engine/objects/Create.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/units/TalvecAISystem.h"
#include "game/weapons/effects/DamageableComponent.h"

namespace {

/// A head may be metres ahead of its body.
Vector3 NearestPartOf(const SceneObject& body, Vector3 blast) {
    Vector3 nearest = body.transform.Position();
    for (const Ref<DamageableComponent>& part : body.GetAllBelow<DamageableComponent>())
        if (Distance(part->transform.Position(), blast) < Distance(nearest, blast))
            nearest = part->transform.Position();
    return nearest;
}

/// A flyer's object stays on the ground, and that of a tall walker lies far below what hits its chest.
Vector3 PlaceFacing(const ZelvorActor& actor, Vector3 blast) {
    Vector3 place = actor.transform.Position();
    const Ref<TalvecAISystem> unit = actor.talvecRef;
    if (unit && unit->flyingRoot)
        return NearestPartOf(*unit->flyingRoot, blast);
    // The height follows the blast between the feet and the hit point. With feet at 0 and the hit
    // point at 3, a blast at 2 is measured at 2, one at 5 at 3, and one below the ground at 0.
    if (unit)
        place.y = std::max(place.y, std::min(blast.y, unit->HitPointTransform->transform.Position().y));
    return place;
}

}  // namespace

Blast::Blast(Vector3 centre, float radius) : centre(centre), radius(radius) {
    for (const Ref<Collider>& collider : physics->InSphere(centre, radius)) {
        const Ref<ZelvorActor> actor = ZelvorActor::Of(collider->object);
        // An actor with several colliders in the sphere turns up several times, and would be hurt
        // for each.
        if (actor && std::ranges::find(reached, actor) == reached.end() && !IsScreened(*actor))
            reached.push_back(actor);
    }
}

bool Blast::IsScreened(const ZelvorActor& actor) const {
    const Vector3 way = actor.transform.Position() - centre;
    // An actor may have only a collider in the sphere and its origin outside; a shield beyond the
    // radius does not count then.
    const auto shield =
        physics->Ray(centre, way.Normalized(), std::min(way.Length(), radius), LayersNamed({"EnergyShield"}));
    // A shield that is the reached actor itself does not screen itself.
    return shield && shield->collider->object.Get<ZelvorActor>().Get() != &actor;
}

void Blast::Hurt(float damage, Ref<SceneObject> instigator, Ref<SceneObject> causer) const {
    constexpr float ImpactForce = 50;
    for (const Ref<ZelvorActor>& actor : reached) {
        if (!actor)
            continue;
        // 50 damage with a radius of 7 gives 25 at 3.5 metres. At 6.9 it gives about 0.7, which
        // truncates to 0, and such an actor is not hit at all.
        const float share = Clamp01(1 - Distance(PlaceFacing(*actor, centre), centre) / radius);
        if (const int amount = Truncate(damage * share); amount > 0)
            actor->TakeDamage(amount, DamageType::Explosive, ImpactForce, instigator, causer);
    }
}

Vector3 Blast::BodyOf(ZelvorActor& actor) {
    if (actor.actorType == ZelvorActor::ActorType::Player)
        return actor.GetPreferredTargetPoint();
    const Ref<SceneObject> flyer = actor.talvecRef ? actor.talvecRef->flyingRoot : nullptr;
    return (flyer ? flyer->transform : actor.transform).Position();
}

void MarkGround(Ref<SceneObject> mark, Vector3 above, float reach) {
    constexpr float OffGround = 0.05f;
    // Waymarks are triggers, as tall as a player.
    const auto ground =
        physics->Ray(above, -Vector3::Up, reach, LayersNamed({"Ground", "TeleportPoints"}), Triggers::Skip);
    if (mark && ground)
        Create(*mark, {.position = ground->point + Vector3::Up * OffGround,
                       .rotation = Quaternion::Look(ground->normal)});
}
