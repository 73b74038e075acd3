#include "game/player/avatar/DeadPlayerBeacon.h"

#include "engine/network/Network.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/player/avatar/AvatarModel.h"
#include "game/player/avatar/VisualStatus.h"

void DeadPlayerBeacon::OnNetworkCreated(const ValueList& data) {
    const int* viewId = data.empty() ? nullptr : std::get_if<int>(&data.front());
    const Ref<ZelvorCharacter> character = viewId ? ZelvorCharacter::Find(*viewId) : nullptr;
    if (!character)
        return;
    fallen = character->object.Get<VisualStatus>();
    character->playerRevived.Add(*this, &DeadPlayerBeacon::DestroyBeacon);
    character->RespawnEvent.Add(*this, &DeadPlayerBeacon::DestroyBeacon);
}

void DeadPlayerBeacon::OnLateFrame() {
    if (IsMine() || !fallen || !fallen->avatar || fallen->playerState != VisualStatus::VisualState::Dead)
        return;
    const Vector3 feet = fallen->avatar->transform.Position();
    const Vector3 head = fallen->avatar->Get<AvatarModel>()->head->transform.Position();
    transform.SetPosition(feet + (head - feet).Flat() * 0.75f);
}

void DeadPlayerBeacon::DestroyBeacon() {
    if (IsMine())
        network->Destroy(object);
}
