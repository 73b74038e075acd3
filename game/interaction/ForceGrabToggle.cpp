/*
 * Turns the press and release of one action into the grab distance of the hand on the same object.
 */
#include "game/interaction/ForceGrabToggle.h"

#include "engine/log/Log.h"
#include "game/interaction/VRInteractor.h"

void ForceGrabToggle::Describe(ClassOf<ForceGrabToggle>& it) {
    it.Field("actionName", &ForceGrabToggle::actionName);
    it.Field("defaultForceDistance", &ForceGrabToggle::defaultForceDistance);
    it.Method("InputReceived", &ForceGrabToggle::InputReceived);
}

void ForceGrabToggle::InputReceived(const std::string& action) {
    if (!object.Get<VRInteractor>())
        return LogError(Path() + ": This script should be on the same object as a VRInteractor");
    if (action == actionName || action == actionName + "Released")
        forceGrabOn = action == actionName;
    // Applies the new distance at once instead of waiting for the next frame.
    OnFrame();
}

void ForceGrabToggle::OnFrame() {
    // Written anew each frame, so a value set elsewhere doesn't last.
    if (const Ref<VRInteractor> hand = object.Get<VRInteractor>())
        hand->forceGrabDistance = forceGrabOn ? defaultForceDistance : 0;
}
