/*
 * Holds an actor still for a time and then lets it go. Freeze adds the component or lengthens the
 * one that is there, OnFrame counts down, and UnFreeze lets go, removes the component and breaks
 * the icicle. An icicle that breaks first calls UnFreeze itself, so the end can start from either
 * side.
 */
#include "game/weapons/effects/IceParalyzer.h"

#include "engine/paths/Agent.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/command_ui/hud/PlayerHUDController.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/units/TalvecAISystem.h"
#include "game/weapons/effects/Icicle.h"

void IceParalyzer::Freeze(ZelvorActor& actor, float seconds) {
    Ref<IceParalyzer> ice = actor.object.Get<IceParalyzer>();
    if (!ice) {
        ice = actor.object.Add<IceParalyzer>();
        ice->thisActor = actor;
        // Only a new freeze takes hold; a second one merely changes the time.
        ice->Hold(true);
    }
    // The times don't add up: with 2 s left, a freeze of 5 s gives 5, and with 5 s left, one of 2
    // s changes nothing.
    ice->freezeTime = std::max(ice->freezeTime, seconds);
}

void IceParalyzer::OnFrame() {
    freezeTime -= FrameTime();
    if (freezeTime <= 0 || thisActor->IsDead)
        UnFreeze();
}

void IceParalyzer::UnFreeze() {
    Hold(false);
    // First, since the icicle's end asks for this too.
    Destroy();
    if (const Ref<Icicle> icicle = object.GetBelow<Icicle>())
        icicle->Break();
}

void IceParalyzer::Hold(bool isHeld) {
    if (const Ref<TalvecAISystem> unit = object.GetBelow<TalvecAISystem>()) {
        unit->isPosessed = isHeld;
        unit->rotationEnabled = !isHeld;
        // The agent of a unit that died in the ice stays stopped.
        if (isHeld)
            unit->m_NavMeshAgent->Stop();
        else if (!unit->IsDead)
            unit->m_NavMeshAgent->Resume();
    } else if (thisActor.Get() == ZelvorCharacter::Local().Get() && !thisActor->IsDead) {
        // Only this peer's living player gets here. For the players of others nothing is held on
        // this peer.
        ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
        rig.movementEnabled = !isHeld;
        if (isHeld && rig.HUD)
            rig.HUD->ShowPlayerFrozen();
    }
}
