#pragma once

#include <string>

#include "engine/objects/SceneObject.h"
#include "engine/time/Routine.h"

class Group;
class Text;

/// Shows a tip in a fixed place of the panel while a pointer rests on the control on this object. Several
/// controls may share that place. A tip that floats beside its control is the engine's `Tooltip`.
class ToolTipController : public Component {
public:
    static void Describe(ClassOf<ToolTipController>& it);

    Ref<SceneObject> infoPanel;
    Ref<Text> infoText;
    /// The key of a text; without one the text stays as it is.
    std::string tipKey;
    /// Seen together with the tip; may be none.
    Ref<Group> highlightedState;
    /// In seconds.
    float showUpDelay = 0;

    void OnPointerEnter();
    void OnPointerExit();
    /// Only while a pointer is there.
    void ShowTip();
    /// Until the language changes.
    void SetToolTipText(const std::string& newText);

private:
    void OnFirstFrame() override;
    void TranslateText();
    Routine ShowLater();
    void SetShown(bool shown) const;

    std::string tip;
    bool mouseOver = false;
    RoutineHandle waiting;
};
