/*
 * Times the missiles on the master and launches them on all peers. OnFrame picks the moment and
 * sends the socket's index with MechFirePhysical, so that the peers fire from the same barrel,
 * each at the target that its own copy of the unit holds.
 */
#include "game/actors/turrets/MechMissileController.h"

#include "engine/network/Network.h"
#include "game/actors/turrets/MissileLauncher.h"
#include "game/units/TalvecAISystem.h"

void MechMissileController::Describe(ClassOf<MechMissileController>& it) {
    it.Field("launcher", &MechMissileController::launcher);
    it.Field("fireFrequency", &MechMissileController::fireFrequency);
    it.Field("damage", &MechMissileController::damage);
    it.Remote("MechFirePhysical", &MechMissileController::MechFirePhysical, From::Master);
}

void MechMissileController::OnCreated() {
    talvecComponent = object.Get<TalvecAISystem>();
}

void MechMissileController::OnFrame() {
    constexpr float Nearest = 6, WidestAngle = 45, Retry = 1;
    TalvecAISystem& mech = *talvecComponent;
    if (!network->Room().IsMaster() || mech.IsDead || mech.isPosessed)
        return;
    counter -= FrameTime();
    if (counter > 0 || !mech.CurrentTarget)
        return;
    const Vector3 way = mech.CurrentTarget->transform.Position() - transform.Position();
    // The counter is left run down, so the check repeats every frame until the target is farther
    // off.
    if (way.Length() <= Nearest)
        return;
    const bool isClear = !mech.TargetObstructed && Angle(transform.Forward(), way) <= WidestAngle;
    // A blocked shot is tried again after 1 second instead of the full interval.
    counter = isClear ? fireFrequency : Retry;
    if (isClear)
        Call(To::All, &MechMissileController::MechFirePhysical, launcher->currentSocket);
}

void MechMissileController::MechFirePhysical(int index) {
    const Ref<ZelvorActor> target = talvecComponent->GetCurrentTargetActor();
    // An index outside the list would make Socket() throw, as it uses at().
    if (!target || index < 0 || index >= std::ssize(launcher->sockets))
        return;
    launcher->currentSocket = index;
    launcher->Launch(target, damage, object);
}
