/*
 * Gives the object a push backwards with each shot and lets it swing back to rest. `Shake` adds
 * speed to `rocking` when the guns fire, and `OnFrame` carries that on and writes it into the
 * local rotation.
 */
#include "game/vehicles/guns/ShakenByGuns.h"

#include "game/actors/turrets/TurretEffectsController.h"

void ShakenByGuns::Describe(ClassOf<ShakenByGuns>& it) {
    it.Field("guns", &ShakenByGuns::guns);
    it.Field("kick", &ShakenByGuns::kick);
    it.Field("isCabin", &ShakenByGuns::isCabin);
}

void ShakenByGuns::OnCreated() {
    guns->Fired.Add(*this, &ShakenByGuns::Shake);
}

void ShakenByGuns::Shake() {
    constexpr float ShareOfRapidFire = 0.12f;
    const bool isGunnersCopy = guns->hurts.value_or(false);
    if (!IsOn() || isGunnersCopy != isCabin)
        return;
    const bool isRapid = guns->effectType == TurretEffectsController::EffectType::Vulcan;
    const Vector3 back = -transform.DirectionToLocal(guns->sockets.front()->transform.Forward().Flat());
    // The axis lies level and across the barrel. For one that points along z it is -x, so a kick
    // of 30 lifts the front at 30 degrees a second, and rapid fire at 3.6.
    rocking.speed += Cross(Vector3::Up, back).Normalized() * (kick * (isRapid ? ShareOfRapidFire : 1));
}

void ShakenByGuns::OnFrame() {
    constexpr float Stillness = 0.02f;
    if (rocking.IsAt({}))
        return;
    rocking.Go({}, FrameTime(), Stillness);
    // What else turns the object goes on.
    const Quaternion before = std::exchange(tilt, Quaternion::Euler(rocking.offset));
    // Last frame's tilt is taken off before the new one goes on, or the tilts would pile up.
    transform.SetLocalRotation(transform.LocalRotation() * before.Inverse() * tilt);
}
