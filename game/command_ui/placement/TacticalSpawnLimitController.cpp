/*
 * Sizes the ring around an actor and shows it when the match asks for spawn limits. The radius
 * comes from the same match settings that Site checks, so the ring and the verdict agree.
 */
#include "game/command_ui/placement/TacticalSpawnLimitController.h"

#include "engine/objects/SceneObject.h"
#include "game/actors/ZelvorActor.h"
#include "game/match/GameControllerBase.h"

void TacticalSpawnLimitController::Describe(ClassOf<TacticalSpawnLimitController>& it) {
    it.Field("limitRenderer", &TacticalSpawnLimitController::limitRenderer);
    it.Field("type", &TacticalSpawnLimitController::type);
}

void TacticalSpawnLimitController::OnFirstFrame() {
    const Ref<GameControllerBase> hub = GameControllerBase::instance;
    if (!hub)
        return;
    // The events belong to the match, so outside of one the ring is neither sized nor ever called
    // upon from here.
    hub->ShowSpawnLimits.Add(*this, &TacticalSpawnLimitController::EnableRenderer);
    hub->HideSpawnLimits.Add(*this, &TacticalSpawnLimitController::DisableRenderer);
    SetSize();
}

void TacticalSpawnLimitController::SetSize() {
    const Ref<GameControllerBase> hub = GameControllerBase::instance;
    if (!hub)
        return;
    const float radius = type == Type::Base          ? hub->tacticalViewWarpSpawnDist
                         : type == Type::LocalPlayer ? hub->tacticalViewLocalPlayerSpanwDist
                                                     : hub->tacticalViewPlayersSpanwDist;
    // The ring has a radius of one metre, so the scale equals the distance. It is set once at the
    // start; if the settings change later, SetSize has to be called again.
    limitRenderer->transform.SetLocalScale(Vector3::One * radius);
}

void TacticalSpawnLimitController::EnableRenderer() {
    const Ref<ZelvorActor> actor = ZelvorActor::Of(object);
    // The team is asked at each showing, so a change of side counts. Without an actor the ring
    // stays hidden.
    limitRenderer->SetActive(actor && actor->IsOnLocalTeam());
}

void TacticalSpawnLimitController::DisableRenderer() {
    limitRenderer->SetActive(false);
}
