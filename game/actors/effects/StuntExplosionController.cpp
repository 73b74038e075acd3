/*
 * Makes one Blast and uses it twice: on the shooter's peer to hurt, then on every peer to stun
 * those it has reached.
 */
#include "game/actors/effects/StuntExplosionController.h"

#include "game/actors/ZelvorCharacter.h"
#include "game/actors/effects/Blast.h"

void StuntExplosionController::Describe(ClassOf<StuntExplosionController>& it) {
    it.Field("blastRadius", &StuntExplosionController::blastRadius);
    it.Field("damage", &StuntExplosionController::damage);
}

void StuntExplosionController::InitCollision() const {
    const Blast blast(transform.Position(), blastRadius);
    if (const Ref<ZelvorCharacter> me = ZelvorCharacter::Local(); isMine && me)
        blast.Hurt(damage, me->object, me->object);
    // Looked at after the damage, so that an actor known to be dead by now is not stunned.
    for (const Ref<ZelvorActor>& actor : blast.Reached())
        if (actor && !actor->IsDead)
            actor->AddStunStateNetworked();
}
