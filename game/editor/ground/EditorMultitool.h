#pragma once

#include "engine/objects/SceneObject.h"

class EditorActor;
class MultitoolBeam;
class VRInteractableItem;

/// What the multitool is in the editor: its trigger works with the `GroundTool`. A grip takes a thing that
/// the hand touches or the tool points at, and the tool waits on the body, from where an empty hand's trigger
/// draws it. In a match this goes, and the tool commands units.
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
    void DrawWhenPulled();
    void Take(const Ref<EditorActor>& thing);
    /// Once the hand has let go of what it took.
    void ComeBack();

    Ref<MultitoolBeam> beam;
    bool isPulled = false, isGripped = false;
    /// Also while it holds nothing.
    bool isHandPulled = false;
    /// Seconds for which it is still on its way to the hand whose pull has drawn it.
    float settling = 0;
    /// The hand has something else for a while.
    bool isAside = false;
};
