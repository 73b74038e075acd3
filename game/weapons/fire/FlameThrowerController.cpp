#include "game/weapons/fire/FlameThrowerController.h"

#include "engine/Game.h"
#include "engine/effects/Particles.h"
#include "engine/maths/Numbers.h"
#include "engine/panels/Bar.h"
#include "engine/panels/Text.h"
#include "engine/scenery/Lamp.h"
#include "engine/sound/SoundSource.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/language/Filled.h"
#include "game/weapons/effects/Exposure.h"
#include "game/weapons/fire/FlamethrowerDamager.h"
#include "game/weapons/fire/ParticleWeaponsReplicator.h"
#include "game/weapons/guns/VRGunHandler.h"

void FlameThrowerController::Describe(ClassOf<FlameThrowerController>& it) {
    it.Field("gunHandler", &FlameThrowerController::gunHandler);
    it.Field("ammo", &FlameThrowerController::ammo);
    it.Field("flameEffect", &FlameThrowerController::flameEffect);
    it.Field("flameLight", &FlameThrowerController::flameLight);
    it.Field("audios", &FlameThrowerController::audios);
    it.Field("radialBar", &FlameThrowerController::radialBar);
    it.Field("leftBulletsText", &FlameThrowerController::leftBulletsText);
}

void FlameThrowerController::OnCreated() {
    fullLight = flameLight->strength;
    SetFuel(ammo);
    gunHandler->Racked.Add(*this, [this] { SetFuel(ammo); });
    gunHandler->dropEvent.Add(*this, &FlameThrowerController::StopFireFlame);
}

void FlameThrowerController::OnFirstFrame() {
    if (const Ref<ZelvorCharacter> owner = IsMine() ? ZelvorCharacter::Local() : nullptr)
        owner->RespawnEvent.Add(*this, [this] { SetFuel(ammo); });
}

void FlameThrowerController::OnFrame() {
    if (IsMine())
        FollowTrigger();
    if (shoot || glow > 0)
        Flicker();
}

void FlameThrowerController::FollowTrigger() {
    const bool isPulled = gunHandler->IsTriggerPulled();
    const bool isNewPull = !std::exchange(triggerPressed, isPulled) && isPulled;
    const bool needsFuel = !gunHandler->IsHeldOnScreen();
    if (!isPulled || (needsFuel && currentAmmo <= 0)) {
        if (isNewPull)
            gunHandler->PlaySound(gunHandler->dryFireSound);
        return StopFireFlame();
    }
    CreateFireFlame();
    gunHandler->ShakeVest();
    if (needsFuel)
        SetFuel(currentAmmo - Exposure::TicksASecond * FrameTime());
}

void FlameThrowerController::SetFuel(float fuel) {
    currentAmmo = std::max(fuel, 0.f);
    const int percent = RoundToEven(currentAmmo * 100 / ammo);
    if (std::exchange(shownPercent, percent) == percent)
        return;
    radialBar->SetValue(currentAmmo / ammo);
    leftBulletsText->SetText(Filled("Percent", std::to_string(percent)));
}

void FlameThrowerController::CreateFireFlame() {
    if (!flameEffect->IsOn() || std::exchange(shoot, true))
        return;
    flameEffect->object.Get<FlamethrowerDamager>()->BeginBurst();
    flameEffect->Play();
    for (const Ref<SoundSource>& sound : audios)
        sound->Play();
    object.Get<ParticleWeaponsReplicator>()->Shoot();
}

void FlameThrowerController::StopFireFlame() {
    if (!std::exchange(shoot, false) || object.IsDying())
        return;
    flameEffect->Stop();
    for (const Ref<SoundSource>& sound : audios)
        sound->Stop();
    object.Get<ParticleWeaponsReplicator>()->StopShooting();
}

void FlameThrowerController::Flicker() {
    constexpr float SecondsToFlare = 0.15f, SecondsToFade = 0.4f;
    glow = Clamp01(glow + FrameTime() / (shoot ? SecondsToFlare : -SecondsToFade));
    const double now = Game::Current()->clock.Now();
    flameLight->strength =
        fullLight * glow * float(0.85 + 0.1 * std::sin(now * 11) + 0.05 * std::sin(now * 17));
    flameLight->SetEnabled(glow > 0);
}
