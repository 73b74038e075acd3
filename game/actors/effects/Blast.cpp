#include "game/actors/effects/Blast.h"

#include <algorithm>

#include "engine/maths/Numbers.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/actors/ZelvorActor.h"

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
        const float share = actor ? Clamp01(1 - Distance(actor->transform.Position(), centre) / radius) : 0;
        if (const int amount = Truncate(damage * share); amount > 0)
            actor->TakeDamage(amount, DamageType::Explosive, ImpactForce, instigator, causer);
    }
}
