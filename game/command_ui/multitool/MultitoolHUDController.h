#pragma once

#include <optional>

#include "engine/maths/Vector.h"
#include "engine/objects/Component.h"

class Text;

/// The multitool's line of text, for its owner alone. It faces the player and is readable at any distance.
class MultitoolHUDController : public Component {
public:
    static void Describe(ClassOf<MultitoolHUDController>& it);

    enum class AlertType {
        OutOfReach,
        InvalidPosition,
        MineralsValue,
        NeedsMinerals,
        TooClose,
        NoRoom,
        NoGround
    };

    // Set by the template.
    /// A canvas.
    Ref<SceneObject> hudPanel;
    Ref<Text> txtMessage;

    /// Beside that point, where the player is looking; without one, above the tool.
    void ShowText(AlertType type, float mineralsValue = 0, std::optional<Vector3> beside = {});
    void HideText();

private:
    std::optional<AlertType> shown;
};
