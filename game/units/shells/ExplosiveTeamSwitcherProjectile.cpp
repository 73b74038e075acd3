/*
 * Splits a hit by the type of the actor: a player gets the inherited effect, a bot goes to the
 * CorruptorController of whoever fired the shell.
 */
#include "game/units/shells/ExplosiveTeamSwitcherProjectile.h"

#include "game/actors/ZelvorActor.h"
#include "game/units/aliens/CorruptorController.h"

void ExplosiveTeamSwitcherProjectile::Describe(ClassOf<ExplosiveTeamSwitcherProjectile>& it) {
    it.Inherits<ExplosiveProjectile>();
    it.Field("corruptedTimer", &ExplosiveTeamSwitcherProjectile::corruptedTimer);
}

void ExplosiveTeamSwitcherProjectile::Affect(ZelvorActor& actor) {
    if (actor.actorType == ZelvorActor::ActorType::Player) {
        ExplosiveProjectile::Affect(actor);
        return;
    }
    const Ref<CorruptorController> corruptor = instigator ? instigator->Get<CorruptorController>() : nullptr;
    // hasCaught is set only after Corrupt has returned true, so a refused bot doesn't use up the
    // shell's single UnitCaptured call.
    if (corruptor && actor.actorType == ZelvorActor::ActorType::Bot &&
        corruptor->Corrupt(actor, corruptedTimer) && !std::exchange(hasCaught, true))
        corruptor->UnitCaptured(actor.object);
}
