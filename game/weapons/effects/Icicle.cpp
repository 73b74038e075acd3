/*
 * Carries a block of ice from its creation to its end. SetIcicleParent sends the victim's view to
 * all peers, and each hangs the block below its copy of the victim and freezes it there. Melting,
 * thawing and being shot to pieces all end in the death of the block's own actor, whose DeathEvent
 * runs Release and so frees the victim.
 */
#include "game/weapons/effects/Icicle.h"

#include "engine/physics/Physics.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/weapons/WeaponLayers.h"
#include "game/weapons/effects/IceParalyzer.h"

void Icicle::Describe(ClassOf<Icicle>& it) {
    it.Field("freezeTime", &Icicle::freezeTime);
    it.Field("meltTime", &Icicle::meltTime);
    it.Remote("SetIcicleParentNetworked", &Icicle::SetIcicleParentNetworked, From::Master);
}

void Icicle::OnCreated() {
    object.Get<ZelvorActor>()->DeathEvent.Add(*this, &Icicle::Release);
    // With the defaults a victim thaws after 5 s, which breaks the block long before these 20 s;
    // the melting matters for blocks that stand alone.
    Delay(meltTime, &Icicle::Break);
}

void Icicle::OnDisabled() {
    // A newcomer's count began late, and learns of the end only by the block being taken away.
    const Ref<IceParalyzer> ice = object.GetAbove<IceParalyzer>();
    if (object.IsDying() && ice && !ice->object.IsDying())
        ice->Shorten();
}

void Icicle::SetIcicleParent(int viewId) {
    // The call is buffered, so that peers who join later hang the block on its victim too.
    Call(To::AllBuffered, &Icicle::SetIcicleParentNetworked, viewId);
}

void Icicle::SetIcicleParentNetworked(int viewId) {
    const Ref<ZelvorActor> victim = ZelvorActor::Find(viewId);
    // The victim may be gone on this peer, or be a block of ice itself; then this block stays
    // where it is.
    if (!victim || victim->object.Get<Icicle>())
        return;
    const Vector3 middle = victim->GetPreferredTargetPoint();
    // The block stands on the ground up to 10 m below the victim's middle, or at the victim's own
    // position if there is none so near.
    const auto ground = physics->Ray(middle, -Vector3::Up, 10, LayerBit(WeaponLayers::Ground));
    // IceParalyzer finds the block by looking below the victim, so without this the thaw would
    // leave it standing.
    object.SetParent(victim->object);
    transform.SetPosition(ground ? ground->point : victim->transform.Position());
    IceParalyzer::Freeze(*victim, freezeTime);
}

void Icicle::Break() {
    ZelvorActor& block = *object.Get<ZelvorActor>();
    // This also stops the circle in which breaking thaws the victim and thawing breaks the block.
    if (block.IsDead)
        return;
    block.CurrentHealth = 0;
    block.ActorDeath();
}

void Icicle::Release() {
    // The order matters: once the block is detached, the victim can't be found above it any more.
    // And since UnFreeze runs after that, it no longer finds this block below the victim.
    const Ref<IceParalyzer> ice = object.GetAbove<IceParalyzer>();
    object.SetParent(nullptr);
    if (ice)
        ice->UnFreeze();
}
