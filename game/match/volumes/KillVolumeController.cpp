/*
 * Deals the local player's character far more damage than usual as long as it touches the trigger.
 */
#include "game/match/volumes/KillVolumeController.h"

#include "engine/physics/Collider.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/PlaceRules.h"
#include "game/player/ZelvorPlayerController.h"

void KillVolumeController::OnStay(const Contact& contact) {
    constexpr int Deadly = 10000;
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    const Ref<ZelvorCharacter> character = contact.other.object.GetAbove<ZelvorCharacter>();
    if (!PlaceRules::Here().thingsWork || !rig || !character || character != rig->myCharacter)
        return;
    // Checked at every contact, so someone spared while respawning or climbing is struck once that
    // ends, if still inside.
    if (!character->IsDead && !rig->respawning && !rig->climbingEnabled)
        character->TakeDamage(Deadly, DamageType::KillVolume, 0, character->object, object);
}
