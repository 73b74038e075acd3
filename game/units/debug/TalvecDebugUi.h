#pragma once

#include "engine/objects/SceneObject.h"

class Text;

/// In god mode, shows whom the unit on its object fights and where it goes, and all else that it has in mind
/// while it is selected.
class TalvecDebugUi : public Component {
public:
    static void Describe(ClassOf<TalvecDebugUi>& it);

    /// A template with two texts. Only in god mode is a copy made, so armies pay nothing for it.
    Ref<SceneObject> debugCanvas;
    /// A template with a `UIDebugger`, for a selected unit.
    Ref<SceneObject> fullCanvas;

    Ref<Text> targetTxt, destinationTxt;

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    Ref<SceneObject> PutUp(const SceneObject& panel, float aboveHead) const;

    Ref<SceneObject> tag, fullPanel;
};
