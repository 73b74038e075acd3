#include "game/weapons/effects/FireBurn.h"

#include "game/actors/ZelvorActor.h"
#include "game/weapons/effects/DamageableComponent.h"

void FireBurn::Describe(ClassOf<FireBurn>& it) {
    it.Field("time", &FireBurn::time);
    it.Field("damage", &FireBurn::damage);
}

void FireBurn::OnFrame() {
    if ((damageTimer -= FrameTime()) <= 0) {
        damageTimer += 1;
        Scorch();
    }
    if ((time -= FrameTime()) <= 0 && Exists())
        object.Destroy();
}

void FireBurn::Scorch() {
    constexpr float ImpactForce = 100;
    const Ref<ZelvorActor> victim = ZelvorActor::Of(object), culprit = ZelvorActor::Of(instigator);
    if (victim && !victim->IsDead && culprit && culprit->IsMine())
        DamageableComponent::ReceiverOn(victim->object)
            ->TakeDamage(damage, DamageType::Fire, ImpactForce, instigator, object);
}
