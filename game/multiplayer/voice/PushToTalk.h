#pragma once

#include <string>

#include "engine/objects/SceneObject.h"

class CameraFlyByController;
class VRInteractor;

/// On a hand: opens the microphone while the trigger of the secondary hand is held near the head, if the
/// player has chosen to talk so. It also serves the buttons of the map and of the fly-by camera.
class PushToTalk : public Component {
public:
    static void Describe(ClassOf<PushToTalk>& it);

    // Set by the template or the scene.
    /// The action of the map button.
    std::string actionName = "PUSHTALK";
    /// May be none.
    Ref<CameraFlyByController> flycam;

    void InputReceived(const std::string& action);
    /// The hand is at the head, and empty.
    bool CanUsePushToTalk() const;

private:
    void OnFirstFrame() override;

    /// False when the action is not one of talking.
    bool Talk(const std::string& action) const;
    void SteerFlyBy(const std::string& action) const;

    Ref<VRInteractor> interactor;
};
