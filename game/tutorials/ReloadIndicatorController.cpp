#include "game/tutorials/ReloadIndicatorController.h"

#include "engine/effects/WorldLine.h"
#include "game/interaction/VRInteractor.h"
#include "game/player/ZelvorPlayerController.h"

void ReloadIndicatorController::Describe(ClassOf<ReloadIndicatorController>& it) {
    it.RunsAfter<ZelvorPlayerController>();
}

void ReloadIndicatorController::LeadTo(const Ref<SceneObject>& place) {
    goal = place;
    object.SetActive(bool(goal));
    if (goal)
        OnLateFrame();
}

void ReloadIndicatorController::OnLateFrame() {
    if (goal)
        object.Get<WorldLine>()->points = {
            ZelvorPlayerController::instance->SecondaryHand()->transform.Position(),
            goal->transform.Position()};
}
