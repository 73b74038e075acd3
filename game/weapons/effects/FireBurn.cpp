/*
 * Burns the actor it sits on until its time is up. `OnFrame` calls `Scorch` about once a second,
 * then shuts the flames down and leaves the object to fade.
 */
#include "game/weapons/effects/FireBurn.h"

#include "engine/effects/Particles.h"
#include "engine/objects/Create.h"
#include "game/actors/ZelvorActor.h"
#include "game/weapons/effects/DamageableComponent.h"

void FireBurn::Describe(ClassOf<FireBurn>& it) {
    it.Field("time", &FireBurn::time);
    it.Field("damage", &FireBurn::damage);
    it.Field("mark", &FireBurn::mark);
}

void FireBurn::OnFirstFrame() {
    if (mark)
        Create(*mark, {.position = transform.Position(), .rotation = Quaternion::Look(Vector3::Up)});
}

void FireBurn::OnFrame() {
    if ((damageTimer -= FrameTime()) <= 0) {
        // Adding instead of setting keeps the overshoot, so the hits don't drift with the frame
        // rate.
        damageTimer += 1;
        Scorch();
    }
    if ((time -= FrameTime()) > 0 || !Exists())
        return;
    // The last flames and their smoke live out their lives.
    constexpr float SecondsOfSmoke = 2;
    for (const Ref<SceneObject>& part : object.Children())
        if (const Ref<Particles> flames = part->Get<Particles>())
            flames->Stop();
        else
            part->SetActive(false);
    object.DestroyAfter(SecondsOfSmoke);
    // Removes only this component, so nobody is burnt while the smoke lasts and the shutdown isn't
    // repeated.
    Destroy();
}

void FireBurn::Scorch() {
    constexpr float ImpactForce = 100;
    const Ref<ZelvorActor> victim = ZelvorActor::Of(object), culprit = ZelvorActor::Of(instigator);
    // Only the peer of the one who lit the fire deals damage, so copies on other peers don't add
    // to it.
    if (victim && !victim->IsDead && culprit && culprit->IsMine())
        DamageableComponent::ReceiverOn(victim->object)
            ->TakeDamage(damage, DamageType::Fire, ImpactForce, instigator, object);
}
