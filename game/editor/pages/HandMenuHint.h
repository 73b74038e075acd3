#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

/// Tells a maker with a headset how to begin, at the edge of the table, where everybody looks first: until
/// the menu was open, and the land has been scaled by both hands. At a flat screen `EditorKeyHints` do that.
class HandMenuHint : public Component {
public:
    static void Describe(ClassOf<HandMenuHint>& it);

    // ---- Set by the scene
    Ref<SceneObject> sign;
    /// Its lines about things, and how to hold the land itself.
    std::vector<Ref<SceneObject>> aboutThings;
    Ref<SceneObject> precisely;
    /// In precision mode, where grips hold the land, so that things are taken in another way.
    std::vector<Ref<SceneObject>> inPrecision;

private:
    void OnLateFrame() override;

    bool wasOpen = false, wasScaled = false;
};
