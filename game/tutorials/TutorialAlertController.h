#pragma once

#include <string>

#include "engine/objects/SceneObject.h"
#include "game/player/Controls.h"

class ControlSign;
class Text;

/// A badge that hangs over the nearest thing on which a lesson can be done, and says what, and with which
/// control.
class TutorialAlertController : public Component {
public:
    static void Describe(ClassOf<TutorialAlertController>& it);

    // ---- Set by the template

    Ref<Text> label;
    Ref<ControlSign> key;

    /// The key of its word, a sign, and what the control does, if there is one for it.
    void SetParameters(const std::string& text, const std::string& icon, Controls::Deed deed);
    /// Over none it is hidden.
    void HangOver(const Ref<SceneObject>& thing, Vector3 thingsOffset);

private:
    void OnLateFrame() override;

    Ref<SceneObject> alertObject;
    Vector3 offset;
};
