#pragma once

#include <string>

#include "engine/objects/SceneObject.h"
#include "game/player/Controls.h"

class ControlSign;
class Text;

/// A badge that hangs over the nearest thing on which a lesson can be done, and says what.
class TutorialAlertController : public Component {
public:
    static void Describe(ClassOf<TutorialAlertController>& it);

    // ---- Set by the template

    Ref<Text> label;
    /// Before the label.
    Ref<ControlSign> control;

    /// The key of its word, a sign, and what the player begins with; `None` names no control.
    void SetParameters(const std::string& text, const std::string& icon, Controls::Deed firstDeed);
    /// Over none it is hidden.
    void HangOver(const Ref<SceneObject>& thing, Vector3 thingsOffset);

private:
    void OnLateFrame() override;

    std::string words;
    Controls::Deed deed = Controls::Deed::None;
    Ref<SceneObject> alertObject;
    Vector3 offset;
};
