#pragma once

#include <optional>
#include <string>

#include "engine/maths/Vector.h"
#include "engine/objects/Component.h"

class Text;

/// The multitool's lines of text, for its owner alone. They face the player and are readable at any distance.
class MultitoolHUDController : public Component {
public:
    static void Describe(ClassOf<MultitoolHUDController>& it);

    // Set by the template.
    /// A canvas.
    Ref<SceneObject> hudPanel;
    Ref<Text> txtMessage;
    /// Another canvas, which says how to give up a building.
    Ref<SceneObject> wayOut;

    /// Beside that point, where the player is looking; without one, above the tool.
    void Warn(const std::string& words, std::optional<Vector3> beside = {});
    void ShowMinerals(float value, Vector3 beside);
    /// In a headset, above the tool; a flat screen has it at its rim.
    void ShowWayOut();
    void HideText();
    /// Both.
    void Hide();

private:
    void ShowText(const std::string& words, bool isWarning, std::optional<Vector3> beside);
    void Show(SceneObject& panel, std::optional<Vector3> beside) const;

    std::optional<bool> showsWarning;
};
