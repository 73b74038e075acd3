/*
 * Plays the effect and sounds of a hit on a character in versus mode. OnFirstFrame subscribes to
 * the character's DamageEvent, and each event then reads the character's LastHit fields, which
 * must be filled before it is raised. The bullet sound comes at once and the hurt sound a little
 * later, each by its own roll of the dice.
 */
#include "game/command_ui/hud/PlayerDamageEffects.h"

#include "engine/sound/SoundSource.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/utilities/Dice.h"
#include "game/units/TalvecAIObjectPool.h"

namespace {

void PlayAnyInSilence(SoundSource& source, const std::vector<Sound>& clips) {
    // A clip still playing is left to finish, so quick hits don't cut each other off. An empty
    // list has nothing to choose from.
    if (!clips.empty() && !source.IsPlaying())
        source.Play(clips[dice->Int(0, static_cast<int>(clips.size()))]);
}

}  // namespace

void PlayerDamageEffects::Describe(ClassOf<PlayerDamageEffects>& it) {
    it.Field("thisCharacter", &PlayerDamageEffects::thisCharacter);
    it.Field("hitEffect", &PlayerDamageEffects::hitEffect);
    it.Field("bulletAudioSource", &PlayerDamageEffects::bulletAudioSource);
    it.Field("hurtAudioSource", &PlayerDamageEffects::hurtAudioSource);
    it.Field("bulletClips", &PlayerDamageEffects::bulletClips);
    it.Field("hurtClips", &PlayerDamageEffects::hurtClips);
    it.Field("bulletAudioProbability", &PlayerDamageEffects::bulletAudioProbability);
    it.Field("hurtAudioProbability", &PlayerDamageEffects::hurtAudioProbability);
}

void PlayerDamageEffects::OnFirstFrame() {
    // The player's own character is left out, but bots are not, even where this machine owns them.
    if (AppSettings::instance->IsPlayingInVersusMode() && (thisCharacter->isBot || !IsMine()))
        thisCharacter->DamageEvent.Add(*this, &PlayerDamageEffects::OnDamageReceived);
}

void PlayerDamageEffects::OnDamageReceived() {
    const Ref<ZelvorActor> attacker = ZelvorActor::Of(thisCharacter->LastHitBy);
    // Without the first check, a hit by nobody would match a local character that doesn't exist.
    const bool isOwnHit = attacker && attacker.Get() == ZelvorCharacter::Local().Get();
    bulletAudioSource->spatial = hurtAudioSource->spatial = isOwnHit ? 0.2f : 1;

    ShowHitEffect();
    // With 0.8, a roll of 0.5 plays the sound and one of 0.9 doesn't.
    if (dice->Float(0, 1) <= bulletAudioProbability)
        PlayAnyInSilence(*bulletAudioSource, bulletClips);
    if (dice->Float(0, 1) <= hurtAudioProbability)
        Delay(0.2f, &PlayerDamageEffects::PlayHurtEffect);
}

void PlayerDamageEffects::ShowHitEffect() const {
    if (hitEffect)
        TalvecAIObjectPool::SpawnEffect(
            *hitEffect, thisCharacter->LastHitPosition,
            Quaternion::Look(thisCharacter->LastHitByPosition - transform.Position()), 3);
}

void PlayerDamageEffects::PlayHurtEffect() {
    PlayAnyInSilence(*hurtAudioSource, hurtClips);
}
