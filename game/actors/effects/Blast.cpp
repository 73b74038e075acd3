#include "game/actors/effects/Blast.h"

#include <algorithm>

#include "engine/maths/Numbers.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/vehicles_ai/unit_ai/TalvecAISystem.h"

Blast::Blast(Vector3 centre, float radius) : centre(centre), radius(radius) {
    for (const Ref<Collider>& collider : physics->InSphere(centre, radius)) {
        const Ref<ZelvorActor> actor = ZelvorActor::Of(collider->object);
        if (actor && std::ranges::find(reached, actor) == reached.end() && !IsScreened(*actor))
            reached.push_back(actor);
    }
}

bool Blast::IsScreened(const ZelvorActor& actor) const {
    const Vector3 way = actor.transform.Position() - centre;
    const auto shield =
        physics->Ray(centre, way.Normalized(), std::min(way.Length(), radius), LayersNamed({"EnergyShield"}));
    return shield && shield->collider->object.Get<ZelvorActor>().Get() != &actor;
}

void Blast::Hurt(float damage, Ref<SceneObject> instigator, Ref<SceneObject> causer) const {
    constexpr float ImpactForce = 50;
    for (const Ref<ZelvorActor>& actor : reached) {
        if (!actor)
            continue;
        // A flyer's object stays on the ground.
        const Ref<SceneObject> flyer = actor->talvecRef ? actor->talvecRef->flyingRoot : nullptr;
        const Vector3 place = (flyer ? flyer->transform : actor->transform).Position();
        const float share = Clamp01(1 - Distance(place, centre) / radius);
        if (const int amount = Truncate(damage * share); amount > 0)
            actor->TakeDamage(amount, DamageType::Explosive, ImpactForce, instigator, causer);
    }
}
