#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

class EditorActor;

/// Shows in the editor which triggers belong to which zone that hides what isn't seen: their edges have its
/// colour. One that touches none says so.
class OcclusionColours : public Component {
public:
    static void Describe(ClassOf<OcclusionColours>& it);

    /// A template, set by the scene.
    Ref<SceneObject> words;

private:
    void OnCreated() override;
    void OnLateFrame() override;

    void PaintAll();

    /// The triggers that touch no zone.
    std::vector<Ref<EditorActor>> alone;
    /// As many as there ever were to show.
    std::vector<Ref<SceneObject>> signs;
};
