/*
 * Plays sounds when the actor on the same object is hit. Each DamageEvent rolls for an impact
 * sound and, separately, for a cry that follows a little later; both end in Play, which reads the
 * actor's last attacker to choose how the sound is placed.
 */
#include "game/actors/effects/ActorDamageEffects.h"

#include "engine/sound/SoundSource.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/visuals/BriefEffect.h"
#include "game/foundation/utilities/Dice.h"

void ActorDamageEffects::Describe(ClassOf<ActorDamageEffects>& it) {
    it.Field("bulletAudioSource", &ActorDamageEffects::bulletAudioSource);
    it.Field("hurtAudioSource", &ActorDamageEffects::hurtAudioSource);
    it.Field("bulletClips", &ActorDamageEffects::bulletClips);
    it.Field("hurtClips", &ActorDamageEffects::hurtClips);
    it.Field("bulletAudioProbability", &ActorDamageEffects::bulletAudioProbability);
    it.Field("hurtAudioProbability", &ActorDamageEffects::hurtAudioProbability);
    it.Field("hitEffect", &ActorDamageEffects::hitEffect);
    it.Method("ShowHitEffect", &ActorDamageEffects::ShowHitEffect);
}

void ActorDamageEffects::OnCreated() {
    // The object must carry an actor; its event and last hit are used throughout.
    thisActor = object.Get<ZelvorActor>();
    thisActor->DamageEvent.Add(*this, &ActorDamageEffects::SoundHit);
}

void ActorDamageEffects::SoundHit() {
    constexpr float CryAfter = 0.2f;
    if (dice->Float() <= bulletAudioProbability)
        Play(bulletAudioSource, bulletClips);
    // Without clips no delay is started.
    if (!hurtClips.empty() && dice->Float() <= hurtAudioProbability)
        Delay(CryAfter, &ActorDamageEffects::Cry);
}

void ActorDamageEffects::Cry() {
    // The actor may have died during the delay, and then stays silent.
    if (!thisActor->IsDead)
        Play(hurtAudioSource, hurtClips);
}

void ActorDamageEffects::Play(Ref<SoundSource> source, const std::vector<Sound>& clips) const {
    // A sound still playing is left to finish, so rapid hits don't cut each other off.
    if (!source || !source->IsOn() || source->IsPlaying() || clips.empty())
        return;
    const Ref<ZelvorActor> attacker = ZelvorActor::Of(thisActor->LastHitBy);
    // The first test matters when both are none: they would compare equal and pass for this
    // player's hit.
    source->spatial = attacker && attacker == Ref<ZelvorActor>(ZelvorCharacter::Local()) ? 0.2f : 0.9f;
    source->Play(dice->Pick(clips));
}

void ActorDamageEffects::ShowHitEffect() {
    if (hitEffect)
        ShowBriefly(*hitEffect, thisActor->LastHitPosition,
                    Quaternion::Look(thisActor->LastHitByPosition - transform.Position()), 3);
}
