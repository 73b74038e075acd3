/*
 * Shows a stun and times it by its own lifetime. StartStunt puts up the signs, raises Stunned with
 * true and schedules Destroy. OnDestroyed takes down the marker and the sparks and raises Stunned
 * with false, also when something else removes the component early.
 */
#include "game/actors/effects/StuntStateManager.h"

#include "engine/Game.h"
#include "game/actors/ZelvorActor.h"
#include "game/actors/visuals/ActorVisualStatus.h"
#include "game/player/avatar/VisualStatus.h"

void StuntStateManager::StartStunt(float seconds) {
    // A player shows the stun by its own status. For another actor an existing marker means that
    // it is stunned already; a second pair of signs would replace the references, and the first
    // would stay behind.
    if (const Ref<VisualStatus> player = object.Get<VisualStatus>())
        player->SetStunState(true);
    else if (const Ref<ActorVisualStatus> visuals = object.Get<ActorVisualStatus>(); visuals && !marker) {
        marker = visuals->AddStuntVisualizator();
        sparks = visuals->AddStunEffect();
    }
    if (const Ref<ZelvorActor> actor = object.Get<ZelvorActor>())
        actor->Stunned.Raise(true);
    // Only the latest StartStunt may end the stun.
    CancelDelays(&Component::Destroy);
    Delay(seconds, &Component::Destroy);
    until = Game::Current()->clock.Now() + seconds;
}

float StuntStateManager::SecondsLeft() const {
    return float(until - Game::Current()->clock.Now());
}

void StuntStateManager::OnDestroyed() {
    for (const Ref<SceneObject>& sign : {marker, sparks})
        if (sign)
            sign->Destroy();
    if (const Ref<ZelvorActor> actor = object.Get<ZelvorActor>())
        actor->Stunned.Raise(false);
}
