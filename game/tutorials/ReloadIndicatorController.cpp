/*
 * Draws a line from a hand to a goal, renewed each late frame because both may move, and keeps its
 * object active only while there is a goal.
 */
#include "game/tutorials/ReloadIndicatorController.h"

#include "engine/effects/WorldLine.h"
#include "game/interaction/VRInteractor.h"
#include "game/player/ZelvorPlayerController.h"

void ReloadIndicatorController::Describe(ClassOf<ReloadIndicatorController>& it) {
    it.RunsAfter<ZelvorPlayerController>();
}

void ReloadIndicatorController::LeadTo(const Ref<SceneObject>& place, const Ref<VRInteractor>& from) {
    goal = place;
    hand = from;
    object.SetActive(bool(goal));
    // Sets both ends at once, so that the line doesn't appear with the points of its last use.
    if (goal)
        OnLateFrame();
}

void ReloadIndicatorController::OnLateFrame() {
    if (!goal)
        return;
    const VRInteractor& from = hand ? *hand : *ZelvorPlayerController::instance->SecondaryHand();
    object.Get<WorldLine>()->points = {from.transform.Position(), goal->transform.Position()};
}
