#pragma once

#include <string>

#include "engine/objects/SceneObject.h"

class WorldLine;

/// Draws where its empty hand reaches for things from afar, while the action for that is held.
class DistanceGrabLine : public Component {
public:
    static void Describe(ClassOf<DistanceGrabLine>& it);

    std::string actionName = "PICKUP_DROP";
    Ref<WorldLine> lineRenderer;

    void InputReceived(const std::string& action);

private:
    void OnLateFrame() override;

    bool updateLine = false;
};
