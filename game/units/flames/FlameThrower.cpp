/*
 * Runs a stream of fire or ice from `CreateFireFlame` to `StopFireFlame`, with its particles and
 * sounds. While it burns, each frame turns the effect to the current target. It ends by a call, by
 * the unit's death, or as soon as the unit no longer attacks.
 */
#include "game/units/flames/FlameThrower.h"

#include "engine/effects/Particles.h"
#include "engine/sound/SoundSource.h"
#include "game/units/TalvecAISystem.h"
#include "game/units/Targets.h"
#include "game/units/flames/FireCollisionDetection.h"
#include "game/weapons/effects/IceCollisionDetection.h"

void FlameThrower::Describe(ClassOf<FlameThrower>& it) {
    it.Field("flameEffect", &FlameThrower::flameEffect);
    it.Field("audios", &FlameThrower::audios);
    it.Method("CreateFireFlame", &FlameThrower::CreateFireFlame);
    it.Method("StopFireFlame", &FlameThrower::StopFireFlame);
}

void FlameThrower::OnCreated() {
    talvecComponent = object.GetAbove<TalvecAISystem>();
    talvecComponent->DeathEvent.Add(*this, &FlameThrower::StopFireFlame);
}

void FlameThrower::OnFrame() {
    // The clip that would have stopped it may have been cut short.
    if (isBurning && !talvecComponent->Attacking)
        StopFireFlame();
    // If the stream was stopped just above, `isBurning` is false by now and no aim is taken.
    if (const Ref<ZelvorActor> target = isBurning ? talvecComponent->GetCurrentTargetActor() : nullptr)
        flameEffect->transform.LookAt(AimPointOf(*target));
}

void FlameThrower::CreateFireFlame() {
    if (talvecComponent->IsDead)
        return;
    isBurning = true;
    talvecComponent->m_AbilityPicked = false;
    // Ice is looked for first. Without it the effect must have a `FireCollisionDetection`, which
    // is used unchecked. The burst begins before the particles play, so its limits are fresh for
    // the first of them.
    if (const Ref<IceCollisionDetection> ice = flameEffect->Get<IceCollisionDetection>())
        ice->BeginBurst();
    else
        flameEffect->Get<FireCollisionDetection>()->BeginBurst();
    flameEffect->Get<Particles>()->Play();
    for (const Ref<SoundSource>& source : audios)
        source->Play();
}

void FlameThrower::StopFireFlame() {
    isBurning = false;
    flameEffect->Get<Particles>()->Stop();
    for (const Ref<SoundSource>& source : audios)
        source->Stop();
}
