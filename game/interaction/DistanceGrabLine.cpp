/*
 * Shows a line from the hand to where it points. Messages only set `updateLine`; the late step of
 * each frame combines that flag with the state of the hand and the rig.
 */
#include "game/interaction/DistanceGrabLine.h"

#include "engine/effects/WorldLine.h"
#include "engine/log/Log.h"
#include "engine/physics/Physics.h"
#include "game/interaction/AskRig.h"
#include "game/interaction/VRInteractableItem.h"

void DistanceGrabLine::Describe(ClassOf<DistanceGrabLine>& it) {
    it.Field("actionName", &DistanceGrabLine::actionName);
    it.Field("lineRenderer", &DistanceGrabLine::lineRenderer);
    it.Method("InputReceived", &DistanceGrabLine::InputReceived);
}

void DistanceGrabLine::InputReceived(const std::string& action) {
    if (!object.Get<VRInteractor>())
        return LogError(Path() + ": This script should be on the same object as a VRInteractor");
    // "PICKUP_DROP" sets the flag and "PICKUP_DROPReleased" clears it; other actions leave it
    // alone.
    if (action == actionName || action == actionName + "Released")
        updateLine = action == actionName;
}

void DistanceGrabLine::OnLateFrame() {
    constexpr float LongestLine = 100;
    // Null while the action is up, which also hides the line below.
    const Ref<VRInteractor> hand = updateLine ? object.Get<VRInteractor>() : nullptr;
    // Where hands reach nothing from afar, it would promise that they do.
    lineRenderer->SetEnabled(hand && !hand->heldItem && !hand->disableCheckHover && !AskRig::IsClimbing() &&
                             AskRig::GrabsFromAfar());
    if (!lineRenderer->IsEnabled())
        return;
    const Vector3 from = transform.Position(), ahead = hand->ForceGrabAxis();
    const std::optional<Hit> hit = physics->Ray(from, ahead, LongestLine, LayersForRays, Triggers::Skip);
    // Ends at the first solid hit within 100 units, or else at the hand's own grab distance.
    lineRenderer->points = {from, hit ? hit->point : from + ahead * hand->forceGrabDistance};
}
