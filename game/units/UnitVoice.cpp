/*
 * Turns the events of a unit's fight into sounds, flinches and blood. On its first frame it
 * subscribes to the unit's attack, damage and death events, and from then on it acts only when one
 * of them is raised. Cries, flinches, block sounds and blood each keep a time of their own, so
 * holding one back doesn't silence the others.
 */
#include "game/units/UnitVoice.h"

#include "engine/animation/Animator.h"
#include "engine/sound/Playback.h"
#include "engine/sound/SoundSource.h"
#include "engine/sound/Sounds.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/utilities/Dice.h"
#include "game/units/TalvecAIObjectPool.h"
#include "game/units/TalvecAISystem.h"
#include "game/units/UnitDefence.h"

void UnitVoice::Describe(ClassOf<UnitVoice>& it) {
    it.Field("AttackSounds", &UnitVoice::AttackSounds);
    it.Field("ImpactSounds", &UnitVoice::ImpactSounds);
    it.Field("InjuredSounds", &UnitVoice::InjuredSounds);
    it.Field("DeathSounds", &UnitVoice::DeathSounds);
    it.Field("BlockSounds", &UnitVoice::BlockSounds);
    it.Field("UseBloodEffectRef", &UnitVoice::UseBloodEffectRef);
    it.Field("BloodEffectsList", &UnitVoice::BloodEffectsList);
    it.Field("alternativeBloodEffect", &UnitVoice::alternativeBloodEffect);
    it.Field("bloodScale", &UnitVoice::bloodScale);
    it.Field("TotalHitAnimations", &UnitVoice::TotalHitAnimations);
    it.Field("flinchSeconds", &UnitVoice::flinchSeconds);
}

void UnitVoice::OnFirstFrame() {
    unit = object.Get<TalvecAISystem>();
    unit->OnAttackEvent.Add(*this, [this] { Say(AttackSounds); });
    unit->OnDoDamageEvent.Add(*this, [this] { Say(ImpactSounds); });
    unit->DeathEvent.Add(*this, &UnitVoice::CryLast);
    unit->DamageEvent.Add(*this, &UnitVoice::Wince);
    unit->DamageEvent.Add(*this, &UnitVoice::Thud);
    unit->DamageEvent.Add(*this, &UnitVoice::Bleed);
    // Looked up once, so changing the setting later doesn't alter a unit that is already here. The
    // list must have an entry, since its first is replaced.
    if (AppSettings::instance && AppSettings::instance->useAlternativeBlood && alternativeBloodEffect &&
        !BloodEffectsList.empty())
        BloodEffectsList.front() = alternativeBloodEffect;
}

void UnitVoice::Wince() {
    const double now = Game::Current()->clock.Now();
    // A hit that kills is left to `CryLast`.
    if (unit->CurrentHealth <= 0)
        return;
    // With 1.2 seconds, hits at 0, 0.5 and 1.3 give cries at 0 and 1.3. The times start at -1000,
    // so the first hit is let through even when the clock is near 0.
    if (now - lastCry >= flinchSeconds) {
        lastCry = now;
        Say(InjuredSounds);
    }
    // The trigger would wait for the end of the attack; the next hit after it is soon enough.
    if (unit->Attacking || now - lastFlinch < flinchSeconds)
        return;
    // Noted apart from the cry, because a hit during an attack may bring a cry without a flinch.
    lastFlinch = now;
    // Set before the trigger, so that the animator already knows which clip is meant.
    unit->AIAnimator->Set("Hit Index", dice->Int(1, TotalHitAnimations + 1));
    unit->AIAnimator->Trigger("Hit");
}

void UnitVoice::Thud() {
    constexpr float SecondsBetween = 0.15f;
    const double now = Game::Current()->clock.Now();
    if (!unit->defence || !unit->defence->IsBlocking() || now - lastBlock < SecondsBetween)
        return;
    lastBlock = now;
    Say(BlockSounds);
}

void UnitVoice::Bleed() {
    constexpr int LeastFrameRate = 63;
    constexpr float BloodSeconds = 1.5f;
    const double now = Game::Current()->clock.Now();
    const Ref<AppSettings> settings = AppSettings::instance;
    // Blood is left out when frames are short or the last was too recent. Without settings neither
    // limit applies.
    if (UseBloodEffectRef == UseBloodEffect::No || BloodEffectsList.empty() ||
        (settings && (settings->FPSCounter() < LeastFrameRate || now - lastBlood < settings->LastHitDelay)))
        return;
    lastBlood = now;
    const Vector3 wound = unit->HitEffectTransform->transform.Position();
    // Towards the attacker and upwards: for one at the same height the two parts are equal, which
    // tilts the spray up by 45 degrees.
    const Vector3 spray = (unit->LastHitByPosition - wound).Normalized() + Vector3::Up;
    TalvecAIObjectPool::SpawnEffect(*dice->Pick(BloodEffectsList), wound, Quaternion::Look(spray),
                                    BloodSeconds)
        ->transform.SetLocalScale(Vector3::One * bloodScale);
}

void UnitVoice::Say(const std::vector<Sound>& clips) {
    if (!clips.empty() && unit->m_AudioSource)
        unit->m_AudioSource->PlayOnce(dice->Pick(clips));
}

// Not through its source: the body is taken away before a long cry has ended.
void UnitVoice::CryLast() {
    if (DeathSounds.empty() || !unit->m_AudioSource)
        return;
    // Takes on the source's settings and stays where the unit died.
    if (const std::shared_ptr<Playback> cry = sounds->Begin(dice->Pick(DeathSounds))) {
        cry->settings = *unit->m_AudioSource;
        cry->place = transform.Position();
        cry->Start();
    }
}
