#pragma once

#include <string>

#include "engine/classes/ClassOf.h"
#include "engine/panels/PanelPart.h"

/// Explains a control while a pointer rests on it, also why it can't be used. It comes above the control, or
/// below it where it would lie over the title of the panel.
class Tooltip : public PanelPart {
public:
    static void Describe(ClassOf<Tooltip>& it);

    /// On the control itself, where what is above and below it has to be seen, as among cards. Its foot stays
    /// free.
    bool covers = false;
    /// Under the control, even beyond the panel's edge, where what is above it has to be seen.
    bool below = false;

    void SetText(std::string text);

private:
    void OnFrame() override;
    void OnDisabled() override;

    std::string text;
    Ref<SceneObject> tip;
    /// In real time; negative while no pointer is there.
    double since = -1;
};
