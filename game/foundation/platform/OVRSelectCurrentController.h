#pragma once

#include <optional>
#include <string>

#include "engine/objects/SceneObject.h"

/// Shows the model of the controller that belongs to the headset, while one is connected.
class OVRSelectCurrentController : public Component {
public:
    static void Describe(ClassOf<OVRSelectCurrentController>& it);

    Ref<SceneObject> m_modelGearVrController;
    Ref<SceneObject> m_modelOculusGoController;
    Ref<SceneObject> m_modelOculusQuestRiftSController;
    Ref<SceneObject> m_modelOculusRiftCV1Controller;

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    std::string connectedHeadset;
    /// None before the first frame.
    std::optional<bool> m_prevControllerConnected;
};
