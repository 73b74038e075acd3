/*
 * Moves and widens a disc by its age alone, from the place where it was created, so that its path
 * needs no further messages. `OnNetworkCreated` must come first: it fixes the origin from which
 * the ground probe, the glide and the shove are measured. The owner alone judges contacts and
 * destroys the object.
 */
#include "game/weapons/force/EnergyShield.h"

#include <algorithm>

#include "engine/effects/Particles.h"
#include "engine/maths/Ease.h"
#include "engine/maths/Numbers.h"
#include "engine/network/Streamed.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/visuals/SideGlow.h"
#include "game/weapons/effects/DamageableComponent.h"
#include "game/weapons/force/GravityGrabbable.h"

void EnergyShield::Describe(ClassOf<EnergyShield>& it) {
    it.Field("damage", &EnergyShield::damage);
    it.Field("force", &EnergyShield::force);
    it.Field("disc", &EnergyShield::disc);
    it.Field("reach", &EnergyShield::reach);
    it.Field("startWidth", &EnergyShield::startWidth);
    it.Field("endWidth", &EnergyShield::endWidth);
    it.Field("seconds", &EnergyShield::seconds);
}

void EnergyShield::OnNetworkCreated(const ValueList& data) {
    origin = transform.Position();
    FadeTowardGround();
    caster = ZelvorCharacter::Find(StateReader(data, 0).Read<int>());
    if (caster)
        SideGlow::Show(object, caster->object);
}

/// It widens into the ground, which would cut its rings off in a hard line.
void EnergyShield::FadeTowardGround() const {
    // Three probes, at the start, the middle and the end of the way, and the highest ground wins:
    // heights of 0, 0.4 and 0.2 give a floor of 0.4. Where none hits, it stays 100 m down.
    constexpr float Deep = 100;
    float floor = origin.y - Deep;
    for (const float share : {0.0f, 0.5f, 1.0f}) {
        const Vector3 place = origin + transform.Forward().Flat() * (reach * share);
        if (const auto ground =
                physics->Ray(place, -Vector3::Up, Deep, LayersNamed({"Ground"}), Triggers::Skip))
            floor = std::max(floor, ground->point.y);
    }
    for (const Ref<Particles>& rings : object.GetAllBelow<Particles>())
        rings->floor = floor;
}

void EnergyShield::OnFrame() {
    age += FrameTime();
    // A copy only hides, and leaves the destruction to the owner.
    if (age >= seconds)
        return IsMine() ? object.Destroy() : object.SetActive(false);
    // At a share of 0.5 and the default values it is 2.5 m out and 2.4 m wide.
    const float share = Eased(Ease::Out, age / seconds), width = Blend(startWidth, endWidth, share);
    transform.SetPosition(origin + transform.Forward() * (reach * share));
    disc->transform.SetLocalScale({width, width, 1});
}

void EnergyShield::OnEnter(const Contact& contact) {
    const Ref<ZelvorActor> victim = ZelvorActor::Of(contact.other.object);
    const Ref<SceneObject> whole = victim ? Ref<SceneObject>(victim->object) : contact.object;
    if (!IsMine() || !caster || whole.Get() == &caster->object || std::ranges::count(met, whole) > 0)
        return;
    // Noted by its whole object, so that an actor's second collider doesn't count as another
    // victim.
    met.push_back(whole);
    if (const Ref<ITakeDamage> receiver = DamageableComponent::ReceiverOn(contact.other.object))
        receiver->TakePointDamage(damage, DamageType::Explosive, transform.Forward(),
                                  {.point = whole->transform.Position()}, force, caster->Avatar, object);
    // The shove points level and away from the origin, not along the flight. `AddImpulse` divides
    // by the mass: 25 newton seconds give 50 kg a speed of 0.5 m/s.
    if (const Ref<GravityGrabbable> loose = whole ? whole->Get<GravityGrabbable>() : nullptr)
        loose->AddImpulse((whole->transform.Position() - origin).Flat().Normalized() * force, caster->Avatar);
}
