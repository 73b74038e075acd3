#pragma once

#include <string>

#include "engine/objects/SceneObject.h"

class Text;

/// A badge that hangs over the nearest thing on which a lesson can be done, and says what.
class TutorialAlertController : public Component {
public:
    static void Describe(ClassOf<TutorialAlertController>& it);

    // ---- Set by the template

    Ref<Text> label;

    /// The key of its word, and a sign.
    void SetParameters(const std::string& text, const std::string& icon);
    /// Over none it is hidden.
    void HangOver(const Ref<SceneObject>& thing, Vector3 thingsOffset);

private:
    void OnLateFrame() override;

    Ref<SceneObject> alertObject;
    Vector3 offset;
};
