#include "game/weapons/explosives/ProximityBomb.h"

#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/actors/ZelvorCharacter.h"

void ProximityBomb::Describe(ClassOf<ProximityBomb>& it) {
    it.Inherits<ZelvorActor>();
    it.Inherits<Charge>();
    it.Field("detectEnemies", &ProximityBomb::detectEnemies);
    it.Field("checkEverySeconds", &ProximityBomb::checkEverySeconds);
    it.Field("despawnOnExplosion", &ProximityBomb::despawnOnExplosion);
    it.Method("Explode", &ProximityBomb::Explode);
    it.Remote("ExplodeProximityNetworked", &ProximityBomb::ExplodeProximityNetworked, From::Owner);
}

void ProximityBomb::OnFirstFrame() {
    Repeat(checkEverySeconds, checkEverySeconds, &ProximityBomb::Check);
}

void ProximityBomb::Check() {
    if (detectEnemies && IsMine() && isArmed && !IsDead && ShouldActivate())
        Explode();
}

bool ProximityBomb::ShouldActivate() const {
    return std::ranges::any_of(physics->InSphere(transform.Position(), activationRadius),
                               [&](const auto& part) {
                                   const Ref<ZelvorActor> actor = ZelvorActor::Of(part->object);
                                   return actor && actor.Get() != this && !actor->IsDead;
                               });
}

void ProximityBomb::Explode() {
    if (isArmed && IsMine())
        Call(To::All, &ProximityBomb::ExplodeProximityNetworked);
    // Every peer sees it shot, and the flash is not to wait for the owner.
    else if (IsDead)
        ExplodeProximityNetworked();
}

void ProximityBomb::ExplodeProximityNetworked() {
    if (!std::exchange(isArmed, false))
        return;
    ShowExplosion(transform.Position());
    if (IsMine()) {
        const Ref<ZelvorCharacter> creator = GetZelvorCharacterOwner();
        HurtAround(*this, creator ? creator->object : object, Aim::AtBodies);
    }
    if (IsMine() && despawnOnExplosion)
        object.Destroy();
    else
        object.SetActive(false);
}
