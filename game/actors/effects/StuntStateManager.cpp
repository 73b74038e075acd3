#include "game/actors/effects/StuntStateManager.h"

#include "game/actors/visuals/ActorVisualStatus.h"
#include "game/player/avatar/VisualStatus.h"

void StuntStateManager::StartStunt() {
    if (const Ref<VisualStatus> player = object.Get<VisualStatus>())
        player->SetStunState(true);
    else if (const Ref<ActorVisualStatus> visuals = object.Get<ActorVisualStatus>(); visuals && !marker)
        marker = visuals->AddStuntVisualizator();
    CancelDelays(&Component::Destroy);
    Delay(StunSeconds, &Component::Destroy);
}

void StuntStateManager::OnDestroyed() {
    if (marker)
        marker->Destroy();
}
