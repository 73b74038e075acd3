/*
 * Reads the headset's model on the first frame, then switches the controller models only when
 * tracking begins or ends. One tracked hand is enough to count as connected.
 */
#include "game/foundation/platform/OVRSelectCurrentController.h"

#include <utility>

#include "engine/input/Input.h"

void OVRSelectCurrentController::Describe(ClassOf<OVRSelectCurrentController>& it) {
    it.Field("m_modelGearVrController", &OVRSelectCurrentController::m_modelGearVrController);
    it.Field("m_modelOculusGoController", &OVRSelectCurrentController::m_modelOculusGoController);
    it.Field("m_modelOculusQuestRiftSController",
             &OVRSelectCurrentController::m_modelOculusQuestRiftSController);
    it.Field("m_modelOculusRiftCV1Controller", &OVRSelectCurrentController::m_modelOculusRiftCV1Controller);
}

void OVRSelectCurrentController::OnFirstFrame() {
    connectedHeadset = input->headset.model;
}

void OVRSelectCurrentController::OnFrame() {
    const bool isConnected = input->Hand(Side::Left).isTracked || input->Hand(Side::Right).isTracked;
    // The stored state is empty at first and equals neither true nor false, so the first pass gets
    // through and sets the models either way.
    if (std::exchange(m_prevControllerConnected, isConnected) == isConnected)
        return;
    const auto is = [&](const char* model) {
        // The name may stand anywhere in the model's text, so "Quest 2" passes for "Quest".
        // Without a connection every answer is false, which hides all three models below.
        return isConnected && connectedHeadset.find(model) != std::string::npos;
    };
    m_modelOculusGoController->SetActive(is(" Go"));
    m_modelOculusQuestRiftSController->SetActive(is("Quest") || is("Rift S"));
    m_modelOculusRiftCV1Controller->SetActive(is("Rift CV1"));
}
