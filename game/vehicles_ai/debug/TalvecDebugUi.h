#pragma once

#include "engine/objects/SceneObject.h"

class Text;

/// In god mode, shows whom the unit on its object fights and where it goes.
class TalvecDebugUi : public Component {
public:
    static void Describe(ClassOf<TalvecDebugUi>& it);

    /// A template with two texts. Only in god mode is a copy made, so armies pay nothing for it.
    Ref<SceneObject> debugCanvas;

    Ref<Text> targetTxt, destinationTxt;

private:
    void OnFirstFrame() override;
    void OnFrame() override;
};
