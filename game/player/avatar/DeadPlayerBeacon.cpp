/*
 * Keeps a networked beacon on a fallen player's body until that player is revived or respawns.
 */
#include "game/player/avatar/DeadPlayerBeacon.h"

#include "engine/network/Network.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/player/avatar/RagdollPlayerController.h"
#include "game/player/avatar/VisualStatus.h"

void DeadPlayerBeacon::OnNetworkCreated(const ValueList& data) {
    // The first value is the character's view number. If it is missing, no `int` or unknown,
    // `fallen` stays unset and the beacon never moves.
    const int* viewId = data.empty() ? nullptr : std::get_if<int>(&data.front());
    const Ref<ZelvorCharacter> character = viewId ? ZelvorCharacter::Find(*viewId) : nullptr;
    if (!character)
        return;
    fallen = character->object.Get<VisualStatus>();
    character->playerRevived.Add(*this, &DeadPlayerBeacon::DestroyBeacon);
    character->RespawnEvent.Add(*this, &DeadPlayerBeacon::DestroyBeacon);
}

void DeadPlayerBeacon::OnLateFrame() {
    // The owner's copy isn't moved here; the others follow the body as their own game shows it.
    if (IsMine() || !fallen || !fallen->avatar || fallen->playerState != VisualStatus::VisualState::Dead)
        return;
    transform.SetPosition(
        fallen->avatar->Get<RagdollPlayerController>()->tutorialAlertTransform->transform.Position());
}

void DeadPlayerBeacon::DestroyBeacon() {
    if (IsMine())
        network->Destroy(object);
}
