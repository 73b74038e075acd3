/*
 * Switches a tank between driving and dug in. One flag, sent to all peers, sets movement, sight,
 * range and the parts shown.
 */
#include "game/units/tanks/SiegeTankAbility.h"

#include "game/units/TalvecAISystem.h"
#include "game/units/tanks/TankMovement.h"
#include "game/units/tanks/TankTurretController.h"

void SiegeTankAbility::Describe(ClassOf<SiegeTankAbility>& it) {
    it.Inherits<ControllableAbility>();
    it.Field("SiegePlatform", &SiegeTankAbility::SiegePlatform);
    it.Field("Tracks", &SiegeTankAbility::Tracks);
    it.Remote("UseTankAbility", &SiegeTankAbility::UseTankAbility, From::Owner, Kept::Latest);
}

void SiegeTankAbility::UseAbility() {
    // Sends the wanted state and not a mere toggle, so a peer that gets the call late ends up like
    // the others.
    Call(To::AllBuffered, &SiegeTankAbility::UseTankAbility, !AbilityOn);
}

void SiegeTankAbility::UseTankAbility(bool on) {
    AbilityOn = on;
    object.Get<TankMovement>()->movementEnabled = !on;
    TalvecAISystem& tank = *object.Get<TalvecAISystem>();
    tank.DetectionRadius = tank.StartingDetectionRadius = on ? 90 : 50;
    tank.MaxChaseDistance = tank.StartingChaseDistance = on ? 120 : 60;

    TankTurretController& turret = *object.Get<TankTurretController>();
    turret.fireRange = on ? 80 : 40;
    // The turret shells in barrage mode without asking for AbilityOn, so a tank that drives off
    // must end it here.
    if (!on)
        turret.StopBarrageMode();
    if (SiegePlatform)
        SiegePlatform->SetActive(on);
    if (Tracks)
        Tracks->SetActive(!on);
}
