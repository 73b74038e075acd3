#pragma once

#include "engine/objects/SceneObject.h"

class MultitoolBeam;
class VRInteractableItem;

/// What the multitool is in the editor: its trigger works with the `GroundTool`. In a match it goes, and the
/// tool commands units.
class EditorMultitool : public Component {
public:
    static void Describe(ClassOf<EditorMultitool>& it);

    // ---- Set by the template
    Ref<VRInteractableItem> item;
    Ref<SceneObject> pointerTransform;

private:
    void OnCreated() override;
    void OnLateFrame() override;

    bool IsOverUI() const;

    Ref<MultitoolBeam> beam;
    bool isPulled = false;
};
