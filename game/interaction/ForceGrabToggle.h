#pragma once

#include <string>

#include "engine/objects/SceneObject.h"

/// Lets its hand reach for things from afar while an action is held.
class ForceGrabToggle : public Component {
public:
    static void Describe(ClassOf<ForceGrabToggle>& it);

    std::string actionName = "PICKUP_DROP";
    float defaultForceDistance = 5;

    void InputReceived(const std::string& action);

private:
    void OnFrame() override;

    bool forceGrabOn = false;
};
